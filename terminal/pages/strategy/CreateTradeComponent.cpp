/*
 * Collects a name, a business type, a path and a plan for a new trade, then adds it to the shared
 * list. The path choice fills the plan box, and OK stays disabled until all four fields are set.
 * confirm() checks the entries against the list while the dialog is open, so that the user can
 * correct them; showCreateTradeDialog() reads the fields after the dialog has ended and lets the
 * list decide again.
 */
#include "pages/strategy/CreateTradeComponent.h"

#include "data/account/CUserMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "sys/Text.h"
#include "widgets/buttons/KeyFocus.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static const juce::Colour ink (0xff333333), buttonBlue (0xff3399ff), frame (0xffe1e1e1);

CreateTradeComponent::CreateTradeComponent()
{
    static constexpr const wchar_t* names[] { L"业务类型", L"交易名称", L"选择路径", L"选择方案" };

    for (size_t i = 0; i < std::size (labels); ++i)
    {
        labels[i].setText (names[i], juce::dontSendNotification);
        labels[i].setFont (makeYaHeiFont (20.0f));
        labels[i].setColour (juce::Label::textColourId, juce::Colour (0xff555555));
        labels[i].setJustificationType (juce::Justification::centred);
        labels[i].setBorderSize ({});
        addAndMakeVisible (labels[i]);
    }

    buildBox (businessBox, looks[0], L"请选择对应资金账号的业务类型");
    buildBox (pathBox, looks[1], L"选择新增策略的创建方式");
    buildBox (planBox, looks[2], L"请选择执行交易的策略方案");
    planBox.setTextWhenNoChoicesAvailable (L"尚未创建对应策略");
    businessBox.addItem (L"股票", 1);
    pathBox.addItem (L"选股策略", 1);

    nameEditor.setFont (makeYaHeiFont (19.5f));
    nameEditor.setTextToShowWhenEmpty (L"支持中英、数字，最多20个字符", juce::Colour (0xff999999));
    // The editor itself stops at the limit, so confirm() has no length test. Characters are not
    // restricted while typing; they are checked on confirmation.
    nameEditor.setInputRestrictions (StrategyList::maxNameLength);
    nameEditor.setColour (juce::TextEditor::backgroundColourId, juce::Colour (0x00000000));
    nameEditor.setColour (juce::TextEditor::textColourId, ink);
    nameEditor.setColour (juce::CaretComponent::caretColourId, ink);
    nameEditor.setColour (juce::TextEditor::highlightColourId, buttonBlue.withAlpha (0.8f));
    nameEditor.setColour (juce::TextEditor::outlineColourId, frame);
    nameEditor.setColour (juce::TextEditor::focusedOutlineColourId, buttonBlue);
    nameEditor.setIndents (8, 6);
    nameEditor.addListener (this);
    addAndMakeVisible (nameEditor);

    for (auto* button : { &okButton, &cancelButton })
    {
        button->setFont (makeYaHeiFont (16.0f));
        button->setCornerSize (2.0f);
        addAndMakeVisible (button);
    }

    const juce::Colour okColour (palette::blue), white (0xffffffff), lit (0xfff7f7f9), line (0xffcccccc);
    const std::pair<int, juce::Colour> okColours[] {
        { colours::buttonBackground, okColour }, { colours::buttonBackgroundOver, juce::Colour (0xff3fa2ff) }, { colours::buttonBackgroundOn, okColour },
        { colours::buttonBackgroundDisabled, okColour.withAlpha (0.3f) }, { colours::buttonText, white }, { colours::buttonTextOver, white },
        { colours::buttonTextOn, white }, { colours::buttonTextDisabled, white } };
    const std::pair<int, juce::Colour> cancelColours[] {
        { colours::buttonBackground, white }, { colours::buttonBackgroundOver, lit }, { colours::buttonBackgroundOn, lit }, { colours::buttonOutline, line },
        { colours::buttonOutlineOver, line }, { colours::buttonText, ink }, { colours::buttonTextOver, ink }, { colours::buttonTextOn, ink } };

    for (auto& [id, colour] : okColours)        okButton.setColour (id, colour);
    for (auto& [id, colour] : cancelColours)    cancelButton.setColour (id, colour);

    // Nothing is filled in yet; updateOkState() enables it later.
    okButton.setEnabled (false);
    okButton.onClick = [this] { confirm(); };
    cancelButton.onClick = [this] { endDialog (*this, 0); };
    setTabOrder ({ &businessBox, &nameEditor, &pathBox, &planBox, &okButton });
    setSize (400, 240);
}

// JUCE wants no component to point at a look-and-feel that is being destroyed, so the boxes let go
// of theirs first.
CreateTradeComponent::~CreateTradeComponent()
{
    for (auto* box : { &businessBox, &pathBox, &planBox })
        box->setLookAndFeel (nullptr);
}

// Every box reports to this component as a listener, so a choice in any of them reaches
// comboBoxChanged().
void CreateTradeComponent::buildBox (juce::ComboBox& box, LoginLookAndFeel& look, const wchar_t* textWhenEmpty)
{
    const std::pair<int, juce::Colour> boxColours[] {
        { juce::ComboBox::outlineColourId, frame }, { juce::ComboBox::textColourId, ink }, { juce::ComboBox::arrowColourId, juce::Colour (0xff999999) },
        { juce::ComboBox::buttonColourId, buttonBlue }, { juce::ComboBox::focusedOutlineColourId, juce::Colour (0xffdddddd) },
        { juce::TextEditor::highlightColourId, buttonBlue.withAlpha (0.8f) }, { juce::TextEditor::textColourId, juce::Colour (0xffabaeb0) } };

    for (auto& [id, colour] : boxColours)
        box.setColour (id, colour);

    box.setTextWhenNothingSelected (textWhenEmpty);
    box.setLookAndFeel (&look);
    box.addListener (this);
    addAndMakeVisible (box);
}

void CreateTradeComponent::resized()
{
    // In the order of the captions set in the constructor, since a label and its field are paired
    // by index.
    juce::Component* const fields[] { &businessBox, &nameEditor, &pathBox, &planBox };
    int y = 20;

    // Rows are 42 apart: the labels start at 20, 62, 104 and 146. The fields are 32 high against
    // the labels' 24 and start 5 higher, so the last one ends at 173, above the buttons at 202 in
    // a window of 240.
    for (size_t i = 0; i < std::size (labels); ++i, y += 24 + 18)
    {
        labels[i].setBounds (15, y, textWidth (labels[i].getFont(), labels[i].getText()) + 5, 24);
        fields[i]->setBounds (labels[i].getRight() + 10, y - 5, 290, 32);
    }

    okButton.setBounds (getWidth() - 80, getHeight() - 38, 64, 28);
    cancelButton.setBounds (okButton.getX() - 72, okButton.getY(), 64, 28);
}

void CreateTradeComponent::comboBoxChanged (juce::ComboBox* box)
{
    if (box == &pathBox)
    {
        // Clears the former choice silently, so this handler isn't entered again; the OK state is
        // brought up to date at the end anyway.
        planBox.clear (juce::dontSendNotification);
        // Keeps the list that the box is filled from. The two must change together, because a
        // choice is turned back into a plan by its position.
        StrategyListMgr::getInstance()->getStrategyIdNames (plans);
        int id = 0;

        // Ids count from 1, as a combo box uses 0 for no selection.
        for (auto& plan : plans)
            planBox.addItem (juce::String (L"分钟-") + plan.second, ++id);
    }

    updateOkState();
}

// Gives an empty pair when nothing is chosen, so callers can read it at any time.
StrategyListMgr::IdName CreateTradeComponent::getSelectedPlan() const
{
    // The second entry has id 2 and so index 1; no selection gives -1, which the range test turns
    // away.
    const int chosen = planBox.getSelectedId() - 1;
    return juce::isPositiveAndBelow (chosen, int (plans.size())) ? plans[size_t (chosen)] : StrategyListMgr::IdName();
}

void CreateTradeComponent::updateOkState()
{
    okButton.setEnabled (nameEditor.getText().isNotEmpty() && businessBox.getSelectedId() > 0 && pathBox.getSelectedId() > 0
                         && planBox.getSelectedId() > 0);
}

// The first failing test decides the message. Faults of the name empty the editor, while the
// others keep the name, since another plan or a later try may do.
void CreateTradeComponent::confirm()
{
    const auto* trades = TradeStrategyListMgr::getInstance();

    if (! isAllowedTradeName (getTradeName()))
        refuse (L"不支持特殊字符", true);
    else if (trades->nameExists (getTradeName()))
        refuse (L"交易名称已存在", true);
    else if (trades->planInUse (getSelectedPlan().first))
        refuse (L"该策略已有交易，请选择其他策略。", false);
    else if (getSelectedPlan().first.isEmpty())                 // the service has not given it a number yet
        refuse (L"该方案正在保存，请稍后重试", false);
    else if (trades->getStrategies().size() >= StrategyList::maxStrategies)
        refuse (L"最多创建100个交易", false);
    else
        endDialog (*this, 1);
}

void CreateTradeComponent::refuse (const wchar_t* reason, bool clearName)
{
    if (clearName)
        nameEditor.clear();

    QNBubble::showTipOver (this, reason);
    // An emptied name has to disable OK again.
    updateOkState();
}

//==============================================================================
void showCreateTradeDialog()
{
    // Remembered because the modal dialog keeps handling messages, and another user may have
    // logged in by the time it ends. The trade is then dropped and not added to the wrong account.
    const auto user = CUserMgr::getInstance()->getUserId();
    // Lives on the stack beyond the dialog, which is why its fields can still be read once
    // runModal() has returned.
    CreateTradeComponent content;
    CQNCommonDialog dialog (L"新增交易", &content);
    dialog.centreWithSize (400, 270);

    if (dialog.runModal() != 1 || user != CUserMgr::getInstance()->getUserId())
        return;

    TradeStrategyRecord trade;
    trade.jymc = content.getTradeName();
    // Splits the pair: the id goes into zxfa and the name into planName.
    std::tie (trade.zxfa, trade.planName) = content.getSelectedPlan();
    trade.isNew = true;

    // The list may have changed while the dialog went.
    switch (TradeStrategyListMgr::getInstance()->addStrategy (trade, true))
    {
        case StrategyList::done:            return;
        case StrategyList::limitReached:    return QNBubble::showTip (L"最多创建100个交易");
        // Unlike the message in confirm(), this one speaks of the plan as well.
        case StrategyList::nameTaken:       return QNBubble::showTip (L"交易名称或方案已存在");
        // Every other refusal ends up with this text.
        default:                            return QNBubble::showTip (L"不支持特殊字符");
    }
}

// One character that is neither in the Han range tested here nor a letter or digit refuses the
// name. An empty name passes; the disabled OK button is what keeps that one out.
bool isAllowedTradeName (const juce::String& name)
{
    for (auto c = name.getCharPointer(); ! c.isEmpty(); ++c)
        if (! (*c >= 0x4e00 && *c <= 0x9fff) && ! sys::isLetterOrDigit (char32_t (*c)))
            return false;

    return true;
}
