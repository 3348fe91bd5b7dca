#include "pages/drawing/toolbar/CDrawItem.h"

CDrawItem::CDrawItem (std::vector<DrawToolInfo> t, const Icons& i) : tools (std::move (t)), current (tools.front())
{
    addAndMakeVisible (button);
    button.setClickingTogglesState (true);
    button.setMouseCursor (juce::MouseCursor::PointingHandCursor);
    button.onClick = [this] { onClicked (*this); };

    if (isGroup())
    {
        addAndMakeVisible (arrow);
        arrow.setMouseCursor (juce::MouseCursor::PointingHandCursor);
        arrow.onClick = [this] { showMenu(); };
    }

    setIcons (i);
}

juce::Image CDrawItem::iconOf (const juce::Image& strip, const DrawToolInfo& tool) const
{
    return strip.getClippedImage ({ tool.icon * iconSize, 0, iconSize, iconSize });
}

void CDrawItem::setIcons (const Icons& i)
{
    icons = i;
    arrow.setImages (true, true, true, icons.arrow, 0.7f, {}, icons.arrowOver, 1.0f, {}, icons.arrowOver, 1.0f, {});
    showCurrent();
    resized();
}

void CDrawItem::showCurrent()
{
    const auto normal = iconOf (icons.normal, current), over = iconOf (icons.over, current);
    button.setImages (true, true, true, normal, 0.7f, {}, over, 1.0f, {}, over, 1.0f, {});
    button.setTooltip (juce::String::fromUTF8 (current.caption));
}

void CDrawItem::resized()
{
    button.setBounds (0, 0, iconSize, iconSize);
    arrow.setBounds (iconSize, 0, arrowWidth, iconSize);
}

void CDrawItem::showMenu()
{
    juce::PopupMenu menu;
    for (const auto& tool : tools)
        if (tool.type != current.type)
            menu.addItem (tool.type, juce::String::fromUTF8 (tool.caption), true, false, iconOf (icons.normal, tool));

    // Beside the toolbar, so that it stays whole: below it as a row, to its right as two columns.
    const auto toolbar = getParentComponent()->getScreenBounds(), place = arrow.getScreenBounds();
    const auto corner = toolbar.getWidth() > toolbar.getHeight() ? juce::Point<int> (place.getX(), toolbar.getBottom())
                                                                 : juce::Point<int> (toolbar.getRight(), place.getY());
    arrow.setToggleState (true, juce::dontSendNotification);
    menu.showMenuAsync (juce::PopupMenu::Options().withStandardItemHeight (30).withTargetScreenArea ({ corner.x, corner.y, 0, 0 }),
                        [item = SafePointer<CDrawItem> (this)] (int type)
    {
        if (item != nullptr)
            item->selectTool (type);
    });
}

void CDrawItem::selectTool (int type)
{
    arrow.setToggleState (false, juce::dontSendNotification);

    for (const auto& tool : tools)
        if (tool.type == type)
        {
            current = tool;
            showCurrent();
            setDown (true);
            return onClicked (*this);
        }
}
