/*
 * Switches between two tables that services provide and fills them with the order keys of one
 * plan. Just one table exists at a time. Both a new plan and a table's own load request go through
 * the data object, whose callback passes the keys to whichever table is shown at that moment.
 */
#include "pages/strategy/CTrustMatch.h"

#include "frame/PageServices.h"
#include "widgets/looks/Fonts.h"

CTrustMatch::CTrustMatch()
{
    data.onOrderKeys = [this] (auto& keys)
    {
        if (content != nullptr)
            content->loadRows (keys);
    };

    for (auto* tab : { &ordersTab, &matchesTab })
    {
        tab->setJustification (juce::Justification::centredLeft);
        tab->setPadding (0);
        tab->onClick = [this, tab]
        {
            // A click on the tab already shown is ignored, which spares its table from being built
            // again.
            if (const bool matches = tab == &matchesTab; matches != matchesShown)
                show (matches);
        };

        for (auto id : { colours::buttonBackground, colours::buttonBackgroundOver, colours::buttonBackgroundOn })
            tab->setColour (id, juce::Colour (0x00ffffff));

        addAndMakeVisible (tab);
    }

    // Called directly, past the test for a changed tab, so that the first table gets built.
    show (false);
}

void CTrustMatch::setStrategy (const juce::String& planId)
{
    if (content != nullptr)
        content->loadRows ({});                                 // another strategy's orders may not stand here

    data.requestOrders (planId);
}

void CTrustMatch::styleTab (CHvButton& tab, bool shown)
{
    tab.setFont (makeYaHeiFont (shown ? 25.0f : 19.0f, shown ? juce::Font::bold : juce::Font::plain));

    for (auto id : { colours::buttonText, colours::buttonTextOver, colours::buttonTextOn })
        tab.setColour (id, juce::Colour (shown ? 0xfff0f0f0 : 0xffabaeb0));

    tab.repaint();
}

void CTrustMatch::show (bool matches)
{
    const auto& services = pageServices();
    matchesShown = matches;
    // The old table is destroyed here. The service may give none; the tabs are still styled then,
    // and the other places test for null.
    content = matches ? callService ("today's matches", services.makeTodayMatches) : callService ("today's orders", services.makeTodayOrders);
    styleTab (ordersTab, ! matches);
    styleTab (matchesTab, matches);

    if (content == nullptr)
        return;

    // The new table starts without rows and gets them by asking for the keys again when it loads.
    content->onLoad = [this] { data.refresh(); };
    addAndMakeVisible (*content);
    resized();
}

void CTrustMatch::resized()
{
    ordersTab.setBounds (tabX, tabY, 55, 25);
    matchesTab.setBounds (ordersTab.getRight() + 18, tabY, 55, 25);

    // With the tabs at 15, 15 and a height of 345, the table starts at 48 and is 345 - 58 = 287
    // high, which leaves 10 below it.
    if (content != nullptr)
        content->setBounds (tabX - 5, tabY + 33, getWidth() - (tabX - 15), getHeight() - (tabY + 43));
}
