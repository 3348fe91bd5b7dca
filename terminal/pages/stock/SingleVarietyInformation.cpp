#include "pages/stock/SingleVarietyInformation.h"

#include "data/quotes/GoodsInfo.h"
#include "frame/Commands.h"
#include "frame/PageServices.h"

static constexpr std::size_t tabsOfIndex = 3;       // an index has no chips
static constexpr int smallestTickList = 100, wantedTickList = 170;
static constexpr float closestRows = 0.88f;         // of the other panels' height, in a low window
static constexpr int aboveCandles = 48;             // the chart's own two rows: chips stand beside their prices

SingleVarietyInformation::SingleVarietyInformation (const juce::String& name, const juce::String& second) : BaseComponent (name, second)
{
    viewport.setViewedComponent (&layers, false);
    viewport.setScrollBarThickness (5);
    viewport.setScrollBarsShown (true, false);
    addAndMakeVisible (title);
    addAndMakeVisible (viewport);
}

void SingleVarietyInformation::setPageProperties (const juce::var& entry)
{
    BaseComponent::setPageProperties (entry);
    const auto bar = entry["TabBar"];
    for (int i = 0; i < bar["id"].size(); ++i)
        tabItems.push_back ({ bar["id"][i].toString(), bar["text"][i].toString() });
}

//==============================================================================
// The stock

void SingleVarietyInformation::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;
    if (! getMessageData (command))
        return;
    const int function = command["FunctionNo"];
    if (function == commands::stockChosen)
    {
        if (command["Code"].toString().isEmpty())
            return showNothing();
        return takeText (command["Code"].toString());
    }
    if (function == commands::chartHeight)
        chartSize = juce::JSON::toString (command, true);
    if ((function == commands::chartHeight || function == commands::chartCursor) && chips != nullptr)
        chips->handleMessage (message);
}

void SingleVarietyInformation::takeText (const juce::String& code)
{
    if (code.isEmpty() || code == pageParams.code)
        return;
    pageParams.code = code;
    title.setVisible (true);
    viewport.setVisible (true);
    title.takeText (code);
    updateTabs (goodsInfoOf (code.toStdString()).isIndex());
    showTab();
}

// The list beside it has become empty, as a new group of the user's is.
void SingleVarietyInformation::showNothing()
{
    pageParams.code = {};
    title.setVisible (false);
    viewport.setVisible (false);
}

void SingleVarietyInformation::refreshData()
{
    title.refreshData();
    for (auto* panel : layers.panels)
        panel->refreshData();
}

//==============================================================================
// Tabs

void SingleVarietyInformation::updateTabs (bool isIndex)
{
    const auto count = isIndex ? juce::jmin (tabsOfIndex, tabItems.size()) : tabItems.size();
    if (tabBar == nullptr || tabBar->getNumTabs() == int (count))
        return;
    const auto current = getTab();
    std::vector<TabItem> shown (tabItems.begin(), tabItems.begin() + std::ptrdiff_t (count));
    tabBar->setTabs (shown);
    const int index = tabBar->indexOfItem (current);
    tabBar->setCurrentTab (index < int (count) ? index : 0, false);
}

void SingleVarietyInformation::tabChanged (CTabBarComponent*, const juce::String& id, int, const juce::String&)
{
    if (id.isNotEmpty())
        showTab();
}

void SingleVarietyInformation::showTab()
{
    if (pageParams.code.isEmpty())
        return;
    const auto tab = getTab();
    if (tab == "chip" && chips == nullptr)
        if (const auto maker = pageServices().panels.find ("ChipGraph"); maker != pageServices().panels.end())
        {
            chips = maker->second ({ "ChipGraph", secondName, {}, {}, {}, true });
            chips->handleMessage (CallsMessage (chartSize));
        }

    if (tab == "chip" && chips != nullptr)
        layers.show ({ chips.get() });
    else if (tab == "ticks")
        layers.show ({ &ticks });
    else if (tab == "prices")
        layers.show ({ &prices });
    else if (goodsInfoOf (pageParams.code.toStdString()).isIndex())
        layers.show ({ &figures, &ticks });         // nobody offers an index
    else
        layers.show ({ &levels, &figures, &ticks });

    for (auto* panel : layers.panels)               // those out of sight stay where they were
        panel->takeText (pageParams.code);
    resized();
}

//==============================================================================

void SingleVarietyInformation::paint (juce::Graphics& g)     { g.fillAll (findColour (colours::panel)); }

void SingleVarietyInformation::resized()
{
    BaseComponent::resized();
    auto area = getLocalBounds();
    title.setBounds (area.removeFromTop (getTab() == "chip" ? aboveCandles : title.getSpacing()));
    if (tabBar != nullptr)
        tabBar->setBounds (area.removeFromBottom (tabBar->getTabHeight()));
    viewport.setBounds (area);

    // A low window scrolls the column rather than leave no room for the latest trades.
    int needed = 0;
    for (auto* panel : layers.panels)
        needed += panel == layers.panels.back() ? smallestTickList : int (closestRows * float (panel->getSpacing())) + 1;
    const int height = juce::jmax (area.getHeight(), layers.panels.size() > 1 ? needed : 0);
    layers.setSize (area.getWidth() - (height > area.getHeight() ? viewport.getScrollBarThickness() : 0), height);
}

void SingleVarietyInformation::Layers::show (std::vector<BaseComponent*> shown)
{
    if (shown == panels)
        return;
    removeAllChildren();
    panels = std::move (shown);
    for (auto* panel : panels)
        addAndMakeVisible (panel);
    resized();
}

void SingleVarietyInformation::Layers::paint (juce::Graphics& g)     { g.fillAll (findColour (colours::stockTitleBorder)); }

// In a low window the other panels draw their rows a little closer, for the sake of the latest trades.
void SingleVarietyInformation::Layers::resized()
{
    if (panels.empty())
        return;
    int others = 0;
    for (auto* panel : panels)
        others += panel == panels.back() ? 0 : panel->getSpacing();
    const float scale = juce::jlimit (closestRows, 1.0f, float (getHeight() - wantedTickList) / float (juce::jmax (1, others)));

    auto area = getLocalBounds();
    for (auto* panel : panels)
    {
        panel->setBounds (panel == panels.back() ? area : area.removeFromTop (int (scale * float (panel->getSpacing()))));
        area.removeFromTop (1);
    }
}
