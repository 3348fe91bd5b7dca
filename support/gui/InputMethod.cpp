#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1

#include "sys/gui/InputMethod.h"
#include "sys/gui/CallWatchdog.h"
#include "sys/gui/ClientMessage.h"

#include <algorithm>
#include <clocale>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include <X11/keysym.h>

namespace sys::gui {
namespace {

constexpr int pressEvent = 2, releaseEvent = 3;  // their names are macros that the framework takes away
constexpr int settled = 2;                       // in `send_event`: this key has been to the input method

//==============================================================================
class InputMethod final : private juce::DeletedAtShutdown, private juce::FocusChangeListener
{
public:
    static InputMethod* instance;

    explicit InputMethod (const std::string& serverName)
        : display (juce::XWindowSystem::getInstance()->getDisplay()), name (serverName),
          servers (XInternAtom (display, "XIM_SERVERS", False)),
          window (XCreateSimpleWindow (display, DefaultRootWindow (display), 0, 0, 1, 1, 0, 0, 0))
    {
        auto& x = *juce::X11Symbols::getInstance();
        frameworksNextEvent = std::exchange (x.xNextEvent, [] (::Display* d, XEvent* e) { return instance->nextEvent (d, *e); });
        frameworksLookup = std::exchange (x.xLookupString, [] (XKeyEvent* e, const char* text, int size, KeySym* symbol, XComposeStatus* s)
                                          { return instance->lookUp (*e, const_cast<char*> (text), size, symbol, s); });
        frameworksDestroy = std::exchange (x.xDestroyWindow, [] (::Display* d, ::Window w) { instance->forgetWindow (w); instance->frameworksDestroy (d, w); });

        XWindowAttributes root;                  // tells when a method starts
        XGetWindowAttributes (display, DefaultRootWindow (display), &root);
        XSelectInput (display, DefaultRootWindow (display), root.your_event_mask | PropertyChangeMask);
        askServer();
        juce::Desktop::getInstance().addFocusChangeListener (this);
    }

    ~InputMethod() override
    {
        juce::Desktop::getInstance().removeFocusChangeListener (this);
        auto& x = *juce::X11Symbols::getInstance();
        x.xNextEvent = frameworksNextEvent;
        x.xLookupString = frameworksLookup;
        x.xDestroyWindow = frameworksDestroy;
        if (method != nullptr)
            watchdog.guard ([this] { XCloseIM (method); });
        XDestroyWindow (display, window);
        instance = nullptr;
    }

private:
    // A method that hangs would stop the program's start: it is opened only after it has answered a question.
    void askServer()
    {
        const auto locales = XInternAtom (display, "LOCALES", False);
        XConvertSelection (display, XInternAtom (display, ("@server=" + name).c_str(), False), locales, locales, window, CurrentTime);
        XFlush (display);
    }

    void open()
    {
        if (method != nullptr)
            return;
        const std::string before = std::setlocale (LC_CTYPE, nullptr);
        std::setlocale (LC_CTYPE, "C.UTF-8");                    // texts come in the encoding of the moment of opening
        XSetLocaleModifiers (("@im=" + name).c_str());
        const bool answered = watchdog.guard ([this] { method = XOpenIM (display, nullptr, nullptr, nullptr); });
        std::setlocale (LC_CTYPE, before.c_str());
        if (! answered)
            forget();
        if (method == nullptr)
            return;
        XIMCallback gone { nullptr, [] (XIM, XPointer, XPointer) { if (instance != nullptr) instance->forget(); } };
        XSetIMValues (method, XNDestroyCallback, &gone, nullptr);
        followFocus();
    }

    // Frees nothing: Xlib has done so, or would wait for the method again.
    void forget()
    {
        method = nullptr;
        active = nullptr;
        contexts.clear();
    }

    template <typename Call> void ask (Call&& call)
    {
        if (watchdog.guard (call))
            return;
        forget();
        askServer();                             // answers when it is well again
    }

    void forgetWindow (::Window gone)
    {
        const auto found = contexts.find (gone);
        if (found == contexts.end())
            return;
        const auto context = found->second;
        contexts.erase (found);
        if (active == context)
            active = nullptr;
        ask ([context] { XDestroyIC (context); });
    }

    //==============================================================================
    // The field that text is meant for, and whether it still waits for the keys.
    struct Target
    {
        juce::Component* component = nullptr;
        juce::TextInputTarget* field = nullptr;
        bool isWaiting = false;
    };

    static Target findTarget()
    {
        Target target { juce::Component::getCurrentlyFocusedComponent() };
        if (auto* page = dynamic_cast<juce::TextInputTarget*> (target.component) == nullptr ? findForwarder (target.component) : nullptr)
            target = { page->getFieldForText(), nullptr, true };
        const auto* editor = dynamic_cast<juce::TextEditor*> (target.component);
        const bool isSecret = editor != nullptr && editor->getPasswordCharacter() != 0;
        target.field = dynamic_cast<juce::TextInputTarget*> (target.component);
        return target.field != nullptr && target.field->isTextInputActive() && ! isSecret && target.component->getPeer() != nullptr ? target : Target();
    }

    static TextForwarder* findForwarder (juce::Component* component)
    {
        for (; component != nullptr; component = component->getParentComponent())
            if (auto* found = dynamic_cast<TextForwarder*> (component))
                return found;
        return nullptr;
    }

    void globalFocusChanged (juce::Component*) override         { followFocus(); }

    // The method hears of keys only while a text field has the focus, or one waits for them: elsewhere letters are commands.
    void followFocus()
    {
        if (method == nullptr)
            return;
        const auto found = findTarget();
        XIC wanted = nullptr;
        if (found.field != nullptr)
        {
            const auto target = reinterpret_cast<::Window> (found.component->getPeer()->getNativeHandle());
            auto& context = contexts[target];
            if (context == nullptr)
                ask ([&]
                {
                    context = XCreateIC (method, XNInputStyle, XIMPreeditNothing | XIMStatusNothing,
                                         XNClientWindow, target, XNFocusWindow, target, nullptr);
                });
            if (method == nullptr)
                return;
            wanted = context;
        }
        if (isComposing && active != nullptr && found.component != composer)     // else its candidates would take the next field's digits
        {
            ask ([&] { XFree (XmbResetIC (active)); });
            isComposing = false;
            if (method == nullptr)
                return;
        }
        if (wanted != active)
        {
            ask ([&]
            {
                if (active != nullptr)
                    XUnsetICFocus (active);
                if (wanted != nullptr)
                    XSetICFocus (wanted);
            });
            active = method != nullptr ? wanted : nullptr;
            spot.reset();
        }
        if (active != nullptr)
            moveCandidates (*found.component, *found.field);
    }

    // The candidates stand below the caret.
    void moveCandidates (juce::Component& component, juce::TextInputTarget& field)
    {
        auto* peer = component.getPeer();
        const auto caret = peer->getComponent().getLocalArea (&component, field.getCaretRectangleForCharIndex (field.getCaretPosition()));
        const auto at = caret.getBottomLeft().toDouble() * peer->getPlatformScaleFactor() * juce::Desktop::getInstance().getGlobalScaleFactor();
        if (spot == at)
            return;
        spot = at;
        XPoint point { short (at.x), short (at.y) };
        auto* list = XVaCreateNestedList (0, XNSpotLocation, &point, nullptr);
        ask ([&] { XSetICValues (active, XNPreeditAttributes, list, nullptr); });
        XFree (list);
    }

    //==============================================================================
    int nextEvent (::Display* d, XEvent& event)
    {
        const int result = frameworksNextEvent (d, &event);

        if (event.xany.window == None)
            return result;                                       // passed over already
        if (event.type == pressEvent || event.type == releaseEvent)
        {
            if (event.xkey.send_event != settled)
                takeKey (event);
        }
        else if (event.type == SelectionNotify && event.xselection.requestor == window)
        {
            if (event.xselection.property != None)
                open();
        }
        else if (event.type == PropertyNotify && event.xproperty.atom == servers)
            askServer();
        else if (method != nullptr)
        {
            int isTaken = False;
            ask ([&] { isTaken = XFilterEvent (&event, None); });
            if (isTaken)
                event.xany.window = None;
        }
        return result;
    }

    // Becomes the first event that follows from the key; the others wait at the head of the queue. Without any, an event
    // that the framework passes over.
    void takeKey (XEvent& key)
    {
        const bool isText = key.type == pressEvent && key.xkey.keycode == 0;     // chosen with the mouse
        if (! isText)
            followFocus();
        if (active == nullptr)
        {
            if (isText)
                key.xany.window = None;
            return;
        }
        const auto target = findTarget();
        if (target.isWaiting && ! isComposing && ! isText && ! beginsText (key.xkey))
            return;
        std::vector<XEvent> answers;
        ask ([&] { answers = answersTo (key); });
        if (key.type == pressEvent && ! IsModifierKey (XLookupKeysym (&key.xkey, 0)))
        {
            isComposing = answers.empty();
            composer = target.component;
        }
        if (target.isWaiting && std::any_of (answers.begin(), answers.end(), [] (auto& one) { return one.type == pressEvent && one.xkey.keycode == 0; }))
            target.component->grabKeyboardFocus();
        if (method == nullptr && ! isText)
            answers = { key };
        const bool isPassedOn = std::any_of (answers.begin(), answers.end(), [] (auto& one) { return one.type == releaseEvent; });
        if (key.type == releaseEvent && ! isPassedOn)
            answers.push_back (key);                             // only from it the framework learns that Shift is up
        for (auto one = answers.rbegin(); one != answers.rend(); ++one)
        {
            one->xkey.send_event = settled;
            XPutBackEvent (display, &*one);
        }
        if (answers.empty())
            key.xany.window = None;
        else
            frameworksNextEvent (display, &key);
    }

    // On a page the other keys stay commands until a text is begun; the method is switched on and off there, too.
    static bool beginsText (XKeyEvent& key)
    {
        const auto symbol = XLookupKeysym (&key, 0);
        const bool isLetter = symbol >= XK_a && symbol <= XK_z && (key.state & (ControlMask | Mod1Mask)) == 0;
        return isLetter || IsModifierKey (symbol) || (symbol == XK_space && (key.state & ControlMask) != 0);
    }

    std::vector<XEvent> answersTo (XEvent key)
    {
        if (! XFilterEvent (&key, None))
            return key.xkey.keycode == 0 ? textOf (key) : std::vector<XEvent> { key };

        unsigned long mask = 0;
        XGetICValues (active, XNFilterEvents, &mask, nullptr);   // a round trip: now the answers are here,
        std::vector<XEvent> all;                                 // at the head of the queue, the last one first
        bool isFirst = true;
        for (XEvent next; XEventsQueued (display, QueuedAlready) > 0;)
        {
            XPeekEvent (display, &next);
            const bool isText = next.type == pressEvent && next.xkey.keycode == 0 && next.xkey.send_event != settled;
            if (! isText && (next.type != key.type || next.xkey.keycode != key.xkey.keycode || next.xkey.time != key.xkey.time))
                break;
            XNextEvent (display, &next);
            if (std::exchange (isFirst, false))
                XFilterEvent (&next, None);                      // clears Xlib's "let the next key pass"
            const auto made = isText ? textOf (next) : std::vector<XEvent> { next };
            all.insert (all.begin(), made.begin(), made.end());
        }
        return all;
    }

    // One press a character; the character stands in place of the serial number.
    std::vector<XEvent> textOf (XEvent& event)
    {
        std::string text (256, 0);
        KeySym symbol = NoSymbol;
        int status = 0;
        int length = Xutf8LookupString (active, &event.xkey, text.data(), int (text.size()), &symbol, &status);
        if (status == XBufferOverflow)
        {
            text.resize (size_t (length));
            length = Xutf8LookupString (active, &event.xkey, text.data(), length, &symbol, &status);
        }
        std::vector<XEvent> presses;
        if (status != XLookupChars && status != XLookupBoth)
            return presses;
        const auto characters = juce::String::fromUTF8 (text.data(), length);
        for (auto c = characters.getCharPointer(); ! c.isEmpty(); ++c)
        {
            XEvent press = event;
            press.xkey.keycode = 0;
            press.xkey.state = 0;                                // a key that is held while a text is chosen would make a command of it
            press.xkey.serial = static_cast<unsigned long> (*c);
            presses.push_back (press);
        }
        return presses;
    }

    int lookUp (XKeyEvent& event, char* text, int size, KeySym* symbol, XComposeStatus* status)
    {
        if (event.keycode != 0)
            return frameworksLookup (&event, text, size, symbol, status);

        const auto character = juce::String::charToString (juce::juce_wchar (event.serial));
        *symbol = NoSymbol;
        return int (character.copyToUTF8 (text, size_t (size)));
    }

    ::Display* const display;
    const std::string name;
    const Atom servers;
    const ::Window window;
    // Xlib waits without end for a method that hangs or has died. After two seconds (a busy one may take more than half of
    // one) one of our windows gets the message that Xlib waits for, naming a property that is not there: the call returns with
    // an error.
    CallWatchdog watchdog { std::chrono::seconds (2), [this] { sendClientMessage (Receiver::window, window, "_XIM_PROTOCOL", { 8, "_NO_ANSWER_CAME" }); } };
    XIM method = nullptr;
    XIC active = nullptr;                                        // while there is a field for text
    bool isComposing = false;                                    // the method has kept the last key,
    const juce::Component* composer = nullptr;                   // which was for this field
    std::map<::Window, XIC> contexts;
    std::optional<juce::Point<double>> spot;
    juce::X11Symbols::XNextEvent frameworksNextEvent;
    juce::X11Symbols::XLookupString frameworksLookup;
    juce::X11Symbols::XDestroyWindow frameworksDestroy;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (InputMethod)
};

InputMethod* InputMethod::instance = nullptr;

}

void useInputMethod()
{
    const auto wish = juce::SystemStats::getEnvironmentVariable ("XMODIFIERS", {});
    const auto name = wish.fromFirstOccurrenceOf ("@im=", false, false).upToFirstOccurrenceOf ("@", false, false).toStdString();
    if (InputMethod::instance == nullptr && ! name.empty() && name != "none" && juce::XWindowSystem::getInstance()->getDisplay() != nullptr)
        InputMethod::instance = new InputMethod (name);
}

}
