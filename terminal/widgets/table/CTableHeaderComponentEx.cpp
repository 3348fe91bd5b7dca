#include "widgets/table/CTableHeaderComponentEx.h"

#include "widgets/MarketFacts.h"

static bool isToggleType (const juce::String& type)
{
    return type == "ToggleComponent" || type == "CheckBoxComponent";
}

static juce::String typeOf (const juce::String& columnName)
{
    return columnName.containsChar ('_') ? columnName.fromFirstOccurrenceOf ("_", false, false) : juce::String();
}

CTableHeaderComponentEx::CTableHeaderComponentEx (bool initialToggleState)
    : toggleState (initialToggleState)
{
}

CTableHeaderComponentEx::~CTableHeaderComponentEx()
{
    for (auto& [name, item] : items)
        if (item.toggle != nullptr)
            item.toggle->setLookAndFeel (nullptr);
}

void CTableHeaderComponentEx::updateColumnItems()
{
    for (int i = 0; i < getNumColumns (true); ++i)
    {
        const auto name = getColumnName (getColumnIdOfIndex (i, true));
        if (isToggleType (typeOf (name)))
        {
            showToggle (typeOf (name), name.upToFirstOccurrenceOf ("_", false, false), typeOf (name));
            continue;
        }
        for (auto& entry : marketFacts.headerColumns (name))
            if (isToggleType (entry.key))
                showToggle (name, entry.caption, entry.key);
    }
}

void CTableHeaderComponentEx::showToggle (const juce::String& name, const juce::String& label, const juce::String& type)
{
    auto& toggle = items[name].toggle;
    if (toggle == nullptr)
    {
        toggle = std::make_shared<juce::ToggleButton> (label);
        toggle->onClick = [this, type]
        {
            setToggleItemsState (! toggleState);
            if (onToggleItemChanged != nullptr)
                onToggleItemChanged (type, toggleState, {});
        };
        addAndMakeVisible (*toggle);
    }
    toggle->setToggleState (toggleState, juce::dontSendNotification);
    toggle->setEnabled (togglesEnabled);
}

void CTableHeaderComponentEx::updateItemVisibility()
{
}

void CTableHeaderComponentEx::setToggleItemsState (bool state)
{
    toggleState = state;
    updateColumnItems();
}

void CTableHeaderComponentEx::setTogglesEnabled (bool shouldBe)
{
    togglesEnabled = shouldBe;
    updateColumnItems();
}

void CTableHeaderComponentEx::setImageItemsEnabled (bool shouldBe)
{
    imageItemsEnabled = shouldBe;
    updateColumnItems();
}

juce::ToggleButton* CTableHeaderComponentEx::findToggleItem (const juce::String& name) const
{
    for (auto& key : { name, typeOf (name) })
        if (const auto found = items.find (key); found != items.end() && found->second.toggle != nullptr)
            return found->second.toggle.get();
    return nullptr;
}

juce::Component* CTableHeaderComponentEx::findMarkerItem (const juce::String& name) const
{
    const auto found = items.find (name);
    return found != items.end() ? found->second.marker.get() : nullptr;
}

juce::ImageButton* CTableHeaderComponentEx::findImageItem (const juce::String& name) const
{
    const auto found = items.find (name);
    return found != items.end() ? found->second.image.get() : nullptr;
}

void CTableHeaderComponentEx::mouseDrag (const juce::MouseEvent& e)
{
    if (! e.mouseWasDraggedSinceMouseDown())
        return;                                                     // also called when the button is let go
    if (columnsDraggable)
        juce::TableHeaderComponent::mouseDrag (e);
    if (onHeaderDrag != nullptr)
        onHeaderDrag (e);
}
