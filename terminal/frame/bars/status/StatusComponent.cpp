/*
 * Keeps the bottom bar up to date from three sources: index quotes, the site data and a timer that
 * ticks each second. Quotes go through showIndexQuote() to the labels and site changes through
 * showSites(), which ends in a new layout. resized() places the clock and the site parts from the
 * right and leaves the rest to placeTickers(). Typed keys go from the search box to the popup, and
 * the item picked there comes back to spiritItemPicked(), which sends it on as a message.
 */
#include "frame/bars/status/StatusComponent.h"

#include "data/Answer.h"
#include "data/account/SiteData.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "sys/Clock.h"
#include "widgets/looks/Fonts.h"

static constexpr int allCategories = 63, allHistory = 15;

StatusComponent::StatusComponent()
    : riskLink (L"【风险提示】"), tradeSite (false, {}),
      searchPopup (1, true, allCategories, juce::Colours::white, juce::Colours::black, false, -1), searchBox (false)
{
    setWantsKeyboardFocus (false);
    auto* quotes = Global_QuoteDataMgr::getInstance();
    quotes->addListener (this);

    for (auto& code : quotes->getIndexCodes())
    {
        addAndMakeVisible (tickers.add (new Quote_Label (code)));
        // Shows a quote that is already known without waiting for the next one. The label is a
        // child by now and has no width yet, so this can run resized() from inside the
        // constructor; all members exist by then.
        showIndexQuote (code);
    }

    riskLink.setURL (juce::URL ("#localfile#/Risk_Warning.html"));
    riskLink.addListener (this);
    addAndMakeVisible (riskLink);

    searchPopup.setSize (300, 270);
    searchPopup.setAlwaysOnTop (true);
    searchPopup.setListener (this);
    // A window of its own, since it stands above the bar, outside the bar's bounds.
    searchPopup.addToDesktop (juce::ComponentPeer::windowIsTemporary);
    // With true the clicks on the popup's children arrive in mouseUp() as well.
    searchPopup.addMouseListener (this, true);

    searchBox.setPopup (&searchPopup);
    searchBox.setListener (this);
    searchBox.setFont (makeYaHeiFont (16).withHorizontalScale (0.9f));
    searchBox.setColour (juce::TextEditor::outlineColourId, juce::Colours::transparentBlack);
    searchBox.setColour (juce::TextEditor::focusedOutlineColourId, juce::Colours::transparentBlack);
    searchBox.setColour (juce::TextEditor::highlightColourId, juce::Colour (0xff169dff));
    searchBox.setColour (juce::TextEditor::highlightedTextColourId, juce::Colours::white);
    addAndMakeVisible (searchBox);
    sharedSearchBox = &searchBox;

    clock.setFont (makeYaHeiFont (14));
    clock.setJustificationType (juce::Justification::centredRight);
    clock.setBorderSize ({});
    addAndMakeVisible (clock);
    addAndMakeVisible (tradeSite);
    addAndMakeVisible (tradeLatency);
    addAndMakeVisible (autoSelect);

    // The callback holds only a weak pointer to the token, so it does not keep the token alive and
    // can tell when the bar is going away.
    siteListener = SiteData::getInstance()->addListener ([this, alive = std::weak_ptr<void> (aliveToken)] (int)
    {
        if (! alive.expired())
            showSites();
    });

    StationSettingData::getInstance()->addListener (this);
    showSites();
    lookAndFeelChanged();
    // Fills the clock at once; the first tick comes a second later.
    timerCallback();
    startTimer (1000);
}

StatusComponent::~StatusComponent()
{
    // First of all, so that from here on a site callback finds the token expired and leaves the
    // bar alone. The listeners go while all members still exist.
    aliveToken.reset();
    Global_QuoteDataMgr::getInstance()->removeListener (this);
    SiteData::getInstance()->removeListener (siteListener);
    StationSettingData::getInstance()->removeListener (this);
}

void StatusComponent::lookAndFeelChanged()
{
    const auto text = findColour (int (0xa1010404));
    searchBox.setColour (juce::TextEditor::textColourId, text);
    searchBox.setColour (juce::TextEditor::backgroundColourId, findColour (int (0xa1010403)));
    searchBox.setColour (juce::CaretComponent::caretColourId, text);
    // The hint keeps the colour it is given here, so it has to be set again with every change of
    // look.
    searchBox.setTextToShowWhenEmpty (L"代码/名称/简拼", text);
    clock.setColour (juce::Label::textColourId, findColour (int (0xa1010402)));
}

void StatusComponent::timerCallback()
{
    // The time comes in seconds, juce::Time counts milliseconds.
    clock.setText (juce::Time (sys::now() * 1000).formatted ("%H:%M:%S"), juce::dontSendNotification);
}

void StatusComponent::buttonClicked (juce::Button*)
{
    callService ("web dialog", pageServices().showWebDialog, riskLink.getURL().toString (true), juce::String());
}

//==============================================================================
// Indices and sites

void StatusComponent::onIndexQuote (const std::string& code)
{
    // May arrive on any thread, so nothing of the bar is touched here. The code is captured by
    // value, as the reference may not outlive the call.
    callOwner (aliveToken, [this, code] { showIndexQuote (code); });
}

// The percentage is worked out here from the change and the previous close, rounded to two
// decimals: a change of 12.34 on 1000 gives 123.4, rounded to 123, shown as 1.23.
void StatusComponent::showIndexQuote (const std::string& code)
{
    IndexQuote quote;
    Global_QuoteDataMgr::getInstance()->getQuote (code, quote);

    // The code is still empty if there is no quote for this index; the label then keeps what it
    // shows.
    if (quote.code.empty())
        return;

    // Without a previous close there is no change to speak of.
    quote.value4 = quote.value2 > 0 ? std::round (quote.value3 / quote.value2 * 10000) / 100 : 0;

    for (auto* ticker : tickers)
        ticker->setQuote (quote);
}

// Reads the whole state again whatever has changed, so it can be called at any time and as often
// as needed. Without a site name both the site and its latency are hidden, and resized() gives
// them no room.
void StatusComponent::showSites()
{
    const auto site = SiteData::getInstance()->getCurrentSite (SiteData::tradeSites);

    tradeSite.setVisible (! site.name.empty());
    tradeLatency.setVisible (! site.name.empty());
    tradeSite.setSiteName (juce::String::fromUTF8 (site.name.c_str()));
    tradeLatency.setInfo (juce::String (site.host + ":" + site.port), juce::String (site.delay));
    autoSelect.setVisible (SiteData::getInstance()->isAutoSelect());
    // setInfo() may have laid out the bar already, but before autoSelect was shown or hidden; this
    // layout is the one that counts.
    resized();
}

//==============================================================================
// Search

bool StatusComponent::keyTyped (const juce::KeyPress& key, const juce::String& text)
{
    // Placed again on each key, because the window may have moved since the last one.
    popupPlacementNeeded();
    return searchPopup.handleEditorKey (key, text);
}

void StatusComponent::emptyBoxClicked()
{
    popupPlacementNeeded();
    searchPopup.showHistory (allHistory);
}

// A click has made the popup the window that gets the keys; they belong to the box.
void StatusComponent::mouseUp (const juce::MouseEvent&)
{
    if (auto* window = getPeer())
        window->grabFocus();
}

void StatusComponent::popupPlacementNeeded()
{
    const auto box = searchBox.getScreenBounds();
    // The box lies below the bar's top edge, so the smaller y is that of the bar, and the popup
    // ends 2 pixels above it. The 120 makes the right edges meet: the box starts 180 from the
    // bar's right end, the popup 300, which is its width.
    searchPopup.setTopLeftPosition (box.getX() - 120, juce::jmin (box.getY(), getScreenY()) - searchPopup.getHeight() - 2);
}

void StatusComponent::spiritItemPicked (v1::ObjInfo item, const juce::String&, int, int)
{
    // The item came by value, so clearing the box cannot change it.
    searchBox.clear();

    // Focus leaves the box once the search is over. JUCE wants a component to be showing before it
    // takes the focus, hence the check.
    if (auto* parent = getParentComponent(); parent != nullptr && parent->isShowing())
        parent->grabKeyboardFocus();

    const auto code = juce::String::fromUTF8 (item.code.c_str()), name = juce::String::fromUTF8 (item.name.c_str());
    auto* router = ComponentRouter::getInstance();

    // Three ways out: a function key goes to the main component by its code, a formula to the
    // chart by its name, and anything else is announced as a code for linked pages.
    if (item.category == v1::objFunctionKey)
        router->sendMessage (messageText ({ { "TO_COMPONENT_NAME", "MAINCOMPONENT" }, { "FunctionNo", commands::functionKey }, { "FunctionKey", code } }));
    else if (item.category == v1::objFormula)
        router->sendMessage (messageText ({ { "TO_COMPONENT_NAME", "KChart" }, { "FunctionNo", commands::showIndicator }, { "FormulaKey", name } }));
    else
        postLinkageMessage ("KEYBOARDSPIRIT", code);
}

//==============================================================================

void StatusComponent::paint (juce::Graphics& g)
{
    g.fillAll (findColour (int (0xa1010400)));
    g.setColour (juce::Colour (0xff6f7680));
    // The line left of the clock: 10 pixels before it, and 10 after the room left for the sites,
    // which resized() ends at 87 from the right.
    g.fillRect (getWidth() - 77, 2, 1, 16);
}

void StatusComponent::resized()
{
    auto area = getLocalBounds();
    clock.setBounds (getWidth() - 67, 2, 55, getHeight() - 4);
    area.removeFromRight (87);

    // From right to left, each visible part followed by its gap. In a bar 1000 wide the area ends
    // at 913; without autoSelect, a latency 60 wide starts at 853 and the site ends at 841. Hidden
    // parts take neither width nor gap.
    for (auto& [part, gap] : { std::pair<juce::Component*, int> { &autoSelect, 10 }, { &tradeLatency, 12 }, { &tradeSite, 10 } })
        if (part->isVisible())
        {
            // Its own width stays, also in a bar that has none yet.
            part->setBounds (area.getRight() - part->getWidth(), 1, part->getWidth(), getHeight() - 2);
            area.removeFromRight (part->getWidth() + gap);
        }

    area.removeFromLeft (8);
    placeTickers (area);

    // The box has no room in the bar: it works by the keys alone.
    searchBox.setBounds (getLocalBounds().withTrimmedTop (20).removeFromRight (180).withTrimmedRight (5));
}

// All as wide and 70 pixels apart. Where figures would be cut so, each gets what it needs, and then they move together.
void StatusComponent::placeTickers (juce::Rectangle<int> area)
{
    const auto count = tickers.size();

    // The widths below are divided by the count.
    if (count == 0)
        return;

    int widest = 0, needed = 0;

    // Tries the wide gap inside the labels first and the narrow one only if the row would not fit.
    // widest and needed then belong to the gap last set.
    for (int textGap : { 20, 10 })
    {
        widest = needed = 0;

        for (auto* ticker : tickers)
        {
            // Before measuring, as the ideal width includes the gap.
            ticker->setTextGap (textGap);
            widest = juce::jmax (widest, ticker->getIdealWidth());
            needed += ticker->getIdealWidth();
        }

        if (needed + 10 * (count - 1) <= area.getWidth())
            break;
    }

    const auto equalWidth = (area.getWidth() - (count - 1) * 70) / count;
    // Three labels needing 240, 220 and 200 in an area of 900: 253 each is enough, so they get
    // that and stand 70 apart. In 800 it would be 220, too little for the first; each gets its own
    // width and the gap is (800 - 660) / 3 = 46. It never falls below 4, even if the row then runs
    // out of room.
    const auto gap = equalWidth >= widest ? 70 : juce::jmax (4, (area.getWidth() - needed) / count);

    for (auto* ticker : tickers)
    {
        ticker->setBounds (area.removeFromLeft (equalWidth >= widest ? equalWidth : ticker->getIdealWidth()).withY (2).withHeight (getHeight() - 4));
        area.removeFromLeft (gap);
    }
}
