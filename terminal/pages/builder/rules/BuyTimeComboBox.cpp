/*
 * Opens a combo box's list as an asynchronous menu that the look and feel can place inside a
 * component of the owner. Callbacks around the menu let the owner show that component first and
 * hide it afterwards.
 */
#include "pages/builder/rules/BuyTimeComboBox.h"

void BuyTimeComboBox::showPopup()
{
    if (onPopupOpening)
        onPopupOpening();

    // A copy is changed, so the ticks and the placeholder entry don't stay in the box's own menu.
    auto menu = *getRootMenu();
    if (menu.getNumItems() == 0)
        menu.addItem (1, getTextWhenNoChoicesAvailable(), false);
    else
        for (juce::PopupMenu::MenuItemIterator i (menu); i.next();)
            i.getItem().isTicked = i.getItem().itemID == getSelectedId();

    menu.setLookAndFeel (&getLookAndFeel());
    menu.showMenuAsync (juce::PopupMenu::Options().withTargetComponent (this)
                                                  .withItemThatMustBeVisible (getSelectedId())
                                                  .withMinimumWidth (getWidth())
                                                  .withMaximumNumColumns (1)
                                                  .withStandardItemHeight (30)
                                                  .withPreferredPopupDirection (juce::PopupMenu::Options::PopupDirection::upwards),
                        [box = SafePointer<BuyTimeComboBox> (this)] (int chosenId)
                        {
                            // The menu is asynchronous, and the box may be deleted before it
                            // closes.
                            if (box != nullptr)
                                box->popupFinished (chosenId);
                        });
}

void BuyTimeComboBox::popupFinished (int chosenId)
{
    // The host is hidden before the selection is announced to listeners. An id of 0 means the menu
    // was dismissed, and the old choice stays.
    hidePopup();
    if (onPopupClosed)
        onPopupClosed();
    if (chosenId != 0)
        setSelectedId (chosenId);
}

//==============================================================================
void BuyMinuteComboboxLAF::getIdealPopupMenuItemSize (const juce::String&, bool separator, int standardHeight, int& width, int& height)
{
    // With a standard height of 30 an entry is 123 by 30 and a separator 50 by 15.
    width = separator ? 50 : 123;
    height = standardHeight > 0 ? standardHeight : juce::roundToInt (getPopupMenuFont().getHeight() * 1.3f);
    if (separator)
        height = standardHeight > 0 ? standardHeight / 2 : 10;
}

juce::Component* BuyMinuteComboboxLAF::getParentComponentForMenuOptions (const juce::PopupMenu::Options&)
{
    return popupParent ? popupParent() : nullptr;
}
