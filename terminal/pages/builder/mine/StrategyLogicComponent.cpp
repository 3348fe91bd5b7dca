/*
 * Lays out a strategy's conditions and trading model as rows of chips and reports the height they
 * need. Texts go from setData to the two ConditionItems, which make one chip per condition and
 * wrap them at widthHint. Heights travel back up: a section whose content height changes calls
 * callbackA, the outer component lays out again and calls its own callbackA if its total has
 * changed. Folding limits only the visible height of each section, not its layout.
 */
#include "pages/builder/mine/StrategyLogicComponent.h"

#include "pages/builder/mine/CardStyle.h"

static constexpr int gap = 10, labelPadding = 10;

static juce::Font chipFont()  { return makeYaHeiFont (19.0f); }

SingleConditionItem::SingleConditionItem (const juce::StringArray& texts)
{
    for (const auto& text : texts)
    {
        if (text.isEmpty())                                     // a condition without options
            continue;
        auto* label = labels.add (new juce::Label);
        // The label has already been added, so a size of 1 means the first text that was not
        // empty: it becomes the grey caption.
        setUpLabel (*label, text, chipFont(), labels.size() == 1 ? mine::caption : mine::text);
        label->setTooltip (text);
        addAndMakeVisible (label);
    }
}

int SingleConditionItem::getPreferredWidth() const
{
    // A gap at both ends and one between neighbours. Two labels with texts 60 and 100 wide give 20
    // + 10 + 70 + 110 = 210.
    int width = 2 * gap + (labels.size() - 1) * gap;
    for (auto* label : labels)
        width += textWidth (label->getFont(), label->getText()) + labelPadding;
    return width;
}

void SingleConditionItem::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (0xff242424));
    g.fillRoundedRectangle (getLocalBounds().toFloat(), 3.0f);
}

void SingleConditionItem::resized()
{
    int x = gap;
    for (auto* label : labels)
    {
        const auto width = textWidth (label->getFont(), label->getText()) + labelPadding;
        // A chip narrower than it wants cuts its labels so that they end one gap before its edge;
        // those with no room left get width 0, never a negative one.
        label->setBounds (x, 0, juce::jmax (0, juce::jmin (width, getWidth() - x - gap)), ConditionItems::rowHeight);
        x = label->getRight() + gap;
    }
}

//==============================================================================
ConditionItems::ConditionItems() : BaseComponent ({}, {}) {}

void ConditionItems::setConditions (const std::vector<juce::StringArray>& conditions)
{
    items.clear();
    for (const auto& texts : conditions)
    {
        items.push_back (std::make_unique<SingleConditionItem> (texts));
        addAndMakeVisible (*items.back());
    }
    resized();
}

void ConditionItems::paint (juce::Graphics& g)  { g.fillAll (mine::ground); }

void ConditionItems::resized()
{
    if (widthHint <= 0)
        return;

    juce::Rectangle<int> row (widthHint, rowHeight);
    rowCount = items.empty() ? 0 : 1;
    for (auto& item : items)
    {
        // At a width of 400, chips of 210 and 150 leave 20, so one of 100 starts a second row at y
        // 46 and the height becomes 82. A chip wider than a whole row stays where it is if it is
        // the first there, and is cut to the row; wrapping it would only add an empty row.
        if (const auto wanted = item->getPreferredWidth(); wanted > row.getWidth() && row.getX() > 0)
        {
            row = { 0, row.getBottom() + gap, widthHint, rowHeight };
            ++rowCount;
        }
        item->setBounds (row.removeFromLeft (item->getPreferredWidth()));
        row.removeFromLeft (gap);
    }

    // The new height is stored before the call, and the call is made only if it differs. A layout
    // that the callback sets off finds the same height and stops there.
    if (const auto height = items.empty() ? 0 : row.getBottom(); std::exchange (contentHeight, height) != height && callbackA)
        callbackA();
}

//==============================================================================
static juce::String toggleText (bool collapsed)  { return collapsed ? L"展开 ∨" : L"收起 ∧"; }

StrategyLogicComponent::StrategyLogicComponent() : BaseComponent ({}, {}), toggle (toggleText (true))
{
    setUpLabel (conditionsLabel, L"选股条件", chipFont(), mine::caption);
    setUpLabel (modelLabel, L"交易模型", chipFont(), mine::caption);
    for (auto* child : std::initializer_list<juce::Component*> { &conditionsLabel, &conditions, &modelLabel, &model })
        addAndMakeVisible (child);
    addChildComponent (toggle);

    mine::setUpLink (toggle, 19.0f);
    toggle.onClick = [this]
    {
        collapsed = ! collapsed;
        toggle.setButtonText (toggleText (collapsed));
        resized();
    };
    conditions.callbackA = model.callbackA = [this] { resized(); };
}

void StrategyLogicComponent::setData (const std::vector<juce::StringArray>& conditionTexts, const std::vector<juce::StringArray>& modelTexts)
{
    conditions.setConditions (conditionTexts);
    model.setConditions (modelTexts);
    resized();
}

void StrategyLogicComponent::paint (juce::Graphics& g)  { g.fillAll (mine::ground); }

void StrategyLogicComponent::resized()
{
    if (widthHint <= 0)
        return;

    const auto width = juce::jmax (0, widthHint - 40);
    int y = 20;
    const auto place = [&] (juce::Label& label, ConditionItems& section)
    {
        label.setBounds (20, y, width, 20);
        const auto height = section.layoutForWidth (width);
        // Folded, a section of height 82 is cut to 36, its first row. The section still wraps by
        // its width hint, so its row count stays 2 and the toggle below stays visible to unfold
        // it.
        section.setBounds (20, label.getBottom() + 8, width, collapsed ? juce::jmin (height, ConditionItems::rowHeight) : height);
        y = section.getBottom() + 20;
    };
    place (conditionsLabel, conditions);
    place (modelLabel, model);
    toggle.setBounds (widthHint - 85, 20, 65, 20);
    toggle.setVisible (conditions.getRowCount() > 1 || model.getRowCount() > 1);

    if (std::exchange (contentHeight, y) != y && callbackA)
        callbackA();
}
