#include "pages/web/CCefBrowser.h"

#include <juce_gui_extra/juce_gui_extra.h>

#include "data/account/CUserMgr.h"
#include "mdlink/mdlink.h"
#include "settings/Constants.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Processes.h"
#include "sys/gui/CopyData.h"
#include "sys/gui/Display.h"
#include "widgets/looks/CLookAndFeelMgr.h"

using namespace std::chrono_literals;

bool isTextTypedBeside (const juce::Component& owner)
{
    auto* focused = juce::Component::getCurrentlyFocusedComponent();

    if (auto* window = owner.getPeer(); focused == nullptr && window != nullptr)
        focused = window->getLastFocusedSubcomponent();

    if (focused == nullptr || owner.isParentOf (focused))
        return false;

    const auto* field = dynamic_cast<juce::TextInputTarget*> (focused);
    return (field != nullptr && field->isTextInputActive()) || dynamic_cast<CCefBrowser*> (focused) != nullptr
        || focused->findParentComponentOfClass<CCefBrowser>() != nullptr;
}

static const std::string& currentRun()
{
    static const auto run = juce::Uuid().toString().toStdString();
    return run;
}

// Whose pages a browser program may show. What a visitor has left is nobody's after a restart.
static juce::String currentUser()
{
    auto* users = CUserMgr::getInstance();
    return users->getLoginType() == CUserMgr::accountUser ? users->getUserId() : currentRun();
}

static constexpr int flushInterval = 20, questionInterval = 5000, closeLimit = 1000;       // ms
static constexpr int hangLimit = 5;                             // questions without an answer

CCefBrowser::CCefBrowser (juce::uint32 browserId) : BaseBrowser (browserId), juce::ComponentMovementWatcher (this)
{
    Component::setVisible (true);
    setWantsKeyboardFocus (true);
}

CCefBrowser::~CCefBrowser()
{
    listener = nullptr;

    if (unanswered > 1 && process != 0)                         // it would not notice that its line is closed
        sys::endProcess (std::exchange (process, 0), 0ms);

    endProcess();
}

//==============================================================================
// The program

// Left, top, right and bottom of the page in its window, in pixels of the screen.
juce::String CCefBrowser::makeSize() const
{
    const auto scale = double (juce::Desktop::getInstance().getGlobalScaleFactor());
    const auto* top = getParentComponent() != nullptr ? getTopLevelComponent() : nullptr;
    const auto origin = (top != nullptr ? top->getScreenPosition() : juce::Point<int>()).toDouble() * scale;
    const auto area = (getScreenBounds().toDouble() * scale).getSmallestIntegerContainer();
    juce::String text;

    for (auto edge : { area.getX() - origin.x, area.getY() - origin.y, area.getRight() - origin.x, area.getBottom() - origin.y })
        text << (text.isEmpty() ? "" : ",") << int (edge);

    return text;
}

bool CCefBrowser::startBrowserProcess (juce::Component& window)
{
    if (findMessageWindow())
        return false;

    endProcess();
    auto* peer = window.getPeer();
    const auto ends = sys::TextChannel::open();
    const bool isWhite = CLookAndFeelMgr::getInstance()->getStyleIndex() == 1;
    const auto program = sys::programFile ("qnBrowser/ZP_Browser");
    const auto parent = peer != nullptr ? juce::uint32 (reinterpret_cast<std::uintptr_t> (peer->getNativeHandle())) : 0;

    // The service's address tells the browser program which pages may talk to us.
    const std::vector<std::string> arguments {
        "--parent-win=" + std::to_string (parent), "--size=" + makeSize().toStdString(), "--msgWindowID=" + std::to_string (id),
        std::string ("--bkColor=") + (isWhite ? "white" : "black"), std::string ("--version=") + PROGRAM_VERSION,
        "--run=" + currentRun(), "--service=" + std::get<0> (mdlink::readCfg ("servers", "baseWeb")), "--channel=3",
        "--text-scale=" + std::to_string (juce::roundToInt (1000 * sys::gui::textScale())) };

    const auto started = ends[1] >= 0 ? sys::startProgram (program, arguments, ends[1]) : std::nullopt;

    if (ends[1] >= 0)
        ::close (ends[1]);

    if (! started)
    {
        if (ends[0] >= 0)
            ::close (ends[0]);

        sys::logError ("the browser program does not start");
        return false;
    }

    host = &window;
    process = *started;
    isClosing = used = false;
    unanswered = 0;
    channel = std::make_unique<sys::TextChannel> (ends[0]);
    juce::LinuxEventLoop::registerFdCallback (ends[0], [this] (int) { readChannel(); });
    startTimer (questionInterval);
    user = currentUser();
    sendCommand ("qnUser=", user);
    return true;
}

bool CCefBrowser::findMessageWindow() const
{
    return channel != nullptr && channel->isOpen() && ! isClosing && user == currentUser();
}

bool CCefBrowser::isReady() const
{
    return findMessageWindow() && browserWindow != 0 && ! used;
}

void CCefBrowser::sendCommand (const juce::String& prefix, const juce::String& argument)
{
    if (channel == nullptr)
        return;

    channel->send ({ std::int32_t (id), browserWindow, (prefix + argument).toStdString() });

    if (! channel->flush())
        startTimer (flushInterval);
}

void CCefBrowser::timerCallback()
{
    if (channel == nullptr)
        return stopTimer();

    if (! channel->flush())
        return;

    if (getTimerInterval() != questionInterval)                 // it was only a command that had to wait
        return startTimer (questionInterval);

    if (++unanswered > hangLimit)
    {
        sys::logError ("a browser program that does not answer is ended");
        endProcess();
        return browserHasEnded();
    }

    sendCommand ("qnPing");
}

void CCefBrowser::readChannel()
{
    const juce::WeakReference<juce::Component> self (this);

    for (auto& record : channel->receive())
    {
        takeReport (record);

        if (self == nullptr || channel == nullptr)
            return;
    }

    if (! channel->isOpen())
    {
        endProcess();
        browserHasEnded();
    }
}

// The rest goes the way of all messages: to the window, from there to the panels.
void CCefBrowser::takeReport (const sys::Record& record)
{
    const auto text = juce::String::fromUTF8 (record.text.c_str());
    unanswered = 0;

    if (text.isEmpty() || text == "qnPong" || juce::uint32 (record.id) / 10 != id / 10)
        return;

    if (text.startsWith ("refused="))
        sys::logError ("refused to a web page: " + text.substring (8, 200).toStdString());
    else if (text.startsWith ("software://"))                   // at a click; an address commands nothing here
        sys::logError ("refused to a web page: a window of its own");
    else if (text.startsWith ("copied="))                       // the browser program ends, what a page has copied stays
        juce::SystemClipboard::copyTextToClipboard (text.substring (7));
    else if (text.startsWith ("takeFocus"))
        takeFocusBack (text.fromFirstOccurrenceOf ("=", false, false));
    else if (host != nullptr)
    {
        juce::DynamicObject::Ptr message (new juce::DynamicObject());
        message->setProperty ("ID", record.id);
        message->setProperty ("Text", text);
        message->setProperty ("HCEF", juce::int64 (record.window));
        sys::gui::postCopyData (*host, 74, juce::JSON::toString (juce::var (message.get()), false, 20));
    }
}

void CCefBrowser::browserHasEnded()
{
    if (const auto callback = onEnded)
        callback();

    if (listener != nullptr)
        listener->browserEnded();
}

// Closing the line ends the program; one that hangs is ended by force a little later.
void CCefBrowser::endProcess()
{
    stopTimer();

    if (channel != nullptr)
    {
        juce::LinuxEventLoop::unregisterFdCallback (channel->descriptor());
        channel.reset();
    }

    if (page != nullptr)
    {
        page->removeClient();
        removeChildComponent (page.get());

        if (juce::MessageManager::getInstance()->hasStopMessageBeenSent())
            page.reset();
        else                                                    // calls of its own may still wait
            juce::MessageManager::callAsync ([old = std::shared_ptr<juce::XEmbedComponent> (std::move (page))] {});
    }

    browserWindow = 0;
    currentAddress.clear();

    if (const auto ended = std::exchange (process, 0); ended != 0)
        juce::Timer::callAfterDelay (closeLimit, [ended] { sys::endProcess (ended, 0ms); });
}

//==============================================================================
// Commands

void CCefBrowser::loadUrl (const juce::String& address, bool force)
{
    if (browserWindow == 0 || address.isEmpty() || (! force && address == currentAddress))
        return;

    sendCommand ({}, address);
    currentAddress = address;
    used = true;
}

void CCefBrowser::sendPrefixed (const juce::String& prefix, const juce::String& argument)
{
    if (browserWindow != 0 && prefix.isNotEmpty() && argument.isNotEmpty())
        sendCommand (prefix, argument);
}

void CCefBrowser::loadString (const juce::String& html)                 { sendPrefixed ("qnLoadString=", html); }
void CCefBrowser::sendUserInfo (const juce::String& text)               { sendPrefixed ("qnUserInfo=", text); }
void CCefBrowser::sendClientData (const juce::String& text)             { sendPrefixed ("qnClientData=", text.isEmpty() ? "empty" : text); }
void CCefBrowser::reload()                                              { if (browserWindow != 0) sendCommand ("qnReload"); }
void CCefBrowser::goBack()                                              { if (browserWindow != 0) sendCommand ("qnGoBack"); }
void CCefBrowser::sendKData (const juce::String& text)                  { if (browserWindow != 0) sendCommand ("qnKData=", text); }
void CCefBrowser::sendToIM (const juce::String& text)                   { if (browserWindow != 0) sendCommand ("qnToIM=", text); }
void CCefBrowser::sendClientCallBack (const juce::String& text)         { if (browserWindow != 0) sendCommand ("qnClientCallBack=", text); }

void CCefBrowser::refreshBrowserId()
{
    advanceBrowserId();
    sendCommand ("qnBrowserId=", juce::String (id));
}

// Without waiting nothing is sent: the browser program lives on, for the next page.
void CCefBrowser::closeBrowser (bool wait)
{
    if (browserWindow != 0 && wait)
    {
        sendCommand ("qnCloseBrowser");
        isClosing = true;
    }

    currentAddress.clear();
}

//==============================================================================
// The page's window

void CCefBrowser::setBrowserWindow (juce::uint32 window)
{
    if (window == 0 || window == browserWindow)
        return;

    browserWindow = window;
    page = std::make_unique<juce::XEmbedComponent> ((unsigned long) window, true, false);
    updateWindow();
}

void CCefBrowser::componentMovedOrResized (juce::Component& changed, bool moved, bool resized)
{
    ComponentMovementWatcher::componentMovedOrResized (changed, moved, resized);
    updateWindow();
}

// A part of the page that makes way for another, such as the order form, has no size left, but what is in it keeps its own.
static bool isCrowdedOut (const juce::Component& browser)
{
    const auto* around = browser.getParentComponent();

    while (around != nullptr && ! around->getLocalBounds().isEmpty())
        around = around->getParentComponent();

    return around != nullptr;
}

// Only as a child is the page's window on the screen: hidden parents alone would leave it there.
void CCefBrowser::updateWindow()
{
    if (page == nullptr)
        return;

    if (pageShown && ! hidden && ! released && isShowing() && ! isCrowdedOut (*this))
    {
        if (page->getParentComponent() != this)
        {
            page->setBounds (getLocalBounds());
            addAndMakeVisible (*page);

            if (hasKeyboardFocus (false))
                takeKeyboardFocus();
        }
    }
    else
        removeChildComponent (page.get());
}

void CCefBrowser::setVisible (bool shown)
{
    if (hidden)
        return;

    pageShown = shown;
    updateWindow();
}

void CCefBrowser::setHidden (bool parked)
{
    hidden = parked;

    if (parked)
    {
        currentAddress.clear();
        pageShown = false;
        updateWindow();
    }
}

void CCefBrowser::resized()
{
    if (page != nullptr)
        page->setBounds (getLocalBounds());
}

void CCefBrowser::releaseWindow()
{
    released = true;
    updateWindow();
}

void CCefBrowser::restoreWindow()
{
    released = false;
    updateWindow();
}

void CCefBrowser::takeKeyboardFocus()
{
    if (page != nullptr && page->isShowing())
        page->grabKeyboardFocus();
}

void CCefBrowser::focusGained (FocusChangeType cause)
{
    if (cause != focusChangedByTabKey)                          // with Shift it leads out of the page
        takeKeyboardFocus();
}

// A form was sent, and its next page may ask for a password: what is typed before it has the keys is nothing to search for. Once it
// has them, its own program decides.
bool CCefBrowser::keyPressed (const juce::KeyPress& key)
{
    const auto isText = [] (int letter) { return letter > ' ' && letter < 0x7f; };
    return isText (int (key.getTextCharacter())) || isText (key.getKeyCode());                          // Ctrl+V has no letter
}

void CCefBrowser::focusOfChildComponentChanged (FocusChangeType)
{
    if (listener != nullptr && hasKeyboardFocus (true))
        listener->browserFocused();
}

// A page that loads must not take the focus from a field where the user types.
void CCefBrowser::takeFocusBack (const juce::String& key)
{
    auto* owner = getParentComponent();

    if (owner == nullptr || ! hasKeyboardFocus (true))
        return;

    owner->grabKeyboardFocus();

    if (auto* peer = getPeer(); peer != nullptr && key.isNotEmpty())
        peer->handleKeyPress (key.length() == 1 ? juce::KeyPress (key[0], {}, key[0]) : juce::KeyPress::createFromDescription (key));
}
