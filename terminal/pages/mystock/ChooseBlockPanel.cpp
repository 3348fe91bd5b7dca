#include "pages/mystock/ChooseBlockPanel.h"

#include "data/quotes/GoodsInfo.h"
#include "pages/mystock/DialogButtons.h"
#include "pages/mystock/UserStocks.h"
#include "settings/Constants.h"
#include "sys/gui/Presses.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

using Store = MyStockInterFaceBase;
static constexpr size_t mostBlocks = 9;

static void tell (const juce::String& text)      { showMessageBox (L"提示", text, CQNMessageBox::ok, 300); }

// The service answers when the dialog has gone: its answer shows over the program.
static int answerTag()
{
    static int listener = 0;
    store().removeListener (listener);
    listener = store().addListener ([] (int change, const juce::String&, const juce::String&, int tag)
    {
        if (tag == listener && change == Store::accepted)
            QNBubble::showTip (L"操作成功");
    });
    return listener;
}

CInputLimitLabel::CInputLimitLabel()
{
    setFont (makeYaHeiFont (16.0f));
    setColour (textColourId, juce::Colour (0xff333333));
    setColour (textWhenEditingColourId, juce::Colour (0xff333333));
    setColour (backgroundWhenEditingColourId, juce::Colours::white);
    setInterceptsMouseClicks (false, true);      // a click chooses the row; "板块改名" edits it
}

juce::TextEditor* CInputLimitLabel::createEditorComponent()
{
    auto* editor = juce::Label::createEditorComponent();
    editor->setInputFilter (new CInputMyStockBlockFilter, true);
    return editor;
}

//==============================================================================
ChooseBlockPanel::ChooseBlockPanel (juce::StringArray waitingCodes) : codes (std::move (waitingCodes))
{
    for (auto& group : store().getGroups())
        if (group.name != defaultGroupName())
            blocks.push_back ({ group.name, group.name });

    list.setRowHeight (31);
    list.setColour (juce::ListBox::backgroundColourId, juce::Colour (250, 250, 250));
    list.getViewport()->setScrollBarThickness (8);
    list.updateContent();
    list.selectRow (0);
    addAndMakeVisible (list);

    const std::pair<const wchar_t*, void (ChooseBlockPanel::*)()> commands[] = {
        { L"新增板块", &ChooseBlockPanel::addBlock }, { L"板块改名", &ChooseBlockPanel::editSelected },
        { L"删除板块", &ChooseBlockPanel::deleteSelected }, { L"确 定", &ChooseBlockPanel::confirm }, { L"取 消", nullptr } };
    for (auto& [text, command] : commands)
    {
        auto* button = buttons.add (new CHvButton (text));
        command != nullptr ? makeBlueButton (*button, 16.0f) : makeWhiteButton (*button, 16.0f);
        button->onClick = [this, run = command]
        {
            if (run != nullptr)
                (this->*run)();
            else
                endDialog (*this, 0);
        };
        addAndMakeVisible (button);
        if (command == &ChooseBlockPanel::confirm)
            button->setExplicitFocusOrder (1);
    }
    setSize (360, 380);
}

void ChooseBlockPanel::runModal (const juce::StringArray& waitingCodes)
{
    ChooseBlockPanel panel (waitingCodes);
    showComponentDialog (panel, L"选择板块");
}

juce::StringArray ChooseBlockPanel::getNames() const
{
    juce::StringArray names;
    for (auto& block : blocks)
        names.add (block.name);
    return names;
}

//==============================================================================
juce::String ChooseBlockPanel::freeName() const
{
    const juce::String base (L"新建组");
    auto name = base;
    for (int i = 2; getNames().contains (name, true) || store().getGroup (name).name.isNotEmpty(); ++i)
        name = base + juce::String (i);
    return name;
}

void ChooseBlockPanel::addBlock()
{
    if (store().getGroups().size() >= size_t (Store::maxGroups))
        return tell (L"最多创建20个自选组合");
    if (blocks.size() >= mostBlocks)
        return tell (L"此处最多9个分组，更多请在“管理分组”中新建。");
    blocks.push_back ({ {}, freeName() });
    list.updateContent();
    list.selectRow (int (blocks.size()) - 1);
    editSelected();
}

void ChooseBlockPanel::editSelected()
{
    if (auto* label = dynamic_cast<CInputLimitLabel*> (list.getComponentForRowNumber (list.getSelectedRow())))
        label->showEditor();
    else
        tell (L"请选择板块");
}

void ChooseBlockPanel::deleteSelected()
{
    const auto row = list.getSelectedRow();
    if (! juce::isPositiveAndBelow (row, int (blocks.size())))
        return tell (L"请选择板块");
    sys::gui::endPress();                        // it would delete another one
    const auto block = blocks[size_t (row)];
    if (block.stored.isNotEmpty())
        deleted.add (block.stored);
    blocks.erase (blocks.begin() + row);
    list.updateContent();
    list.selectRow (0);
    list.repaint();
}

juce::String ChooseBlockPanel::refusalOf (int row, const juce::String& name) const
{
    for (int i = 0; i < int (blocks.size()); ++i)
        if (i != row && blocks[size_t (i)].name.equalsIgnoreCase (name))
            return L"板块名称已存在！";
    switch (store().checkGroupName (name))
    {
        case Store::done:                return {};
        case Store::nameEmpty:           return L"名称不能为空！";
        case Store::limitReached:        return L"名称超过上限，最多10个汉字。";
        case Store::nameHasBadCharacter: return L"组合名称格式不正确。";
        default:                         return L"板块名称已存在！";
    }
}

juce::String ChooseBlockPanel::takeName (int row, const juce::String& name)
{
    if (! juce::isPositiveAndBelow (row, int (blocks.size())) || blocks[size_t (row)].name == name)
        return {};
    const auto refusal = name == blocks[size_t (row)].stored ? juce::String() : refusalOf (row, name);
    if (refusal.isEmpty())
        blocks[size_t (row)].name = name;
    list.updateContent();                        // a refused name gives way to the one before
    return refusal;
}

//==============================================================================
int ChooseBlockPanel::apply()
{
    int refusal = 0;
    const auto note = [&] (int result) { refusal = refusal != 0 ? refusal : result; };
    for (auto& name : deleted)
        note (store().deleteGroup (name));
    for (auto& block : blocks)
        if (block.stored.isNotEmpty() && block.stored != block.name)
            note (store().renameGroup (block.stored, block.name));
    for (auto& block : blocks)
        if (block.stored.isEmpty())
        {
            MyStockGroup group { .name = block.name };
            note (store().createGroup (group, true, -1));
        }
    return refusal;
}

void ChooseBlockPanel::confirm()
{
    for (int i = 0; i < int (blocks.size()); ++i)                   // a name that is still being typed
        if (auto* label = dynamic_cast<CInputLimitLabel*> (list.getComponentForRowNumber (i)); label != nullptr && label->isBeingEdited())
        {
            const auto typed = label->getText (true);
            label->hideEditor (true);
            if (const auto refusal = takeName (i, typed); refusal.isNotEmpty())
                return tell (refusal);
        }

    const auto row = list.getSelectedRow();
    const auto target = juce::isPositiveAndBelow (row, int (blocks.size())) ? blocks[size_t (row)].name : juce::String();
    if (! codes.isEmpty() && target.isEmpty())
        return tell (L"请选择板块");

    const auto refusal = apply();
    if (refusal != Store::done)
        tell (textOfGroupResult (refusal));
    if (! codes.isEmpty())
    {
        CodeList known;
        for (auto& code : codes)
            if (! goodsInfoOf (code.toStdString()).shortCode.empty())
                known.push_back (code);
        if (store().addStocks (L"选择板块", known, target, answerTag()) == Store::limitReached)
            tell (L"自选股最多可添加200条数据！");
    }
    endDialog (*this, 1);
}

//==============================================================================
void ChooseBlockPanel::paintListBoxItem (int, juce::Graphics& g, int width, int height, bool selected)
{
    if (! selected)
        return;
    g.setColour (juce::Colour (0xffdeefff));
    g.fillRect (0, 0, width, height);
    g.setColour (juce::Colour (palette::blue));
    g.drawRect (0, 0, width, height);
}

juce::Component* ChooseBlockPanel::refreshComponentForRow (int row, bool, juce::Component* existing)
{
    std::unique_ptr<juce::Component> old (existing);
    if (! juce::isPositiveAndBelow (row, int (blocks.size())))
        return nullptr;
    if (old == nullptr)
        old = std::make_unique<CInputLimitLabel>();
    auto& label = static_cast<CInputLimitLabel&> (*old);
    if (! label.isBeingEdited())
        label.setText (blocks[size_t (row)].name, juce::dontSendNotification);
    label.onTextChange = [this, row, &label]
    {
        if (const auto refusal = takeName (row, label.getText()); refusal.isNotEmpty())
            juce::MessageManager::callAsync ([refusal] { tell (refusal); });         // once the editor has gone
    };
    return old.release();
}

void ChooseBlockPanel::resized()
{
    static constexpr int places[] = { 30, 70, 110, 280, 320 };
    list.setBounds (5, 5, getWidth() - 130, getHeight() - 10);
    for (int i = 0; i < buttons.size(); ++i)
        buttons[i]->setBounds (getWidth() - 110, places[i], 100, 30);
}
