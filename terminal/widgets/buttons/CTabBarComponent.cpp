/*
 * Runs a row of tab buttons that scrolls when it is too narrow. Items describe the tabs, from
 * which the buttons are built; clicks arrive in buttonClicked, and a new choice goes through
 * select, which records the old tab, shows the new one and tells the listener. All placing is done
 * in resized, which also decides which tabs are visible, starting from firstVisible, and sets
 * atEnd for the right arrow. Tabs without room are parked at a negative x, and other methods read
 * visibility from that.
 */
#include "widgets/buttons/CTabBarComponent.h"

#include "widgets/buttons/CHvButtonVariants.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Fonts.h"

static constexpr int radioGroup = 61, extensionWidth = 30;
static constexpr size_t historyLimit = 10;

CTabBarComponent::CTabBarComponent (TabBarListener* l, std::vector<TabItem> list)
    : listener (l), normalFont (makeYaHeiFont (16.0f)), selectedFont (normalFont)
{
    addAndMakeVisible (filler);
    filler.setInterceptsMouseClicks (false, false);
    separator.setColour (juce::Label::backgroundColourId, juce::Colours::black);
    // Added without being shown, like the arrows: resized makes them visible when the tabs don't
    // fit.
    addChildComponent (separator);
    for (auto* arrow : { &leftArrow, &rightArrow })
    {
        arrow->setAlwaysOnTop (true);
        arrow->setWantsKeyboardFocus (false);
        arrow->addListener (this);
        addChildComponent (arrow);
    }
    CTabBarComponent::lookAndFeelChanged();
    if (! list.empty())
    {
        items = std::move (list);
        // Selects the first tab without telling the listener.
        CTabBarComponent::buildTabs (items.front().id);
    }
}

CTabBarComponent::~CTabBarComponent() = default;

//======================================================================================================================
static std::vector<juce::String> readTexts (const juce::var& list)
{
    std::vector<juce::String> texts;
    if (const auto* array = list.getArray())
        for (const auto& text : *array)
            texts.push_back (text.toString());
    return texts;
}

// Without ids the items stay and just the buttons are rebuilt. An id without a text gets an empty
// one: ids a, b, c with texts A, B leave c blank. If "current" matches no id, no tab is selected.
void CTabBarComponent::setPageProperties (const juce::var& page)
{
    shortTexts = readTexts (page["minitext"]);
    position = page["position"];
    const auto ids = readTexts (page["id"]), texts = readTexts (page["text"]);
    if (! ids.empty())
    {
        items.clear();
        for (size_t i = 0; i < ids.size(); ++i)
            items.push_back ({ ids[i], i < texts.size() ? texts[i] : juce::String() });
    }
    buildTabs (page["current"].toString());
}

void CTabBarComponent::clearTabs()
{
    tabs.clear();
    // The scroll position counted the old tabs and means nothing for the next ones.
    firstVisible = 0;
}

CHvButton* CTabBarComponent::addTabButton (CHvButton* tab)
{
    tabs.add (tab);
    // Index 0 is the back of the z-order, so a later tab lies behind the earlier ones.
    addAndMakeVisible (tab, 0);
    return tab;
}

CHvButton* CTabBarComponent::createTabButton (const juce::String& text)
{
    auto* tab = tabKind == 1 ? new ToggleUnderlineButton (text, CHvButton::horizontal) : new CHvButton (text);
    tab->setFont (normalFont);
    tab->setWantsKeyboardFocus (false);
    // All tabs share the group, so switching one on switches off its siblings.
    tab->setRadioGroupId (radioGroup, juce::dontSendNotification);
    tab->addListener (this);
    colourTab (*tab);
    return tab;
}

// Makes the tabs from items and selects silently. Without a listener the bar stays empty.
void CTabBarComponent::buildTabs (const juce::String& selectedId)
{
    clearTabs();
    if (listener == nullptr)
        return;
    for (const auto& item : items)
    {
        auto* tab = addTabButton (createTabButton (item.text));
        tab->setComponentID (item.id);
        if (item.id == selectedId)
        {
            tab->setFont (selectedFont);
            tab->setToggleState (true, juce::dontSendNotification);
        }
    }
    // Made even if the listener wants none. It then stays invisible, and resized reserves no room
    // for it.
    extensionButton = std::make_unique<juce::ImageButton>();
    extensionButton->setWantsKeyboardFocus (false);
    if (listener->hasExtensionButton())
    {
        addAndMakeVisible (*extensionButton);
        extensionButton->addListener (this);
        updateExtensionImages();
    }
    resized();
}

void CTabBarComponent::updateExtensionImages()
{
    // The pictures belong to the current look, so they have to be fetched again when the look
    // changes as well as when minimized flips.
    const auto folder = CLookAndFeelMgr::getInstance()->getCurrentImageFolder();
    const juce::String name (minimized ? "/up_extension" : "/down_extension");
    const auto normal = juce::ImageCache::getFromFile (folder + name + ".png");
    const auto hover = juce::ImageCache::getFromFile (folder + name + "_hover.png");
    extensionButton->setImages (true, false, true, normal, 1.0f, {}, hover, 1.0f, {}, hover, 1.0f, {});
}

// Keeps the selection by position, not by id: with tab 3 selected and a new list of two, the
// choice falls back to 0. The new buttons all start off, so the last call counts as a real change
// and the listener is told.
void CTabBarComponent::setTabs (std::vector<TabItem> list)
{
    const int current = getCurrentIndex();
    items = std::move (list);
    clearTabs();
    for (const auto& item : items)
        addTabButton (createTabButton (item.text))->setComponentID (item.id);
    resized();
    if (! tabs.isEmpty())
        setCurrentTab (juce::isPositiveAndBelow (current, tabs.size()) ? current : 0, true);
}

// Refuses an empty text and one already in use. The new tab is selected without a call to the
// listener; it has no id and is not entered in items, so a rebuild from items drops it.
bool CTabBarComponent::addTab (const juce::String& text)
{
    if (text.isEmpty())
        return false;
    for (auto* tab : tabs)
        if (tab->getButtonText() == text)
            return false;
    // The tab must be in the bar before it is switched on, or the radio group would find no
    // siblings to switch off.
    addTabButton (createTabButton (text))->setToggleState (true, juce::dontSendNotification);
    resized();
    return true;
}

// Removes the first match. No other tab is chosen in its place, so after removing the selected one
// getCurrentIndex gives -1.
void CTabBarComponent::removeTab (const juce::String& text)
{
    for (int i = 0; i < tabs.size(); ++i)
    {
        if (tabs[i]->getButtonText() != text)
            continue;
        tabs.remove (i);
        resized();
        return;
    }
}

//======================================================================================================================
int CTabBarComponent::getCurrentIndex() const
{
    for (int i = 0; i < tabs.size(); ++i)
        if (tabs[i]->getToggleState())
            return i;
    return -1;
}

juce::String CTabBarComponent::getCurrentTabName() const
{
    // With nothing selected the index is -1, for which the JUCE array returns null; the result is
    // then an empty string.
    auto* tab = tabs[getCurrentIndex()];
    return tab != nullptr ? tab->getButtonText() : juce::String();
}

juce::String CTabBarComponent::getCurrentTabId() const
{
    auto* tab = tabs[getCurrentIndex()];
    return tab != nullptr ? tab->getComponentID() : juce::String();
}

// For an unknown id the result is the number of items, not -1, so compare it with the size before
// use.
int CTabBarComponent::indexOfItem (const juce::String& id) const
{
    return int (std::find_if (items.begin(), items.end(), [&] (auto& item) { return item.id == id; }) - items.begin());
}

bool CTabBarComponent::isTabShown (const juce::String& text) const
{
    // A negative x is how resized marks a tab that found no room.
    return std::any_of (tabs.begin(), tabs.end(), [&] (auto* tab) { return tab->getButtonText() == text && tab->getX() >= 0; });
}

void CTabBarComponent::setFonts (const juce::Font& normal, const juce::Font& selected)
{
    normalFont = normal;
    selectedFont = selected;
    for (auto* tab : tabs)
        tab->setFont (tab->getToggleState() ? selectedFont : normalFont);
    repaint();
}

//======================================================================================================================
void CTabBarComponent::showSelected (int index)
{
    // Sets state and font of all tabs without telling anyone. An index of -1 leaves none selected.
    // The reset to buttonNormal clears a leftover hover or pressed look.
    for (int i = 0; i < tabs.size(); ++i)
    {
        tabs[i]->setState (juce::Button::buttonNormal);
        tabs[i]->setToggleState (i == index, juce::dontSendNotification);
        tabs[i]->setFont (i == index ? selectedFont : normalFont);
        tabs[i]->repaint();
    }
    if (arrowsEnabled && index >= 0 && tabs[index]->getX() < 0)
        scrollTo (index);
}

// Scrolls no further than needed. With room for three equal tabs, firstVisible 0 and index 4, the
// row moves to 1 (tabs 1 to 3) and then to 2 (tabs 2 to 4), and stops. The loop ends because
// resized places the tab at firstVisible whatever its width.
void CTabBarComponent::scrollTo (int index)
{
    firstVisible = juce::jmin (firstVisible, index);
    resized();
    while (tabs[index]->getX() < 0 && firstVisible < index)
    {
        ++firstVisible;
        resized();
    }
}

// Stores names, not positions, so entries outlive a rebuild of the tabs. The eleventh entry pushes
// out the oldest.
void CTabBarComponent::remember()
{
    if (const auto* current = getCurrentButton())
        history.push_back (current->getName());
    if (history.size() > historyLimit)
        history.pop_front();
}

void CTabBarComponent::notifySelected (int index)
{
    if (listener != nullptr)
        listener->tabChanged (this, tabs[index]->getComponentID(), index, tabs[index]->getButtonText());
}

void CTabBarComponent::select (int index)
{
    // Must come before showSelected, which changes what the current tab is.
    remember();
    showSelected (index);
    notifySelected (index);                 // last: the listener may delete this bar
}

void CTabBarComponent::setCurrentTab (int index, bool notify)
{
    if (! juce::isPositiveAndBelow (index, tabs.size()))
        return;
    // Notifying takes the path of a real click, so asking for the tab that is already on ends in
    // onCurrentTabClicked and goes on to select only if reselects is set.
    if (notify)
        buttonClicked (tabs[index]);
    else
        showSelected (index);
}

void CTabBarComponent::setCurrentTabByName (const juce::String& name)
{
    int found = -1;
    // Runs backwards without stopping, so the first of several equal names wins. If there is none,
    // -1 switches all tabs off.
    for (int i = tabs.size(); --i >= 0;)
        if (tabs[i]->getName() == name)
            found = i;
    showSelected (found);
}

void CTabBarComponent::setTabSelected (const juce::String& id, bool selected)
{
    // Tabs made by addTab have no id, so an empty one would match them all.
    if (id.isEmpty())
        return;
    for (auto* tab : tabs)
    {
        const bool meant = tab->getComponentID() == id;
        if (meant)
            tab->setToggleState (selected, juce::dontSendNotification);
        tab->setFont (meant && selected ? selectedFont : normalFont);
        tab->repaint();
    }
}

// Takes entries from the newest on, dropping those that name the current tab or one that is gone.
// With A, B stored and B selected, B is dropped and A chosen. Nothing is remembered on the way, so
// repeated calls move further back; false means the history is used up.
bool CTabBarComponent::goBack()
{
    while (! history.empty())
    {
        const auto name = history.back();
        history.pop_back();
        const auto* current = getCurrentButton();
        if ((current == nullptr || current->getName() != name) && selectAgain (name))
            return true;
    }
    return false;
}

bool CTabBarComponent::selectAgain (const juce::String& name)
{
    for (int i = 0; i < tabs.size(); ++i)
        if (tabs[i]->getName() == name)
        {
            showSelected (i);
            notifySelected (i);
            return true;
        }
    return false;
}

//======================================================================================================================
void CTabBarComponent::setTabText (int index, const juce::String& text)
{
    // An index out of range gives null and is ignored. Items keep the old text, which
    // refreshTabTexts or a rebuild brings back.
    if (auto* tab = tabs[index])
    {
        tab->setButtonText (text);
        resized();
    }
}

int CTabBarComponent::renameCurrentTab (const juce::String& text)
{
    const int index = getCurrentIndex();
    if (index >= 0 && text.isNotEmpty())
        setTabText (index, text);
    // The index is returned even if an empty text left the tab as it was; -1 means no tab is
    // selected.
    return index;
}

void CTabBarComponent::renameTab (const juce::String& oldText, const juce::String& newText)
{
    for (int i = 0; i < tabs.size(); ++i)
        if (tabs[i]->getButtonText() == oldText)
            return setTabText (i, newText);
}

void CTabBarComponent::refreshTabTexts()
{
    // Pairs buttons and items by position. addTab and removeTab leave items alone, so the two
    // counts can differ.
    for (int i = 0; i < juce::jmin (tabs.size(), int (items.size())); ++i)
        tabs[i]->setButtonText (items[size_t (i)].text);
    resized();
}

//======================================================================================================================
void CTabBarComponent::report (const juce::String& id)
{
    // Events that select no tab use the same callback, with index 0 and no text, so a listener has
    // to tell them apart by the id.
    if (listener != nullptr)
        listener->tabChanged (this, id, 0, {});
}

void CTabBarComponent::buttonClicked (juce::Button* button)
{
    if (button == &leftArrow)
    {
        firstVisible = juce::jmax (0, firstVisible - 1);
        resized();
        return report ({});
    }
    if (button == &rightArrow)
    {
        // The callback may delete this bar, so no member may be touched until the pointer has been
        // checked. If it returns true, it has dealt with the click and the row does not scroll.
        const juce::Component::SafePointer<juce::Component> alive (this);
        const auto ask = onNextClicked;
        if ((ask && ask (this, {}, 0, rightArrow.getButtonText())) || alive == nullptr)
            return;
        // atEnd comes from the last layout and keeps the row from scrolling past its last tab.
        if (! atEnd)
            ++firstVisible;
        resized();
        return report ({});
    }
    if (button == extensionButton.get())
    {
        minimized = ! minimized;
        updateExtensionImages();
        return report ("minimized");
    }

    // A button that is not a tab gives -1 here and is ignored.
    const int index = tabs.indexOf (dynamic_cast<CHvButton*> (button));
    if (index < 0)
        return;
    // A click on the current tab goes to onCurrentTabClicked, and on to select only with
    // reselects. The callback can delete the bar or shorten the row, hence both tests after it.
    if (tabs[index]->getToggleState())
    {
        const juce::Component::SafePointer<juce::Component> alive (this);
        if (const auto tell = onCurrentTabClicked)
            tell (this, tabs[index]->getComponentID(), index, tabs[index]->getButtonText());
        if (alive == nullptr || ! reselects || index >= tabs.size())
            return;
    }
    select (index);
}

void CTabBarComponent::mouseDown (const juce::MouseEvent&)
{
    // The filler lets the mouse through, so a press on the empty part of the bar ends up here.
    report ({});
}

//======================================================================================================================
void CTabBarComponent::resized()
{
    auto r = inset ? getLocalBounds().reduced (0, 1) : getLocalBounds().withTrimmedBottom (1);
    if (extensionButton != nullptr && extensionButton->isVisible())
    {
        extensionButton->setBounds (getLocalBounds().removeFromRight (extensionWidth));
        r.removeFromRight (extensionWidth);
    }
    const int h = r.getHeight();

    int total = 0;
    for (auto* tab : tabs)
    {
        // Fits the width to the text first, because the base getIdealWidth just returns the
        // present width; a subclass may answer otherwise.
        tab->changeWidthToFitText (34);
        tab->setSize (tab->getIdealWidth(), juce::jmin (h, tabHeight + 6));
        total += tab->getWidth() + gap;
    }

    // The total includes a gap after each tab: three of 100 with a gap of 2 need 306.
    const bool overflow = r.getWidth() < total;
    for (juce::Component* part : std::initializer_list<juce::Component*> { &leftArrow, &separator, &rightArrow })
        part->setVisible (overflow && arrowsEnabled);

    int x = 0;
    if (! overflow)
    {
        firstVisible = 0;
        atEnd = true;
        for (auto* tab : tabs)
        {
            tab->setTopLeftPosition (x, juce::jmax ((h - tabHeight) / 2, r.getY()));
            x += tab->getWidth() + gap;
        }
        filler.setBounds (r.withLeft (x));
        return;
    }

    if (arrowsEnabled)
    {
        rightArrow.setBounds (r.removeFromRight (h));
        separator.setBounds (r.removeFromRight (1));
        leftArrow.setBounds (r.removeFromRight (h));
    }
    // Tabs may have been removed since the last layout, so the scroll position is brought back
    // into range.
    firstVisible = juce::jlimit (0, juce::jmax (0, tabs.size() - 1), firstVisible);
    atEnd = true;
    for (int i = 0; i < tabs.size(); ++i)
    {
        auto* tab = tabs[i];
        // The first visible tab is placed even if it is too wide. With room for 250, five tabs of
        // 100, no gap and firstVisible 1, tab 0 is parked, 1 and 2 go to 0 and 100, and 3 would
        // end at 300: it is parked, atEnd turns false and 4 is parked too.
        const bool fits = i == firstVisible || (atEnd && x + tab->getWidth() <= r.getRight());
        if (i >= firstVisible && fits)
        {
            tab->setTopLeftPosition (x, 0);
            x += tab->getWidth() + gap;
        }
        else
        {
            // Puts the right edge at -1, so x is negative for any width; showSelected, scrollTo
            // and isTabShown test for that.
            tab->setTopRightPosition (-1, 0);
            atEnd = atEnd && i < firstVisible;              // after one that did not fit, none is shown
        }
    }
    rightArrow.setEnabled (! atEnd);
    leftArrow.setEnabled (firstVisible > 0);
    // A tab that is too wide can push x past the room, so the filler's left edge is limited.
    filler.setBounds (r.withLeft (juce::jmin (x, r.getRight())));
}

void CTabBarComponent::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::tabBar));
}

// Buttons draw with the button ids, so the bar's tab colours are copied onto those. Being copies,
// they don't follow a change of look by themselves.
void CTabBarComponent::colourTab (CHvButton& tab) const
{
    static constexpr int copies[][2] = { { juce::TextButton::textColourOnId,   colours::tabTextOn },
                                         { colours::buttonTextOn,              colours::tabTextOn },
                                         { colours::buttonTextOver,            colours::tabTextOver },
                                         { colours::buttonText,                colours::tabText },
                                         { colours::buttonBackground,          colours::tab },
                                         { colours::buttonBackgroundOver,      colours::tabOver },
                                         { colours::buttonBackgroundOn,        colours::tabOn } };
    for (const auto& copy : copies)
        tab.setColour (copy[0], findColour (copy[1]));
}

void CTabBarComponent::lookAndFeelChanged()
{
    const auto text = findColour (colours::tabText);
    // Moves light text towards dark and dark text towards light, so a disabled arrow looks faded
    // in either kind of look.
    const auto faint = text.getPerceivedBrightness() > 0.5f ? text.darker (0.4f) : text.brighter (0.4f);
    for (auto* tab : tabs)
        colourTab (*tab);
    for (auto* arrow : { &leftArrow, &rightArrow })
    {
        CTabBarComponent::colourTab (*arrow);
        arrow->setColour (colours::buttonBackgroundDisabled, findColour (colours::tab));
        arrow->setColour (colours::buttonTextDisabled, faint);
    }
    filler.setColour (juce::Label::backgroundColourId, findColour (colours::tab));
    // On the call from the constructor there is no extension button yet.
    if (extensionButton != nullptr && extensionButton->isVisible())
        updateExtensionImages();
}
