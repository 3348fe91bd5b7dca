#pragma once

// One choice of several: a mark and its text, both placed into the owner's component. Not shown itself. Message thread.

#include <functional>
#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

class CRadioButton : public juce::Component
{
public:
    CRadioButton (int radioGroupId, bool initiallyOn, const juce::String& text);
    ~CRadioButton() override;

    std::function<void()> onSelected;                           // after every click that leaves it on

    virtual void addToParent (juce::Component*);
    virtual void setItemBounds (juce::Rectangle<int>);
    virtual void setTextColour (juce::Colour);
    virtual int getPreferredWidth() const;
    virtual juce::Rectangle<int> getItemBounds() const;

    void setToggleState (bool, juce::NotificationType);
    bool getToggleState() const;
    void setItemsEnabled (bool);                                // whether a click takes the keyboard focus
    void setClickable (bool c)                                  { clickable = c; }      // false: on a white page
    void setTextGap (int gap)                                   { textGap = gap; }
    void setFont (const juce::Font&);
    juce::String getText() const;

    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;

private:
    struct CLabel;
    struct CLabelLookAndFeel;

    bool isItem (const juce::MouseEvent&) const;

    std::shared_ptr<CLabelLookAndFeel> lookAndFeel;
    std::shared_ptr<juce::ImageButton> toggle;
    std::shared_ptr<CLabel> label;
    juce::Image offImage, onImage;
    juce::Colour ownTextColour;
    int textGap = 2;
    bool clickable = true, hasOwnTextColour = false;
};
