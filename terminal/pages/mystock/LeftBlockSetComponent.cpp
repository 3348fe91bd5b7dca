#include "pages/mystock/LeftBlockSetComponent.h"

#include "pages/mystock/CRenameMyStockBlock.h"
#include "pages/mystock/DialogButtons.h"
#include "pages/mystock/UserStocks.h"
#include "settings/Constants.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/looks/Fonts.h"

using Store = MyStockInterFaceBase;

static bool isTaken (const juce::String& name)   { return store().getGroup (name).name.isNotEmpty(); }
static void tellBelow (const juce::String& text)      { showMessageComponentDialog (L"提示", text, {}); }

void setUpSettingsTitle (juce::Label& title, const juce::String& text)
{
    title.setText (text, juce::dontSendNotification);
    title.setFont (makeYaHeiFont (22.0f));
    title.setBorderSize ({});
    title.setJustificationType (juce::Justification::centred);
    title.setColour (juce::Label::textColourId, juce::Colour (0xff555555));
}

LeftBlockSetComponent::LeftBlockSetComponent()
{
    setUpSettingsTitle (title, L"已有板块");
    makeBlueButton (newButton, 20.0f);
    newButton.onClick = [this] { startNewGroup(); };
    list.onSelection = [this] { selectionChanged(); };
    list.onRename = [this] (const juce::String& group) { rename (group); };
    list.onDelete = [this] (const juce::String& group) { remove (group); };
    buttons.onPress = [this] (eOptType what) { move (what); };
    for (juce::Component* child : std::initializer_list<juce::Component*> { &title, &newButton, &list, &buttons })
        addAndMakeVisible (child);
    updateButtons();

    listener = store().addListener ([this] (int change, const juce::String& name, const juce::String& before, int)
    {
        if (change >= Store::accepted && change != Store::orderChanged)
            return;
        const auto selected = list.getSelectedName();
        list.reload (change == Store::groupAdded || (change == Store::groupChanged && before == selected) ? name : selected);
        updateButtons();
    });
}

LeftBlockSetComponent::~LeftBlockSetComponent()
{
    store().removeListener (listener);
}

void LeftBlockSetComponent::resized()
{
    const auto inner = getLocalBounds().reduced (20, 10);
    title.setBounds (inner.getX(), inner.getY() + 10, textWidth (title.getFont(), title.getText()) + 5, 22);
    newButton.setBounds (inner.getRight() - 106, inner.getY() + 8, 106, 32);
    buttons.setBounds (inner.getX(), inner.getBottom() - 38, inner.getWidth() + 20, 28);
    list.setBounds (inner.getX(), title.getBottom() + 20, inner.getWidth(), buttons.getY() - 15 - title.getBottom() - 20);
}

//==============================================================================
void LeftBlockSetComponent::selectionChanged()
{
    updateButtons();
    if (onGroupChosen)
        onGroupChosen (list.getSelectedName());
}

void LeftBlockSetComponent::updateButtons()
{
    const auto count = int (store().getGroups().size()), row = list.getSelectedRow();
    buttons.setAllEnabled (count > 2 && list.getSelectedName() != defaultGroupName());
    if (row == 1)
        buttons.setEnabled ({ toTop, groupUp }, false);
    if (row == count - 1)
        buttons.setEnabled ({ toBottom, groupDown }, false);
}

void LeftBlockSetComponent::move (eOptType what)
{
    const auto name = list.getSelectedName();
    if (name.isEmpty())
        return tellBelow (L"请先选中分组");
    store().moveGroup (name, what);              // the numbers are the same
}

void LeftBlockSetComponent::startNewGroup()
{
    const auto name = askForGroupName (L"新建分组", L"自定义", isTaken);
    if (! name)
        return;
    MyStockGroup group { .name = *name };
    const auto result = store().createGroup (group, true, -1);
    if (result == Store::limitReached)
        tellBelow (int (store().getGroups().size()) >= Store::maxGroups ? juce::String (L"最多创建20个自选组合") : textOfGroupResult (result));
    else if (result != Store::done)
        tellBelow (textOfGroupResult (result));
}

void LeftBlockSetComponent::rename (const juce::String& group)
{
    const auto name = askForGroupName (L"分组改名", group, [group] (const juce::String& wanted) { return wanted != group && isTaken (wanted); });
    if (! name || *name == group)
        return;
    if (const auto result = store().renameGroup (group, *name); result != Store::done)
        tellBelow (textOfGroupResult (result));
}

void LeftBlockSetComponent::remove (const juce::String& group)
{
    if (showMessageComponentDialog (L"提示", L"是否确定要删除选中的分组？", group, CMessageComponent::noIcon, CBaseMessageComponent::okAndCancel) == 1)
        store().deleteGroup (group);
}
