// How a node shares its area out, and which of its parts are open.

#include "frame/page/BaseContent.h"

static constexpr float smallTradeSplit = 0.45f;                  // in a small window the order form needs more

// Between the two parts of a split lies a line of one pixel, in the page's own colour.

void BaseContent::paint (juce::Graphics& g)
{
    g.fillAll (isEmpty() ? findColour (colours::mainContent) : findColour (colours::page, true));
}

void BaseContent::setVisible (bool shouldBeVisible)
{
    juce::Component::setVisible (shouldBeVisible);

    // Panels learn by it whether anybody sees them. A part that is folded away stays so.
    for (auto* child : { first.get(), second.get() })
        if (child != nullptr)
            child->setVisible (shouldBeVisible && child != collapsedPart);

    if (panel != nullptr)
        panel->setVisible (shouldBeVisible);
}

void BaseContent::minimisationStateChanged (bool isNowMinimised)
{
    for (auto* child : { first.get(), second.get() })
        if (child != nullptr)
            child->minimisationStateChanged (isNowMinimised);

    if (panel != nullptr && panel->getComponentName().contains ("CombineComponent"))
        panel->minimisationStateChanged (isNowMinimised);
}

void BaseContent::resized()
{
    const auto area = getLocalBounds();

    if (area.isEmpty())
        return;

    if (first != nullptr && second != nullptr)
    {
        // A part whose panel does not exist leaves its room to the other.
        if (first->isEmpty() != second->isEmpty())
        {
            (first->isEmpty() ? first : second)->setBounds ({});
            (first->isEmpty() ? second : first)->setBounds (area);
        }
        else if (resizeBar == sideBySide)
            layoutSideBySide (area);
        else if (resizeBar == oneAboveTheOther)
            layoutStacked (area);
    }

    if (panel != nullptr)
        panel->setBounds (area);
}

void BaseContent::layoutSideBySide (juce::Rectangle<int> area)
{
    auto width = resizedComponent == 1 ? first->fixedWidth
               : resizedComponent == 2 ? juce::jmax (0, area.getWidth() - second->fixedWidth)
                                       : int (float (area.getWidth()) * widthPercent);

    if (! first->isVisible())
        width = 0;
    else if (! second->isVisible())
        width = area.getWidth();

    first->setBounds (area.removeFromLeft (juce::jmax (0, width)));
    area.removeFromLeft (1);

    if (second->isVisible())
        second->setBounds (area);
}

void BaseContent::layoutStacked (juce::Rectangle<int> area)
{
    const bool bothVisible = first->isVisible() && second->isVisible();

    if (resizedComponent == 1)
    {
        if (area.getHeight() <= first->fixedHeight)
            return;

        const bool onlyTabBar = first->getPanelSizeMode() == 2;
        first->setBounds (area.removeFromTop (onlyTabBar ? first->getPanelExtraHeight() : first->fixedHeight));
        area.removeFromTop (1);
        second->setBounds (area);
    }
    else if (resizedComponent == 2)
    {
        if (second->isVisible() && area.getHeight() > second->fixedHeight)
        {
            second->setBounds (area.removeFromBottom (second->fixedHeight));
            area.removeFromBottom (2);
        }

        first->setBounds (area);
    }
    else if (splitMode != bothParts)
    {
        first->setBounds (splitMode == onlyFirst ? area : area.withHeight (0));
        second->setBounds (splitMode == onlyFirst ? area.withTop (area.getBottom()) : area);
    }
    else
    {
        if (first->isVisible() && first->getPanelSizeMode() == 3)
            givePlaceAway();
        else if (bothVisible && second->getPanelSizeMode() == 2)
            first->setBounds (area.removeFromTop (area.getHeight() - second->getPanelExtraHeight()));
        else if (bothVisible)
            first->setBounds (area.removeFromTop (int (float (area.getHeight()) * heightPercent)));
        else if (first->isVisible())
            first->setBounds (area.removeFromTop (area.getHeight()));

        area.removeFromTop (1);

        if (second->isVisible())
            second->setBounds (area);
    }
}

// The upper panel was closed for good: the neighbour of this column takes its place.
void BaseContent::givePlaceAway()
{
    auto* parent = getParentNode();

    if (parent == nullptr)
        return;

    if (parent->second.get() == this)
    {
        setVisible (false);
        parent->resized();
    }
    else if (parent->second != nullptr)
    {
        parent->second->setSize (parent->second->getWidth() + getWidth(), parent->second->getHeight());
    }
}

void BaseContent::showInPage (bool visible)
{
    if (auto* parent = getParentNode())
    {
        setVisible (visible);
        parent->resized();
    }
}

void BaseContent::relayoutPage()
{
    if (auto* parent = getParentNode())
        parent->resized();
}

void BaseContent::setFixedWidth (int width)
{
    fixedWidth = juce::jmax (0, width);
    relayoutPage();
}

//==============================================================================
// Parts that open and close

void BaseContent::toggleExtend()
{
    extended = ! extended;
    saveKeptState();

    // The part that stays names the split to act in: the other side of it goes.
    if (extendButtonType == 1 && second != nullptr)      second->toggleMaximizeIn (oneAboveTheOther);
    else if (extendButtonType == 2 && first != nullptr)  first->toggleMaximizeIn (oneAboveTheOther);
    else if (extendButtonType == 3 && second != nullptr) second->toggleMaximizeIn (sideBySide);
    else if (extendButtonType == 4 && first != nullptr)  first->toggleMaximizeIn (sideBySide);
}

void BaseContent::toggleMaximizeIn (int splitKind)
{
    auto* parent = getParentNode();

    if (parent == nullptr)
        return;

    if (parent->collapsedPart != nullptr)
    {
        parent->toggleMaximized (0);
        return;
    }

    const auto side = parent->first.get() == this ? 1 : parent->second.get() == this ? -1 : 0;
    auto* split = parent;

    while (split != nullptr && splitKind != -1 && split->resizeBar != splitKind)
        split = split->getParentNode();

    if (split != nullptr)
        split->toggleMaximized (side);
}

void BaseContent::toggleMaximized (int side)
{
    if (first == nullptr || second == nullptr)
        return;

    splitMode = bothParts;

    if (collapsedPart == nullptr)
    {
        if ((first->focusKeyboard || second->focusKeyboard) && isShowing())
            makeCurrent();

        collapsedPart = side == 1 ? second.get() : side == -1 ? first.get() : nullptr;

        if (collapsedPart != nullptr)
            collapsedPart->setVisible (false);
    }
    else
    {
        std::exchange (collapsedPart, nullptr)->setVisible (true);

        if (focusKeyboard)
            if (auto* current = first->focusKeyboard ? first.get() : second->focusKeyboard ? second.get() : nullptr)
                current->makeCurrent();
    }

    resized();
}

// Holds when the window changes its size, until a part is opened or closed.
void BaseContent::setSplitMode (int mode)
{
    if (first == nullptr || second == nullptr)
        return;

    splitMode = mode == 0 ? bothParts : mode == 2 ? onlyFirst : onlySecond;

    if (splitMode == bothParts && heightPercent != smallTradeSplit)
        heightPercent = juce::jmax (0.6f, heightPercent);        // a page file may give the upper part more

    resized();
}

void BaseContent::adjustTradeSplit (bool tradeExpanded)
{
    if (second == nullptr || second->contentName != "StockTrade")
        return;

    if (tradeExpanded && heightPercent > 0.59f && heightPercent < 0.611f)
        heightPercent = smallTradeSplit;
    else if (! tradeExpanded && heightPercent > 0.44f && heightPercent < 0.453f)
        heightPercent = 0.61f;
}

bool BaseContent::hasTradePanel() const
{
    return isTradePanel || (first != nullptr && first->hasTradePanel()) || (second != nullptr && second->hasTradePanel());
}
