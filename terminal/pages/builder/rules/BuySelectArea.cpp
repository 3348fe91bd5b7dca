/*
 * Shows the first chosen buy priority with its sort direction, or a notice when there is none. The
 * strategy data holds the state: refresh() reads it into the widgets, and a new direction is
 * written back through setBuyPriority(). refresh() has to be called after the selection changes,
 * as nothing here listens to the data.
 */
#include "pages/builder/rules/BuySelectArea.h"

#include "pages/builder/rules/RuleFields.h"

using juce::String;

static const String directions[] { L"由大到小", L"由小到大" };

BuySelectArea::BuySelectArea (CreateStrategyData& d) : data (d)
{
    builder::setLabel (title, String (L"已选排序指标"), juce::Colours::white, 24.0f, juce::Font::bold);
    builder::setLabel (priorityCaption, String (L"指标"), builder::pageSubText, 22.0f);
    builder::setLabel (directionCaption, String (L"排序方式"), builder::pageSubText, 22.0f);
    builder::setLabel (weightCaption, String (L"权重"), builder::pageSubText, 22.0f);
    // Both boxes start with "1"; refresh() puts the title of the priority into the first, while
    // the weight keeps this text.
    for (auto* box : { &priorityBox, &weightBox })
    {
        builder::setLabel (*box, "1", juce::Colour (0xff777777), 22.0f);
        box->setColour (juce::Label::backgroundColourId, juce::Colour (0xff191919));
        box->setColour (juce::Label::outlineColourId, builder::outline);
        box->setJustificationType (juce::Justification::centred);
    }
    builder::setBox (directionBox);
    directionBox.setLookAndFeel (&look);
    directionBox.addItemList ({ directions[0], directions[1] }, 1);
    directionBox.onChange = [this] { directionChosen(); };
    emptyState.setText (String (L"无已选条件请从左侧筛选"));

    for (auto* child : std::initializer_list<juce::Component*> { &title, &priorityCaption, &directionCaption, &weightCaption, &priorityBox, &weightBox,
                                                                 &directionBox, &emptyState })
        addAndMakeVisible (child);
    refresh();
}

// The box is given look without owning it, so it lets go of it before the members are destroyed.
BuySelectArea::~BuySelectArea()  { directionBox.setLookAndFeel (nullptr); }

void BuySelectArea::refresh()
{
    const auto& groups = data.getSelectedBuyPriorities();
    const bool isChosen = ! groups.empty() && ! groups.front().items.empty();
    if (isChosen)
    {
        const auto& priority = groups.front().items.front();
        priorityBox.setText (priority.title, juce::dontSendNotification);
        // Any text other than directions[0] counts as the second direction. The selection is made
        // silently, or showing a priority would run directionChosen() and write it back.
        directionBox.setSelectedId (priority.sortDirection == directions[0] ? 1 : 2, juce::dontSendNotification);
    }
    // The title stays. Of the others, a chosen priority shows all but emptyState, and no priority
    // shows emptyState alone.
    for (auto* child : getChildren())
        child->setVisible (child == &title || isChosen != (child == &emptyState));
    resized();
}

void BuySelectArea::directionChosen()
{
    if (data.getSelectedBuyPriorities().empty())
        return;
    // Group and priority are copies: the change is made outside the stored list and handed over
    // whole, and the key stays valid while the data replaces its entry.
    const auto group = data.getSelectedBuyPriorities().front();
    auto priority = group.items.front();
    priority.sortDirection = directions[directionBox.getSelectedId() == 1 ? 0 : 1];
    data.setBuyPriority (group.key, priority);
}

void BuySelectArea::paint (juce::Graphics& g)  { g.fillAll (builder::page); }

void BuySelectArea::resized()
{
    const auto widthOf = [] (const juce::Label& label) { return textWidth (label.getFont(), label.getText()); };
    title.setBounds (10, 16, widthOf (title) + 10, 26);
    const int captions = title.getBottom() + 10, boxes = captions + 24 + 8;
    int x = 10;
    const auto place = [&] (juce::Label& caption, juce::Component& box, int width)
    {
        caption.setBounds (x, captions, widthOf (caption) + 10, 24);
        box.setBounds (x, boxes, width, 32);
        x += width + 20;
    };
    place (priorityCaption, priorityBox, widthOf (priorityBox) + 30);
    // At a width of 790 the direction gets 240 and the weight 120; below 430 the direction stays
    // at 120.
    place (directionCaption, directionBox, juce::jmax (120, (getWidth() - 70) / 3));
    place (weightCaption, weightBox, (getWidth() - 70) / 6);
    emptyState.setBounds (0, title.getBottom() + 10, getWidth(), juce::jmax (0, getHeight() - 62));
}
