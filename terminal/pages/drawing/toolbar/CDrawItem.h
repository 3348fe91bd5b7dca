#pragma once

// An item of the drawing toolbar: one tool, or a group of them with its present one and a menu of the others.

#include <juce_gui_basics/juce_gui_basics.h>

struct DrawToolInfo
{
    const char* caption;
    int icon;                                                   // its place in the strips of icons
    int type;                                                   // of the tool, or a command
    int group;
};

class CDrawItem final : public juce::Component
{
public:
    struct Icons { juce::Image normal, over, arrow, arrowOver; };           // strips, and the arrow of a group

    CDrawItem (std::vector<DrawToolInfo> tools, const Icons&);

    std::function<void (CDrawItem&)> onClicked;                 // pressed or released by the user

    int getType() const                                         { return current.type; }
    bool isDown() const                                         { return button.getToggleState(); }
    void setDown (bool down)                                    { button.setToggleState (down, juce::dontSendNotification); }
    void setIcons (const Icons&);
    void selectTool (int type);                                 // as if the user had picked it from the menu
    int getItemWidth() const                                    { return isGroup() ? iconSize + arrowWidth : iconSize; }
    void resized() override;

    static constexpr int iconSize = 24, arrowWidth = 9;

private:
    bool isGroup() const                                        { return tools.size() > 1; }
    void showCurrent();
    void showMenu();
    juce::Image iconOf (const juce::Image& strip, const DrawToolInfo&) const;

    const std::vector<DrawToolInfo> tools;
    DrawToolInfo current;
    Icons icons;
    juce::ImageButton button, arrow;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CDrawItem)
};
