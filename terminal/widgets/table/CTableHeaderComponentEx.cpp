#include "widgets/table/CTableHeaderComponentEx.h"

#include "widgets/MarketFacts.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/table/TableHeaderLookAndFeel.h"
#include "widgets/tips/ImageWithTipComponent.h"

static bool isToggleType (const juce::String& type)
{
    return type == "ToggleComponent" || type == "CheckBoxComponent";
}

static juce::String typeOf (const juce::String& columnName)
{
    return columnName.containsChar ('_') ? columnName.fromFirstOccurrenceOf ("_", false, false) : juce::String();
}

CTableHeaderComponentEx::CTableHeaderComponentEx (bool initialToggleState)
    : headerLookAndFeel (std::make_unique<TableHeaderLookAndFeel>()), toggleState (initialToggleState)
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
            showToggle (name, name.upToFirstOccurrenceOf ("_", false, false), typeOf (name));
            continue;
        }
        for (auto& entry : marketFacts.headerColumns (name))
        {
            auto& item = items[name];
            if (entry.explanation.isNotEmpty())
            {
                item.marker = std::make_shared<QuestionComponent> (entry.explanation);
                addAndMakeVisible (*item.marker);
            }
            if (entry.hasButton)
                showImage (item, entry.caption, entry.key);
            if (isToggleType (entry.key))
                showToggle (name, entry.caption, entry.key);
        }
    }
    updateItemVisibility();
}

void CTableHeaderComponentEx::showImage (Items& item, const juce::String& caption, const juce::String& key)
{
    if (item.image == nullptr)
    {
        item.image = std::make_shared<juce::ImageButton> (caption);
        item.image->setComponentID (key);
        item.image->setMouseCursor (juce::MouseCursor::PointingHandCursor);
        item.image->onClick = [this, key]
        {
            if (onImageItemClicked != nullptr)
                onImageItemClicked (key);
        };
        addAndMakeVisible (*item.image);
    }
    ImageSetMgr::setButtonImages (item.image.get(), pictures::headerFilter);
    item.image->setEnabled (imageItemsEnabled);
}

void CTableHeaderComponentEx::showToggle (const juce::String& name, const juce::String& label, const juce::String& type)
{
    auto& toggle = items[name].toggle;
    if (toggle == nullptr)
    {
        toggle = std::make_shared<juce::ToggleButton> (label);
        toggle->setLookAndFeel (headerLookAndFeel.get());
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
    std::set<juce::String> shown;
    for (int i = 0; i < getNumColumns (true); ++i)
        shown.insert (getColumnName (getColumnIdOfIndex (i, true)));
    for (auto& [name, item] : items)
        for (juce::Component* component :
             { (juce::Component*) item.toggle.get(), item.marker.get(), (juce::Component*) item.image.get() })
            if (component != nullptr)
                component->setVisible (shown.count (name) > 0);
}

void CTableHeaderComponentEx::setToggleItemsState (bool state)
{
    toggleState = state;
    for (auto& [name, item] : items)
        if (item.toggle != nullptr)
            item.toggle->setToggleState (state, juce::dontSendNotification);
}

void CTableHeaderComponentEx::setTogglesEnabled (bool shouldBe)
{
    togglesEnabled = shouldBe;
    for (auto& [name, item] : items)
        if (item.toggle != nullptr)
            item.toggle->setEnabled (shouldBe);
}

void CTableHeaderComponentEx::setImageItemsEnabled (bool shouldBe)
{
    imageItemsEnabled = shouldBe;
    for (auto& [name, item] : items)
        if (item.image != nullptr)
            item.image->setEnabled (shouldBe);
}

const CTableHeaderComponentEx::Items& CTableHeaderComponentEx::itemsOf (const juce::String& name) const
{
    static const Items none;
    const auto found = items.find (name);
    return found != items.end() ? found->second : none;
}

juce::ToggleButton* CTableHeaderComponentEx::findToggleItem (const juce::String& name) const
{
    return itemsOf (name).toggle.get();
}

juce::Component* CTableHeaderComponentEx::findMarkerItem (const juce::String& name) const
{
    return itemsOf (name).marker.get();
}

juce::ImageButton* CTableHeaderComponentEx::findImageItem (const juce::String& name) const
{
    return itemsOf (name).image.get();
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
