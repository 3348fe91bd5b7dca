/*
 * Asks for a group's name in a modal dialog and turns the store's refusals into messages. The
 * filter limits what is typed, confirm checks the name on OK, and askForGroupName returns it only
 * when the dialog ended with 1. Nothing is renamed until the caller passes that name to
 * renameGroupWithMessage, where the store has the last word.
 */
#include "pages/mystock/CRenameMyStockBlock.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "pages/mystock/DialogButtons.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static constexpr int longestName = 9;

juce::String CInputMyStockBlockFilter::filterNewText (juce::TextEditor& editor, const juce::String& newInput)
{
    // Selected text is about to be replaced, so it does not count: with 7 characters, 2 of them
    // selected, 5 are kept and 4 may come in. The cut comes before the spaces go, so "ab cdef"
    // with room for 4 enters as "abc". A current name already longer than nine leaves room 0.
    const auto kept = editor.getTotalNumChars() - editor.getHighlightedRegion().getLength();
    return newInput.substring (0, juce::jmax (0, longestName - kept)).removeCharacters (" ");
}

CRenameMyStockBlock::CRenameMyStockBlock (const juce::String& currentName, IsTaken taken) : isTaken (std::move (taken))
{
    const auto font = makeYaHeiFont (20.0f);
    caption.setText (L"分组名称 ", juce::dontSendNotification);
    caption.setFont (font);
    caption.setBorderSize ({});
    caption.setColour (juce::Label::textColourId, juce::Colour (0xff555555));
    caption.setJustificationType (juce::Justification::centredLeft);
    addAndMakeVisible (caption);

    static constexpr std::pair<int, juce::uint32> look[] = {
        { juce::TextEditor::backgroundColourId, 0xffffffff },      { juce::TextEditor::textColourId, 0xff333333 },
        { juce::TextEditor::outlineColourId, 0xffa9b0c4 },         { juce::TextEditor::focusedOutlineColourId, 0xff1f76c4 },
        { juce::TextEditor::highlightColourId, palette::blue },    { juce::TextEditor::highlightedTextColourId, 0xffffffff },
        { juce::CaretComponent::caretColourId, 0xff333333 } };
    for (auto& [id, value] : look)
        nameBox.setColour (id, juce::Colour (value));
    nameBox.setFont (font);
    nameBox.setJustification (juce::Justification::centredLeft);
    nameBox.setTextToShowWhenEmpty (L"限汉字、字母、数字，9位", juce::Colour (0xff999999));
    nameBox.setText (currentName, false);
    // Typing then replaces the whole old name, and the filter grants all nine characters.
    nameBox.setSelectAllWhenFocused (true);
    // The box owns the filter and deletes it.
    nameBox.setInputFilter (new CInputMyStockBlockFilter, true);
    nameBox.setExplicitFocusOrder (1);
    okButton.setExplicitFocusOrder (2);
    addAndMakeVisible (nameBox);

    makeBlueButton (okButton, 16.0f);
    makeWhiteButton (cancelButton, 16.0f);
    okButton.onClick = [this] { confirm(); };
    cancelButton.onClick = [this] { endDialog (*this, 2); };
    addAndMakeVisible (okButton);
    addAndMakeVisible (cancelButton);
    setSize (360, 175);
}

void CRenameMyStockBlock::resized()
{
    caption.setBounds (20, 65, textWidth (caption.getFont(), caption.getText()) + 5, 22);
    nameBox.setBounds (juce::Rectangle<int>::leftTopRightBottom (caption.getRight() + 5, 61, getWidth() - 30, 91));
    okButton.setBounds (getWidth() - 80, getHeight() - 40, 70, 30);
    cancelButton.setBounds (okButton.getBounds().translated (-80, 0));
}

// Either complaint leaves the dialog open with the text as typed. An empty isTaken means that no
// name counts as taken here.
void CRenameMyStockBlock::confirm()
{
    const auto name = getName();
    if (isTaken && isTaken (name))
        tip.showUnder (&nameBox, L"存在同名板块！", 1500);
    else if (name.isEmpty())
        tip.showUnder (&nameBox, L"板块名称为空！", 1500);
    else
        endDialog (*this, 1);
}

//==============================================================================
std::optional<juce::String> askForGroupName (const juce::String& title, const juce::String& currentName, CRenameMyStockBlock::IsTaken taken)
{
    // Declared before the dialog that points to it, so it is destroyed after it, and the name can
    // still be read once the modal loop is over.
    CRenameMyStockBlock content (currentName, std::move (taken));
    CQNCommonDialog dialog (title, &content);
    dialog.setWantsKeyboardFocus (false);        // its name box gets it
    if (dialog.runModal() != 1)
        return {};
    return content.getName();
}

juce::String textOfGroupResult (int result)
{
    using Store = MyStockInterFaceBase;
    static const std::map<int, const wchar_t*> texts {
        { Store::noSuchGroup, L"该分组已不存在" },                       { Store::groupExists, L"该组合名称已存在" },
        { Store::signInFirst, L"请先登录" },                             { Store::limitReached, L"名称超过上限，最多10个汉字。" },
        { Store::nameEmpty, L"组合名称不能为空" },                       { Store::nameHasBadCharacter, L"该组合名称格式不正确" },
        { Store::nameIsDefault, L"该组合名称已存在" },                   { Store::noStore, L"请先登录" } };
    // Results without an entry get the general text. done is one of them, so ask only after a
    // refusal.
    const auto found = texts.find (result);
    return found == texts.end() ? juce::String (L"操作失败") : juce::String (found->second);
}

int renameGroupWithMessage (const juce::String& oldName, const juce::String& newName)
{
    const auto result = my_stock_interface_mgr::getInstance()->renameGroup (oldName, newName);
    if (result != MyStockInterFaceBase::done)
        showResizableMessageDialog (textOfGroupResult (result), 2, L"知道了", {}, 360, 236, 20.0f, juce::Colour (0xff333333));
    return result;
}
