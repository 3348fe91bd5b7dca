#include "pages/builder/choice/ChildSelectArea.h"

#include "pages/builder/choice/ConditionText.h"

SingleSelectItem::SingleSelectItem (const st_xgFactor& option) : text (describeOption (option))
{
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
    setMouseClickGrabsKeyboardFocus (false);                    // it would give them to the first option
    setTitle (text);
}

void SingleSelectItem::mouseDown (const juce::MouseEvent&)
{
    if (const auto removed = onRemove)                          // a copy: the chip goes with it
        removed();
}

void SingleSelectItem::paint (juce::Graphics& g)
{
    g.fillAll (builder::dialogField);
    g.setColour (builder::dialogSubText);
    g.setFont (font);
    g.drawText (text, getLocalBounds().withTrimmedLeft (8).withTrimmedRight (22), juce::Justification::centredLeft);

    const juce::Rectangle<float> cross (float (getWidth() - 19), 9.0f, 6.0f, 6.0f);
    g.setColour (juce::Colours::black);
    g.drawLine ({ cross.getTopLeft(), cross.getBottomRight() }, 1.0f);
    g.drawLine ({ cross.getBottomLeft(), cross.getTopRight() }, 1.0f);
}

//==============================================================================
ChildSelectArea::ChildSelectArea()
{
    builder::setLabel (header, L"已选：", builder::dialogSubText, 20.0f);
    addAndMakeVisible (header);
}

void ChildSelectArea::setItems (const std::vector<st_xgFactor>& options)
{
    header.setText (L"已选(" + juce::String (options.size()) + ")", juce::dontSendNotification);
    items.clear();
    for (auto& option : options)
    {
        items.push_back (std::make_unique<SingleSelectItem> (option));
        items.back()->onRemove = [this, option]
        {
            if (const auto removed = onItemRemoved)
                removed (option);
        };
        addAndMakeVisible (*items.back());
    }
    layoutForWidth (getWidth());
}

int ChildSelectArea::layoutForWidth (int width)
{
    header.setBounds (0, 0, textWidth (header.getFont(), header.getText()) + 10, 20);
    int height = 0;
    builder::Rows rows (0, width, 24, header.getBottom() + 10);
    for (auto& item : items)
    {
        item->setBounds (rows.next (juce::jmin (item->getPreferredWidth(), width)));
        height = item->getBottom() + 10;
    }
    return height;
}

//==============================================================================
ChildSelectView::ChildSelectView()
{
    builder::setDialogScrollBar (viewport);
    viewport.setViewedComponent (&area, false);
    addAndMakeVisible (viewport);
}

void ChildSelectView::resized()
{
    viewport.setBounds (getLocalBounds());
    const int width = getWidth() - viewport.getScrollBarThickness();
    area.setSize (width, area.layoutForWidth (width));
}
