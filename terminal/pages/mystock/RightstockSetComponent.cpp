/*
 * Shows the stocks of one group and turns the buttons below them into calls to the store. The
 * store holds the stocks: run only asks it for a change, and the listener then fills the list
 * again through showStocks. Choosing a stock changes nothing but which buttons are enabled.
 */
#include "pages/mystock/RightstockSetComponent.h"

#include "pages/mystock/CodeListComponent.h"
#include "pages/mystock/DialogButtons.h"
#include "pages/mystock/LeftBlockSetComponent.h"
#include "pages/mystock/UserStocks.h"
#include "settings/Constants.h"
#include "sys/gui/Presses.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/looks/Fonts.h"

using Store = MyStockInterFaceBase;

RightstockSetComponent::RightstockSetComponent()
{
    setUpSettingsTitle (title, L"板块内股票");
    makeBlueButton (addButton, 20.0f);
    addButton.onClick = [this] { showAddStockDialog (juce::String (groupName)); };
    emptyNote.setText (L"暂无数据");
    emptyNote.setInterceptsMouseClicks (false, false);
    stocks.onChosen = [this] (const ChosenStock&) { updateButtons(); };
    buttons.onPress = [this] (eOptType what) { run (what); };
    for (juce::Component* child : std::initializer_list<juce::Component*> { &title, &addButton, &stocks, &emptyNote, &buttons })
        addAndMakeVisible (child);

    setGroup (defaultGroupName());
    listener = store().addListener ([this] (int change, const juce::String&, const juce::String&, int)
    {
        if (change != Store::accepted && change != Store::refused)
            showStocks (false);                  // a chosen stock stays so at its new place
    });
}

RightstockSetComponent::~RightstockSetComponent()
{
    // The listener captures this, so it has to be gone before the component is.
    store().removeListener (listener);
}

void RightstockSetComponent::setGroup (const juce::String& name)
{
    groupName = name;
    showStocks (true);
}

void RightstockSetComponent::showStocks (bool resetSelection)
{
    const auto codes = store().getGroup (groupName).codes;
    // Filling the list does not call onChosen, so the buttons are updated below, once the new
    // selection is known.
    stocks.setStocks (codes, resetSelection);
    emptyNote.setVisible (codes.empty());
    updateButtons();
}

void RightstockSetComponent::updateButtons()
{
    // An index below 0 means that no stock is chosen. The move buttons then stay enabled in a
    // group of two or more, and run answers a press with a message.
    const auto count = int (store().getGroup (groupName).codes.size()), index = stocks.getSelected().index;
    buttons.setAllEnabled (count > 1);
    if (count == 1)
        buttons.setEnabled ({ removeOne, removeAll }, true);
    // These two blocks take away the moves that lead nowhere: with three stocks, index 0 loses the
    // moves to the front and index 2 those to the back.
    if (index == 0)
        buttons.setEnabled ({ toTop, stockForward }, false);
    // In an empty group count - 1 is -1, the same as no selection, hence the test for index >= 0.
    if (index >= 0 && index == count - 1)
        buttons.setEnabled ({ toBottom, stockBackward }, false);
}

void RightstockSetComponent::run (eOptType what)
{
    // Copies, because the selection in the list is replaced each time the list is filled, and a
    // change in the store does that.
    const auto group = groupName, code = stocks.getSelected().code;
    if (what == removeAll)
    {
        const auto codes = store().getGroup (group).codes;          // those that the user is asked about
        if (showMessageComponentDialog (L"提示", L"确定删除该分组内全部股票吗？", group, CMessageComponent::noIcon, CBaseMessageComponent::okAndCancel) == 1)
            store().removeStocks (codes, group, -1);
    }
    else if (code.isEmpty())
        showMessageComponentDialog (L"提示", L"请先选中股票", {});
    else if (what == removeOne)
    {
        sys::gui::endPress();
        store().removeStock (code, group, -1);
    }
    else
        store().moveStock (group, code, what);   // the numbers are the same
}

void RightstockSetComponent::resized()
{
    const auto inner = getLocalBounds().reduced (0, 10);
    title.setBounds (0, inner.getY() + 10, textWidth (title.getFont(), title.getText()) + 5, 22);
    addButton.setBounds (getWidth() - 126, inner.getY() + 8, 106, 32);
    buttons.setBounds (135, inner.getBottom() - 38, getWidth() - 135, 28);
    // The title and the buttons are placed first, since the list fills what is between them: at a
    // height of 400 the title ends at 42 and the buttons start at 352, so the list runs from 62 to
    // 337.
    stocks.setBounds (0, title.getBottom() + 20, getWidth() - 20, buttons.getY() - 15 - title.getBottom() - 20);
    emptyNote.setBounds (stocks.getBounds().reduced (1));
}
