/*
 * Asks for the user's risk rules and shows them as a column of rows, one for each group. The
 * constructor of the inner component starts the query; its answer rebuilds the rows, and callbackA
 * then tells whoever set it that the content has changed. A row measures its texts once, when it
 * is made, and layoutForWidth() stacks the rows by these heights and returns the height of the
 * whole. A failed query shows a panel in place of the rows' height.
 */
#include "pages/message/ComplianceRestrictionsPage.h"

#include <map>

#include "widgets/looks/Fonts.h"

// The texts are measured and painted with this same textLength and the same 16 point font. Change
// one side only and texts are cut off or overlap.
static constexpr int titleHeight = 30, textLeft = 50, textLength = 290, ruleGap = 10, rowGap = 20, failureHeight = 300;
static const juce::Colour ruleColour (0xff333333);

// As everybody calls them: the column is narrow.
static juce::String shortExchangeName (const juce::String& name)
{
    // Built at the first call and kept. A name that is not in it is shown as it came.
    static const std::map<juce::String, juce::String> names { { L"上海证券交易所", L"上交所" }, { L"深圳证券交易所", L"深交所" }, { L"北京证券交易所", L"北交所" } };
    const auto known = names.find (name);
    return known == names.end() ? name : known->second;
}

// The gap is added between rules, not after the last. Two texts of 18 and 40 pixels give 30 + 18 +
// 10 + 40 = 98; a group without rules keeps the 30 of its title.
ComplianceRestrictionsRowComponent::ComplianceRestrictionsRowComponent (const RiskRuleGroup& rules) : group (rules), totalHeight (titleHeight)
{
    for (const auto& rule : group.rules)
    {
        heights.push_back (juce::jmax (18, wrappedTextHeight (rule.ruleDesc, makeYaHeiFont (16.0f), textLength)));
        totalHeight += heights.back() + (heights.size() < group.rules.size() ? ruleGap : 0);
    }
}

void ComplianceRestrictionsRowComponent::paint (juce::Graphics& g)
{
    g.setColour (ruleColour);
    g.setFont (makeYaHeiFont (18.0f, juce::Font::bold));
    g.drawText (group.ruleName, 0, 0, getWidth(), titleHeight, juce::Justification::topLeft);
    // Starts at 25, not at titleHeight, so five pixels stay free at the bottom: texts of 18 and 40
    // begin at 25 and 53 and end at 93 of 98.
    for (int i = 0, y = 25; i < int (heights.size()); y += heights[size_t (i++)] + ruleGap)
    {
        const auto& rule = group.rules[size_t (i)];
        g.setColour (juce::Colour (0xff777777));
        g.setFont (makeYaHeiFont (16.0f));
        g.drawText (shortExchangeName (rule.exchName), 0, y, textLeft - 4, 30, juce::Justification::topLeft);
        drawWrappedText (g, rule.ruleDesc, makeYaHeiFont (16.0f), ruleColour, { textLeft, y, textLength, heights[size_t (i)] }, juce::Justification::topLeft);
    }
}

//==============================================================================

ComplianceRestrictionsComponent::ComplianceRestrictionsComponent (const juce::String& name, const juce::String& second, PageState state)
    : BaseComponent (name, second, state)
{
    addChildComponent (failure);
    // An empty message leaves the panel the text it already has.
    data.onError = [this] (bool, const juce::String& message)
    {
        failure.setVisible (true);
        if (message.isNotEmpty())
            failure.setText (message);
    };
    data.onRulesChanged = [this] { rebuildRows (data.ruleGroups); };
    // Last, so that both callbacks are in place however soon the answer comes.
    data.queryRiskRule();
}

void ComplianceRestrictionsComponent::rebuildRows (const std::vector<RiskRuleGroup>& groups)
{
    // Destroying a row also takes it out of this component, so no old child stays behind.
    rows.clear();
    for (const auto& group : groups)
        addAndMakeVisible (*rows.emplace_back (std::make_unique<ComplianceRestrictionsRowComponent> (group)));
    // After the new rows exist: a layout started from here must find them.
    if (callbackA)
        callbackA();
    repaint();
}

// Rows of 98 and 48 pixels are put at 20 and 138, and 206 is returned. Without rows it is 20, and
// with the failure panel visible 300, whatever the rows need.
int ComplianceRestrictionsComponent::layoutForWidth (int width)
{
    int y = rowGap;
    for (auto& row : rows)
    {
        row->setBounds (10, y, width - 10, row->getTotalHeight());
        y += row->getTotalHeight() + rowGap;
    }
    failure.setBounds (0, 0, width, failureHeight);
    return failure.isVisible() ? failureHeight : y;
}

void ComplianceRestrictionsComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colour (0xffdddddd));
    // A line lies in the middle of each gap, so there is none after the last row, and none at all
    // for fewer than two. It relies on the bounds set by layoutForWidth().
    for (size_t i = 1; i < rows.size(); ++i)
        g.fillRect (10, rows[i - 1]->getBottom() + rowGap / 2, getWidth() - 20, 1);
}

//==============================================================================

ComplianceRestrictionsPage::ComplianceRestrictionsPage()
{
    page.background = juce::Colours::white;
    for (const int id : { juce::ScrollBar::thumbColourId, juce::ScrollBar::trackColourId })
        page.getViewport().getVerticalScrollBar().setColour (id, juce::Colour (0xffcacaca));
    addAndMakeVisible (page);
}
