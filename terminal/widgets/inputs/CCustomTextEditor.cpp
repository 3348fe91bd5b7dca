/*
 * Gives the text field its own popup menu, and lets a search field's listener see a key before the
 * editor does but a loss of focus only after it.
 */
#include "widgets/inputs/CCustomTextEditor.h"

void CCustomTextEditor::addPopupMenuItems (juce::PopupMenu& menu, const juce::MouseEvent*)
{
    namespace ids = juce::StandardApplicationCommandIDs;
    const bool writable = ! isReadOnly() && isEnabled();

    // A field that masks its text offers neither cut nor copy, so this menu can't put a password
    // on the clipboard.
    if (getPasswordCharacter() == 0)
    {
        menu.addItem (ids::cut, L"剪切", writable);
        menu.addItem (ids::copy, L"复制", ! getHighlightedRegion().isEmpty());
    }
    menu.addItem (ids::paste, L"粘贴", writable);
    menu.addItem (ids::del, L"删除", writable);
    menu.addSeparator();
    menu.addItem (ids::selectAll, L"全选");
}

//==============================================================================
bool CSearchEditor::keyPressed (const juce::KeyPress& key)
{
    // When the listener returns true the editor never sees the key, so an arrow can move through a
    // list without moving the caret.
    return (listener != nullptr && listener->searchKeyPressed (key)) || CCustomTextEditor::keyPressed (key);
}

void CSearchEditor::focusLost (FocusChangeType cause)
{
    CCustomTextEditor::focusLost (cause);
    if (listener != nullptr)
        listener->searchFocusLost();
}
