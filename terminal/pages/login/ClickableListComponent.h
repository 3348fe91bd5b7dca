#pragma once

// A list of captions over as many lines as they need, one of them chosen. Message thread.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

class ClickableListItem : public juce::Component
{
public:
    ClickableListItem (const juce::String& text, const juce::Font&);

    std::function<void (ClickableListItem*)> onClick;

    int getHeightForWidth (int) const;
    void select();
    void unselect()                                     { setState (normal); }

    void mouseEnter (const juce::MouseEvent&) override  { if (state != selected) setState (over); }
    void mouseExit (const juce::MouseEvent&) override   { if (state != selected) setState (normal); }
    void mouseUp (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;

private:
    enum State { normal, over, selected };
    void setState (State);

    static constexpr int margin = 9;
    const juce::String text;
    const juce::Font font;
    State state = normal;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (ClickableListItem)
};

class ClickableListComponent : public juce::Component
{
public:
    ClickableListComponent()                            { setWantsKeyboardFocus (true); }

    std::function<void (int index, const juce::String& text)> onClick;

    void setItems (const juce::StringArray&, const juce::Font&);
    void setSelectedIndex (int);                        // as if clicked
    int getSelectedIndex() const                        { return selectedIndex; }
    int getHeightForWidth (int) const;

    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;

private:
    void onItemClicked (int index);

    juce::StringArray texts;
    juce::OwnedArray<ClickableListItem> items;
    int selectedIndex = -1;
};
