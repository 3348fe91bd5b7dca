#pragma once

// Header of the table view. Beside the captions it holds toggles, question marks and buttons, one set per column;
// the look-and-feel places them while it draws the column. Owned by the list box.

#include <functional>
#include <map>
#include <memory>
#include <set>

#include <juce_gui_basics/juce_gui_basics.h>

class CTableHeaderComponentEx : public juce::TableHeaderComponent
{
public:
    explicit CTableHeaderComponentEx (bool initialToggleState);
    ~CTableHeaderComponentEx() override;

    void updateColumnItems();                                       // after the columns have changed
    void updateItemVisibility();                                    // items of hidden columns are hidden too
    void setToggleItemsState (bool);

    // The items of a column by its whole name; null when there is none.
    juce::ToggleButton* findToggleItem (const juce::String& name) const;
    juce::Component* findMarkerItem (const juce::String& name) const;
    juce::ImageButton* findImageItem (const juce::String& name) const;

    void setTogglesEnabled (bool);
    void setImageItemsEnabled (bool);
    void setColumnsDraggable (bool shouldBe)                        { columnsDraggable = shouldBe; }

    void mouseDrag (const juce::MouseEvent&) override;

    std::function<void (const juce::String& key)> onImageItemClicked;
    std::function<void (const juce::MouseEvent&)> onHeaderDrag;
    std::function<void (const juce::String& type, bool state, const juce::String& extra)> onToggleItemChanged;

private:
    struct Items
    {
        std::shared_ptr<juce::ToggleButton> toggle;
        std::shared_ptr<juce::Component> marker;
        std::shared_ptr<juce::ImageButton> image;
    };
    const Items& itemsOf (const juce::String& name) const;
    void showImage (Items&, const juce::String& caption, const juce::String& key);
    void showToggle (const juce::String& name, const juce::String& label, const juce::String& type);

    std::unique_ptr<juce::LookAndFeel> headerLookAndFeel;
    std::map<juce::String, Items> items;
    bool toggleState;
    bool togglesEnabled = true;
    bool imageItemsEnabled = true;
    bool columnsDraggable = false;
};
