#include "pages/login/ClickableListComponent.h"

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

void ClickableListComponent::resized()
{
    auto area = getLocalBounds().withHeight (1 << 20);
    for (auto* item : items)
        item->setBounds (area.removeFromTop (item->getHeightForWidth (getWidth())));
}
