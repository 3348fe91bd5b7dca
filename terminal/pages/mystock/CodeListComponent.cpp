#include "pages/mystock/CodeListComponent.h"

#include "data/quotes/SpiritRecordMgr.h"
#include "mdlink/instruments.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static constexpr int mostFound = 50, searchedKinds = 49;   // shares, indices and sectors

void CState::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colour (0xfffafafa));
    g.setColour (juce::Colour (0xffdddddd));
    g.drawRect (getLocalBounds().withTrimmedBottom (57).reduced (19, 0));
}

CStateTip::CStateTip() : CState (tip)
{
    note.setText (L"暂无数据");
    addAndMakeVisible (note);
}

void CStateTip::resized()
{
    note.setBounds (getLocalBounds().withHeight (juce::jmin (300, getHeight())));
}

CStateSearch::CStateSearch (const juce::String& groupName, std::function<void()> onActedOn, int stateId) : CState (stateId), list (groupName)
{
    list.onActedOn = std::move (onActedOn);
    addAndMakeVisible (list);
}

void CStateSearch::layoutList (juce::Rectangle<int> area)
{
    list.setBounds (area.withTrimmedBottom (62).withTrimmedTop (8).reduced (21, 0));
}

CStateHistory::CStateHistory (const juce::String& groupName, std::function<void()> onActedOn)
    : CStateSearch (groupName, std::move (onActedOn), history)
{
    title.setText (L"搜索历史", juce::dontSendNotification);
    title.setFont (makeYaHeiFont (18.0f));
    title.setColour (juce::Label::textColourId, juce::Colour (0xff999999));
    title.setBorderSize ({});
    addAndMakeVisible (title);
}

void CStateHistory::resized()
{
    title.setBounds (25, 8, getWidth() - 50, 20);
    layoutList (getLocalBounds().withTrimmedTop (28));
}

//==============================================================================
CodeListComponent::CodeListComponent (const juce::String& groupName)
{
    static constexpr std::pair<int, juce::uint32> look[] = {
        { juce::TextEditor::focusedOutlineColourId, palette::blue },  { juce::TextEditor::backgroundColourId, 0xffffffff },
        { juce::TextEditor::outlineColourId, 0xffdddddd },         { juce::TextEditor::highlightColourId, palette::blue },
        { juce::TextEditor::textColourId, 0xff333333 },            { juce::TextEditor::highlightedTextColourId, 0xffffffff },
        { juce::CaretComponent::caretColourId, 0xff999999 } };
    for (auto& [id, value] : look)
        searchBox.setColour (id, juce::Colour (value));
    searchBox.setFont (makeYaHeiFont (18.0f));
    searchBox.setTextToShowWhenEmpty (L"请输入股票代码或名称", juce::Colour (0xff999999));
    searchBox.setIndents (8, 5);
    searchBox.onTextChange = [this]
    {
        if (searchBox.getText() != searched)                // else a key was quicker, and has perhaps chosen a row
            onSearchTextChanged();
    };
    searchBox.addKeyListener (this);
    searchBox.addMouseListener (this, true);
    addAndMakeVisible (searchBox);

    const auto markText = [this] { searchBox.selectAll(); };     // the next code replaces the one that was acted on
    for (CState* state : std::initializer_list<CState*> { new CStateTip, new CStateHistory (groupName, markText), new CStateSearch (groupName, markText) })
        addChildComponent (states.add (state));
    onSearchTextChanged();
    setSize (400, 430);
}

CodeListComponent::~CodeListComponent()
{
    searchBox.removeKeyListener (this);
}

void CodeListComponent::resized()
{
    searchBox.setBounds (getLocalBounds().reduced (20).withHeight (30));
    for (auto* state : states)
        state->setBounds (getLocalBounds().withTrimmedTop (60));
}

// The user goes on typing while the arrows and Return work in the list. A list that stays from an earlier text, since nothing was
// found for this one, takes no keys. The box tells of its text later than a quick Return arrives.
bool CodeListComponent::keyPressed (const juce::KeyPress& key, juce::Component*)
{
    searchBox.onTextChange();
    const auto isForList = key == juce::KeyPress::returnKey || key == juce::KeyPress::upKey || key == juce::KeyPress::downKey;
    return isForList && ! results.empty() && current->keyPressed (key);
}

void CodeListComponent::mouseDown (const juce::MouseEvent& event)
{
    if (event.eventComponent != this)
        onSearchTextChanged();
}

void CodeListComponent::onSearchTextChanged()
{
    searched = searchBox.getText();
    if (searched.isNotEmpty())
    {
        results = v1::QNdata_SpiritChange (searched.toStdString(), mostFound, searchedKinds);
        if (! results.empty())
            setState (CState::search);
        return;
    }
    std::vector<v1::ObjInfo> before;
    SpiritRecordMgr::getInstance()->getRecords (before, SpiritRecordMgr::stocks | SpiritRecordMgr::blocks | SpiritRecordMgr::indices,
                                                SpiritRecordMgr::myStockList);
    results = std::move (before);
    setState (results.empty() ? CState::tip : CState::history);
}

void CodeListComponent::setState (int id)
{
    for (auto* state : states)
    {
        state->setVisible (state->id == id);
        if (state->id != id)
            continue;
        current = state;
        state->setData (results);
    }
}

void showAddStockDialog (const juce::String& groupName)
{
    CodeListComponent content (groupName);
    CQNCommonDialog dialog (L"添加股票", &content);
    dialog.setWantsKeyboardFocus (false);
    dialog.runModal();
}
