/*
 * Turns a tree of items into one flat list of buttons and keeps track of the chosen one. Entries
 * with children become headings, and the others can be clicked. A choice goes through
 * selectButton, which remembers the previous id for goBack and then asks onSelected or, without a
 * handler, opens the page itself. Stock messages supply the code and linkage that such a page is
 * opened with. The two derived classes change the layout and report the size they need.
 */
#include "frame/bars/sidebar/SidebarComponent.h"

#include "frame/Commands.h"
#include "frame/Messages.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static constexpr std::size_t mostButtons = 10;

// Ends its recursion at an entry without a "child" array, whose size is 0. Entries that are not
// objects are skipped.
static std::vector<SidebarItem> readItems (const juce::var& list)
{
    std::vector<SidebarItem> items;
    for (int i = 0; i < list.size(); ++i)
        if (const auto& entry = list[i]; entry.getDynamicObject() != nullptr)
            items.push_back ({ entry["id"].toString(), entry["title"].toString(), entry["tip"].toString(),
                               entry["function"].toString(), 0, readItems (entry["child"]) });
    return items;
}

SidebarComponent::SidebarComponent (const juce::String& name, const juce::String& second, PageState state)
    : BaseComponent (name, second, std::move (state))
{
}

SidebarComponent::~SidebarComponent() = default;

//==============================================================================
// Items

void SidebarComponent::setItems (const std::vector<SidebarItem>& list)
{
    // selected is a bare pointer into buttons and has to go before they are destroyed. The ids in
    // history belong to the old items.
    selected = nullptr;
    history.clear();
    buttons.clear();
    items = list;
    buildButtons (items, captionJustification);
    applyColours();
    resized();
}

// Places a heading directly before its children, so an index into buttons runs ahead of the index
// into items once a heading has been passed.
void SidebarComponent::buildButtons (const std::vector<SidebarItem>& list, juce::Justification justification)
{
    for (const auto& item : list)
    {
        auto& button = *buttons.emplace_back (std::make_unique<CHvButton> (item.title, buttonStyle));
        button.setFont (makeYaHeiFont (fontHeight));
        button.setJustification (justification);
        button.setPadding (textInset);
        // Presses on a button reach mouseDown here too, and so onMouseDown.
        button.addMouseListener (this, true);
        addAndMakeVisible (button);
        // Only an item without children gets an id and listeners. The empty id is how indexOfId
        // and setPageProperties tell a heading.
        if (item.children.empty())
        {
            button.setComponentID (item.id);
            button.addListener (this);
            button.addKeyListener (this);
        }
        else
            buildButtons (item.children, juce::Justification::centredRight);
    }
}

void SidebarComponent::applyColours()
{
    static constexpr std::pair<int, int> pairs[] {
        { colours::buttonTextOn, colours::sideBarText }, { colours::buttonTextOver, colours::sideBarTextOver },
        { colours::buttonText, colours::sideBarSubText }, { colours::buttonBackground, colours::sideBarLine },
        { colours::buttonBackgroundOver, colours::sideBarLine }, { colours::buttonBackgroundOn, colours::sideBarItemOn } };
    for (const auto& button : buttons)
    {
        for (const auto& [target, source] : pairs)
            button->setColour (target, findColour (source));
        button->setColour (colours::buttonOutline, juce::Colours::transparentBlack);
        button->setColour (colours::buttonOutlineOver, juce::Colours::transparentBlack);
    }
    repaint();
}

int SidebarComponent::indexOfId (const juce::String& id) const
{
    // An empty id would match the first heading, so it is refused and gives -1.
    for (std::size_t i = 0; id.isNotEmpty() && i < buttons.size(); ++i)
        if (buttons[i]->getComponentID() == id)
            return int (i);
    return -1;
}

// Searches depth first and passes over headings. The result points into the list and is valid only
// until the items are replaced.
static const SidebarItem* find (const std::vector<SidebarItem>& list, const juce::String& id)
{
    for (const auto& item : list)
    {
        if (item.children.empty() && item.id == id)
            return &item;
        if (const auto* child = find (item.children, id))
            return child;
    }
    return nullptr;
}

const SidebarItem* SidebarComponent::findItem (const juce::String& id) const
{
    return find (items, id);
}

void SidebarComponent::setPageProperties (const juce::var& entry)
{
    BaseComponent::setPageProperties (entry);
    setItems (readItems (entry["FUNCLIST"]));

    // Up to 100 it is a position, above that the id of an item.
    const int current = entry["current"];
    // An id that no button carries gives -1, which selectItem ignores, leaving nothing selected.
    if (current > 100)
        return selectItem (indexOfId (juce::String (current)), false);
    // Position 0 with a heading at button 0 moves on to button 1. If only headings follow, index
    // ends at buttons.size() and selectItem does nothing.
    int index = current >= int (items.size()) ? 0 : juce::jmax (0, current);
    while (index < int (buttons.size()) && buttons[std::size_t (index)]->getComponentID().isEmpty())
        ++index;                                        // past headings
    selectItem (index, false);
}

//==============================================================================
// Choice

void SidebarComponent::selectItem (int index, bool notify)
{
    if (index >= 0 && index < int (buttons.size()))
        selectButton (buttons[std::size_t (index)].get(), notify);
}

// Needs a button that is not null. The previous one gets the plain font back, since goBack may
// have left it bold.
void SidebarComponent::markSelected (CHvButton* button, int fontStyle)
{
    if (selected != nullptr)
    {
        selected->setFont (makeYaHeiFont (fontHeight));
        selected->setToggleState (false, juce::dontSendNotification);
    }
    selected = button;
    selected->setFont (makeYaHeiFont (fontHeight, fontStyle));
    selected->setToggleState (true, juce::dontSendNotification);
}

// notify matters only for the button that is selected already: true tells the handler again, false
// does nothing. A change of button is reported in both cases.
void SidebarComponent::selectButton (CHvButton* button, bool notify)
{
    const auto id = button->getComponentID();
    const auto* found = findItem (id);
    if (found == nullptr || (button == selected && ! notify))
        return;
    const auto item = *found;                           // whoever is told may set other items
    auto* const previous = selected;
    if (button != previous)
    {
        // The first choice has no predecessor and leaves history empty. Beyond ten ids the oldest
        // is dropped.
        if (previous != nullptr)
            history.push_back (previous->getComponentID());
        if (history.size() > mostButtons)
            history.pop_front();
        markSelected (button, juce::Font::plain);
    }

    // Without a handler the first selection is only marked; a page opens when a later choice
    // changes the button.
    if (! onSelected)
    {
        if (previous != nullptr && button != previous)
            openPage (item);
        return;
    }
    // The handler may delete this sidebar or replace onSelected while it runs, hence the
    // SafePointer and the copy of the function.
    const SafePointer<SidebarComponent> alive (this);
    const auto tell = onSelected;
    // A refusal is undone: going from A to B puts A in history and marks B, and false marks A
    // again and takes it out. If the handler changed the selection or set new items, selected is
    // no longer this button, and previous, perhaps destroyed, is left alone.
    if (! tell (item, id) && alive != nullptr && previous != nullptr && previous != button && selected == button)
    {
        markSelected (previous, juce::Font::plain);
        history.pop_back();
    }
}

void SidebarComponent::openPage (const SidebarItem& item)
{
    if (item.function.isNotEmpty())
        postOpenStockPage (getComponentName(), item.function + ".json", linkedCode, pageParams.typeLinkage, pageParams.sourceLinkage, {}, {}, {});
}

// Each call uses up one id and does not remember the button it leaves, so there is no way forward
// again. If the id has no button now, the call fails without trying older ones.
bool SidebarComponent::goBack()
{
    if (history.empty())
        return false;
    const int index = indexOfId (history.back());
    history.pop_back();
    if (index < 0)
        return false;
    markSelected (buttons[std::size_t (index)].get(), juce::Font::bold);
    // The handler's answer is not used here, so it cannot refuse a step back. Without a handler
    // only the mark moves and no page opens.
    if (const auto* found = findItem (getCurrentId()); found != nullptr && onSelected)
    {
        const auto tell = onSelected;
        const auto item = *found;
        tell (item, item.id);
    }
    return true;
}

void SidebarComponent::buttonClicked (juce::Button* button)
{
    // The cast holds because buildButtons registers this listener on CHvButton objects only.
    selectButton (static_cast<CHvButton*> (button), false);
}

//==============================================================================

void SidebarComponent::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var data;
    if (! getMessageData (data) || int (data["FunctionNo"]) != commands::stockChosen)
        return;
    // Kept for openPage, which hands the code and linkage to the next page.
    linkedCode = pageParams.code = data["Code"].toString();
    pageParams.typeLinkage = data["TypeLinkage"];
    pageParams.sourceLinkage = data["SourceLinkage"].toString();
    resized();
}

// The buttons report their keys here, and the parent gets them as if it had the focus.
bool SidebarComponent::keyPressed (const juce::KeyPress& key, juce::Component*)
{
    auto* parent = getParentComponent();
    return parent != nullptr && parent->keyPressed (key);
}

void SidebarComponent::mouseDown (const juce::MouseEvent& event)
{
    BaseComponent::mouseDown (event);
    if (const auto tell = onMouseDown)
        tell (event);
}

void SidebarComponent::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::sideBar));
    auto rest = getLocalBounds();                       // behind the last caption
    if (! buttons.empty())
    {
        const auto last = buttons.back()->getBounds();
        // A last button as wide as the bar means the buttons are stacked and the space below is
        // free; otherwise they stand side by side and the space to the right is.
        last.getWidth() == getWidth() ? rest.removeFromTop (last.getBottom()) : rest.removeFromLeft (last.getRight());
    }
    g.setColour (findColour (colours::sideBarLine));
    g.fillRect (rest);
}

void SidebarComponent::tellSize (int& stored, int size)
{
    // A negative stored size turns the report off. The new size is stored before the call, so a
    // resized() that the handler causes with the same size ends here.
    if (stored < 0 || stored == size)
        return;
    stored = size;
    if (const auto tell = onSizeChanged)
        tell();
}

// In a low window the buttons share out what there is: the last one stays within reach.
void SidebarComponent::resized()
{
    int needed = 0;
    for (const auto& button : buttons)
        needed += button->getPreferredHeight() + 1;
    // Three buttons of preferred height 39 need 120 with their gaps. At height 60 the factor is
    // 0.5, each becomes 19 high, and the last ends at 59. Height 0 keeps the factor at 1.
    const double part = needed > getHeight() && getHeight() > 0 ? double (getHeight()) / needed : 1.0;

    int y = 0;
    for (const auto& button : buttons)
    {
        button->setBounds (0, y, getWidth(), int ((button->getPreferredHeight() + 1) * part) - 1);
        y = button->getBottom() + 1;
    }
}

CSideBarComponentVertical::CSideBarComponentVertical (const juce::String& name, const juce::String& second, PageState state)
    : SidebarComponent (name, second, std::move (state))
{
    // buildButtons reads both values when it creates the buttons, so they have to be set before
    // setItems.
    buttonStyle = CHvButton::horizontal;
    captionJustification = juce::Justification::centredLeft;
}

// Lays the buttons side by side. Three of them stand at 0, 108 and 216, and the reported width is
// 324, with the gap after the last included.
void CSideBarComponentVertical::resized()
{
    static constexpr int width = 100, gap = 8;
    int x = 0;
    for (const auto& button : buttons)
    {
        button->setBounds (x, 0, width, getHeight());
        x += width + gap;
    }
    tellSize (widthHint, x);
}

CSideBarComponentHorizontal::CSideBarComponentHorizontal (const juce::String& name, const juce::String& second, PageState state)
    : SidebarComponent (name, second, std::move (state))
{
    buttonStyle = CHvButton::horizontal;
    captionJustification = juce::Justification::centredLeft;
}

// Stacks the buttons at a fixed height instead of sharing out the window as the base class does.
// Three report 108, again with the last gap.
void CSideBarComponentHorizontal::resized()
{
    static constexpr int height = 35, gap = 1;
    int y = 0;
    for (const auto& button : buttons)
    {
        button->setBounds (0, y, getWidth(), height);
        y += height + gap;
    }
    tellSize (contentHeight, y);
}
