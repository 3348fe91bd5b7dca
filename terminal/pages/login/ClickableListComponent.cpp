#include "pages/login/ClickableListComponent.h"

#include <numeric>

#include "widgets/buttons/KeyFocus.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

ClickableListItem::ClickableListItem (const juce::String& caption, const juce::Font& f) : text (caption), font (f)
{
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
}

int ClickableListItem::getHeightForWidth (int width) const
{
    return wrappedTextHeight (text, font, width - 2 * margin) + 2 * margin;
}

void ClickableListItem::setState (State next)
{
    state = next;
    repaint();
}

void ClickableListItem::select()
{
    setState (selected);
    if (const auto tell = onClick)
        tell (this);
}

void ClickableListItem::mouseUp (const juce::MouseEvent& event)
{
    if (contains (event.getPosition()))
        select();
}

void ClickableListItem::paint (juce::Graphics& g)
{
    static constexpr int backgrounds[] = { colours::listItem, colours::listItemOver, colours::listItemOn };
    static constexpr int texts[] = { colours::listItemText, colours::listItemTextOver, colours::listItemTextOn };
    g.fillAll (findColour (backgrounds[state]));
    drawWrappedText (g, text, font, findColour (texts[state]), getLocalBounds().reduced (margin), juce::Justification::centredLeft);
}

//==============================================================================

void ClickableListComponent::setItems (const juce::StringArray& captions, const juce::Font& font)
{
    texts = captions;
    items.clear();
    selectedIndex = -1;
    for (int i = 0; i < texts.size(); ++i)
    {
        auto* item = items.add (new ClickableListItem (texts[i], font));
        item->onClick = [this, i] (auto*) { onItemClicked (i); };
        addAndMakeVisible (item);
    }
    resized();
}

void ClickableListComponent::setSelectedIndex (int index)
{
    if (auto* item = items[index])
        item->select();
}

void ClickableListComponent::onItemClicked (int index)
{
    if (auto* before = items[selectedIndex]; before != nullptr && index != selectedIndex)
        before->unselect();
    selectedIndex = index;
    if (const auto tell = onClick)
        tell (index, texts[index]);
}

bool ClickableListComponent::keyPressed (const juce::KeyPress& key)
{
    if (key != juce::KeyPress::upKey && key != juce::KeyPress::downKey)
        return false;
    setSelectedIndex (selectedIndex + (key == juce::KeyPress::upKey ? -1 : 1));
    if (auto* item = items[selectedIndex])
        bringIntoView (*item);
    return true;
}

int ClickableListComponent::getHeightForWidth (int width) const
{
    return std::accumulate (items.begin(), items.end(), 0, [width] (int sum, auto* item) { return sum + item->getHeightForWidth (width); });
}

void ClickableListComponent::resized()
{
    auto area = getLocalBounds().withHeight (1 << 20);
    for (auto* item : items)
        item->setBounds (area.removeFromTop (item->getHeightForWidth (getWidth())));
}
