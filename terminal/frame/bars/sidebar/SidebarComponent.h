#pragma once

// A strip of captions, one of them chosen at a time, in groups if the list has two levels. From a page file it opens
// pages; in code its owner decides what a choice does. Message thread.

#include <deque>
#include <memory>
#include <vector>

#include "frame/page/BaseComponent.h"
#include "widgets/buttons/CHvButton.h"

struct SidebarItem
{
    juce::String id, title, tip;
    juce::String function;                              // page file to open, without ".json"
    int tag = 0;
    std::vector<SidebarItem> children;                  // an item with children is a heading and cannot be chosen
};

// Captions from top to bottom, written downwards.
class SidebarComponent : public BaseComponent,
                         public juce::Button::Listener,
                         public juce::KeyListener
{
public:
    SidebarComponent (const juce::String& componentName, const juce::String& secondName, PageState = {});
    ~SidebarComponent() override;

    std::function<void()> onSizeChanged;
    std::function<bool (const SidebarItem&, const juce::String& id)> onSelected;        // false: the choice is undone
    std::function<void (const juce::MouseEvent&)> onMouseDown;
    float fontHeight = 14.0f;                           // both before the items
    int textInset = 5;

    void setItems (const std::vector<SidebarItem>&);
    void selectItem (int index, bool notify);           // buttons count from the top, headings included
    int getSelectedIndex() const                        { return indexOfId (getCurrentId()); }
    juce::String getCurrentId() const                   { return selected != nullptr ? selected->getComponentID() : juce::String(); }
    bool goBack() override;                             // to the choice before this one

    void setPageProperties (const juce::var& entry) override;
    void handleMessage (const juce::Message&) override;
    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;
    void lookAndFeelChanged() override                  { applyColours(); }
    void colourChanged() override                       { applyColours(); }
    void buttonClicked (juce::Button*) override;
    bool keyPressed (const juce::KeyPress&, juce::Component* from) override;
    using Component::keyPressed;

protected:
    int buttonStyle = CHvButton::vertical;
    juce::Justification captionJustification = juce::Justification::centred;
    std::vector<std::unique_ptr<CHvButton>> buttons;

    void tellSize (int& stored, int size);

private:
    void buildButtons (const std::vector<SidebarItem>&, juce::Justification);
    void applyColours();
    void selectButton (CHvButton*, bool notify);
    void markSelected (CHvButton*, int fontStyle);
    void openPage (const SidebarItem&);
    int indexOfId (const juce::String& id) const;
    const SidebarItem* findItem (const juce::String& id) const;

    std::vector<SidebarItem> items;
    std::deque<juce::String> history;
    CHvButton* selected = nullptr;                      // one of `buttons`
    juce::String linkedCode;
};

// Captions side by side.
class CSideBarComponentVertical : public SidebarComponent
{
public:
    CSideBarComponentVertical (const juce::String& componentName, const juce::String& secondName, PageState = {});
    void resized() override;
};

// A list of captions, one below the other.
class CSideBarComponentHorizontal : public SidebarComponent
{
public:
    CSideBarComponentHorizontal (const juce::String& componentName, const juce::String& secondName, PageState = {});
    void resized() override;
};
