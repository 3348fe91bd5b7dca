// The part of the browser program that lives beside the pages, in the engine's web process. It gives `qnClient` to the
// program's own pages, passes their calls on and hands them what the main program pushes. Any other page sees none of it.

#include <webkit2/webkit-web-extension.h>

#include <memory>
#include <set>
#include <sstream>
#include <utility>

#include "bridge/CV8Handler.h"
#include "sys/Files.h"
#include "sys/OwnPages.h"

namespace {

struct Bridge
{
    sys::OwnPages ownPages;
    CV8Handler::Folders folders;
    std::filesystem::path userFile;                     // in the browser program's memory
    std::string userData;
    std::unique_ptr<CV8Handler> handler;                // once an own page has called
    WebKitWebPage* page = nullptr;
    std::string heldKey;
    std::set<std::string> sent;                         // forms that have gone since the last new press, by where and how
    bool isRepeated = false;                            // the last one was none: a double-click's second, or a key that is held
    gint64 pressedAt = 0;
};

Bridge& bridge()
{
    static Bridge instance;
    return instance;
}

void sendToView (WebKitWebPage* page, const char* name, const std::vector<std::string>& texts)
{
    std::vector<const char*> pointers;

    for (auto& text : texts)
        pointers.push_back (text.c_str());

    if (page != nullptr)
        webkit_web_page_send_message_to_view (page, webkit_user_message_new (name, g_variant_new_strv (pointers.data(), gssize (pointers.size()))),
                                              nullptr, nullptr, nullptr);
}

std::string textOf (JSCValue* value)
{
    const std::unique_ptr<char, decltype (&g_free)> text (jsc_value_to_string (value), &g_free);
    return text != nullptr ? text.get() : "";
}

ScriptValue fromScript (JSCValue* value)
{
    if (jsc_value_is_boolean (value))
        return bool (jsc_value_to_boolean (value));

    if (jsc_value_is_string (value))
        return textOf (value);

    if (jsc_value_is_number (value))
    {
        const double number = jsc_value_to_double (value);
        const bool isWhole = number >= INT32_MIN && number <= INT32_MAX && number == double (std::int32_t (number));
        return isWhole ? ScriptValue (std::int32_t (number)) : ScriptValue (number);
    }

    if (! jsc_value_is_array (value))
        return {};

    std::vector<std::string> texts;
    const std::unique_ptr<JSCValue, decltype (&g_object_unref)> length (jsc_value_object_get_property (value, "length"), &g_object_unref);

    for (int i = 0; i < jsc_value_to_int32 (length.get()); ++i)
    {
        const std::unique_ptr<JSCValue, decltype (&g_object_unref)> item (jsc_value_object_get_property_at_index (value, guint (i)), &g_object_unref);

        if (jsc_value_is_string (item.get()))
            texts.push_back (textOf (item.get()));
    }

    return texts;
}

JSCValue* toScript (JSCContext* context, const ScriptValue& value)
{
    if (auto* flag = std::get_if<bool> (&value))
        return jsc_value_new_boolean (context, *flag);

    if (auto* whole = std::get_if<std::int32_t> (&value))
        return jsc_value_new_number (context, *whole);

    if (auto* text = std::get_if<std::string> (&value))
    {
        const std::unique_ptr<GBytes, decltype (&g_bytes_unref)> bytes (g_bytes_new (text->data(), text->size()), &g_bytes_unref);
        return jsc_value_new_string_from_bytes (context, bytes.get());
    }

    return jsc_value_new_undefined (context);
}

void refuse (const std::string& what)
{
    sendToView (bridge().page, "refused", { what });
}

// What is known of the user, as it is now. Looked up at a call only: the processes of other pages never hold it.
CV8Handler& handler()
{
    auto& own = bridge();

    if (own.handler == nullptr)
        own.handler = std::make_unique<CV8Handler> (own.folders, refuse);

    if (auto data = sys::readFile (own.userFile); data && *data != own.userData)
    {
        own.userData = std::move (*data);
        std::istringstream commands (own.userData);

        for (std::string command; std::getline (commands, command, '\0');)
            own.handler->takeData (command);
    }

    return *own.handler;
}

// Called by the wrappers: the function's name, then its arguments.
JSCValue* callNative (GPtrArray* values, gpointer)
{
    auto* context = jsc_context_get_current();
    const auto at = [&] (guint i) { return static_cast<JSCValue*> (g_ptr_array_index (values, i)); };

    if (values->len == 0)
        return jsc_value_new_undefined (context);

    const auto name = textOf (at (0));
    ScriptValues arguments;

    for (guint i = 1; i < values->len; ++i)
        arguments.push_back (fromScript (at (i)));

    if (const auto result = handler().execute (name, arguments))
        return toScript (context, *result);

    std::vector<std::string> texts { name };

    for (auto& argument : arguments)
        texts.push_back (V8ValueToText (argument));

    sendToView (bridge().page, "Browser_Message", texts);
    return jsc_value_new_undefined (context);
}

bool isOwnFrame (WebKitFrame* frame)
{
    const auto* address = webkit_frame_get_uri (frame);
    const bool isMain = webkit_frame_is_main_frame (frame);

    // A text that the main program shows as a page has no address.
    return (isMain && g_strcmp0 (address, "about:blank") == 0) || (address != nullptr && bridge().ownPages.contains (address));
}

// A page of others around an own one could put the user's click where it wants it. Files are own ones, or not shown at all.
bool isInForeignPage (JSCContext* context)
{
    const std::unique_ptr<JSCValue, decltype (&g_object_unref)> around (jsc_context_evaluate (context, "[...location.ancestorOrigins].join (' ')", -1),
                                                                        &g_object_unref);
    std::istringstream origins (textOf (around.get()));

    for (std::string origin; origins >> origin;)
        if (origin != "file://" && ! bridge().ownPages.contains (origin))
            return true;

    return false;
}

// An own page tells beforehand what it does itself: a question, a step to another page, by whatever means. The engine announces to a page
// no step that a frame of others makes it take.
void tellWish (const char* what, gpointer)
{
    sendToView (bridge().page, "wish", { what });
}

// A form goes out once for a double-click or a key that is held, whatever window the press is in and the answer is for. What the engine
// calls a repetition does not tell: with an input method each press is one, and that of a held key is none once another was let go.
void notePress (const char* key, gboolean isRepeated, gboolean isEarly, gpointer)
{
    auto& own = bridge();
    const auto last = std::exchange (own.pressedAt, g_get_monotonic_time());
    const auto pause = own.pressedAt - last;
    const bool isHeld = std::exchange (own.heldKey, key) == key && (isRepeated || (*key != 0 && pause < G_TIME_SPAN_SECOND));
    own.isRepeated = isHeld || (isEarly && pause < 500 * G_TIME_SPAN_MILLISECOND);

    if (! own.isRepeated)
        own.sent.clear();
}

void noteRelease (const char* key, gpointer)
{
    if (auto& held = bridge().heldKey; held == key || std::string_view (key) == "Unidentified")
        held.clear();
}

// What the user changes by a key that he holds, such as Backspace, may be saved each time.
void noteChange (gpointer)
{
    if (! bridge().heldKey.empty())
        bridge().sent.clear();
}

// Much later it is the next step, as after a question of the bank.
gboolean isSentAgain (const char* form, gpointer)
{
    auto& own = bridge();
    return ! own.sent.insert (form).second && own.isRepeated && g_get_monotonic_time() - own.pressedAt < 10 * G_TIME_SPAN_SECOND;
}

const char* const wishScript = "((tell, notePress, noteRelease, noteChange, isSentAgain) => {"
    "for (const name of ['alert', 'confirm', 'prompt']) {"
    "  const ask = window[name].bind (window);"
    "  window[name] = (...a) => { tell ('a question'); try { return ask (...a); } finally { tell (''); } }; }"
    "for (const press of ['mousedown', 'keydown'])"         // in a new page the engine counts clicks anew: there the time tells
    "  addEventListener (press, event => notePress (event.code ?? '', event.repeat || event.detail > 1, event.timeStamp < 400), true);"
    "addEventListener ('keyup', event => {"
    "  noteRelease (event.code);"
    "  if (event.code === 'Unidentified') event.stopImmediatePropagation(); }, true);"     // from the browser program, not from the user
    "addEventListener ('input', ({ isTrusted, target, inputType }) => {"    // not what a script ticks, nor what may be the last digit of a code
    "  if (isTrusted && target === document.activeElement && ! /^insert/.test (inputType)) noteChange(); }, true);"
    "const isTooMany = (way, form, button) => {"            // a field may be named as a property of its form
    "  const says = name => button?.getAttribute ('form' + name) ?? getAttribute.call (form, name) ?? '';"
    "  return says ('method').toLowerCase() === 'post' && isSentAgain (way + new URL (says ('action'), document.baseURI).href); };"
    "const { prototype } = HTMLFormElement, { submit, getAttribute } = prototype;"
    "prototype.submit = function () {"                      // a page may also save each change by it, or go on to the next step
    "  if (! isTooMany (['script', ...new FormData (this)], this)) submit.call (this); };"
    "addEventListener ('submit', event => {"
    "  if (! event.defaultPrevented && isTooMany ('press ', event.target, event.submitter)) event.preventDefault(); });"
    "window.navigation?.addEventListener ('navigate', event => {"
    "  const { destination: { url, sameDocument }, formData } = event;"
    "  if (window !== top) return;"
    "  if (formData && isSentAgain (url)) return event.preventDefault();"  // also where a page kept the event 'submit' to itself
    "  if (! sameDocument) tell (url); });"
    "delete window.navigation; })";                     // too new in the engine to be relied upon

const std::string& wrapperScript()
{
    static const auto script = []
    {
        std::string table;

        for (auto& function : CV8Handler::getFunctions())
            table += function.name + ":" + std::to_string (function.arguments) + ",";

        return "(native => { const client = {};"
               "for (const [name, count] of Object.entries ({" + table + "}))"
               "  client[name] = (...a) => native (name, ...Array.from ({ length: count }, (_, i) => a[i]));"
               "window.qnClient = client; window.RegisterFunc = (...a) => native ('RegisterFunc', ...a); })";
    }();
    return script;
}

// Foreign pages, all together. One that sets cookies without end would leave the engine no time for anything else: not even the
// service's could be read.
gboolean mayKeepCookie (gpointer)
{
    static constexpr int mostInASecond = 50;
    static gint64 second = 0;
    static int count = 0;

    if (const auto now = g_get_monotonic_time() / G_USEC_PER_SEC; std::exchange (second, now) != now)
        count = 0;

    return ++count <= mostInASecond;
}

const char* const cookieScript = "(mayKeep => {"
    "const { apply } = Reflect, { prototype } = Document, cookie = Object.getOwnPropertyDescriptor (prototype, 'cookie');"
    "Object.defineProperty (prototype, 'cookie', { ...cookie, set (text) { if (mayKeep()) apply (cookie.set, this, [text]); } });"
    "delete window.cookieStore; delete window.navigation; })";

void limitCookies (JSCContext* context)
{
    using Value = std::unique_ptr<JSCValue, decltype (&g_object_unref)>;
    const Value mayKeep (jsc_value_new_function (context, "mayKeep", G_CALLBACK (mayKeepCookie), nullptr, nullptr, G_TYPE_BOOLEAN, 0), &g_object_unref);
    const Value limit (jsc_context_evaluate (context, cookieScript, -1), &g_object_unref);
    const Value limited (jsc_value_function_call (limit.get(), JSC_TYPE_VALUE, mayKeep.get(), G_TYPE_NONE), &g_object_unref);
}

void onWindowCleared (WebKitScriptWorld* world, WebKitWebPage*, WebKitFrame* frame, gpointer)
{
    using Value = std::unique_ptr<JSCValue, decltype (&g_object_unref)>;
    const std::unique_ptr<JSCContext, decltype (&g_object_unref)> context (webkit_frame_get_js_context_for_script_world (frame, world), &g_object_unref);

    // The one way to a sound that is open though the engine plays none: what it loads in advance fills the disk. Scripts go on without it.
    static constexpr auto silentScript = "window.Audio = class Audio extends HTMLUnknownElement {"
                                         "  constructor() { return Object.setPrototypeOf (document.createElement ('audio'), Audio.prototype); }"
                                         "  canPlayType() { return ''; } async play() {} pause() {} load() {} }";
    const Value silent (jsc_context_evaluate (context.get(), silentScript, -1), &g_object_unref);

    // Banks' pages lead forward while they load, so that nobody comes back to a form that was sent. The engine stops reading them for it.
    static constexpr auto stayScript = "{ const { go } = History.prototype;"
                                       "  History.prototype.go = function (steps) {"
                                       "    if (! (steps > 0) || navigator.userActivation.hasBeenActive) go.call (this, steps); };"
                                       "  History.prototype.forward = function () { this.go (1); }; }";
    const Value staying (jsc_context_evaluate (context.get(), stayScript, -1), &g_object_unref);

    if (! isOwnFrame (frame) || isInForeignPage (context.get()))
        return limitCookies (context.get());

    const Value native (jsc_value_new_function_variadic (context.get(), "native", G_CALLBACK (callNative), nullptr, nullptr, JSC_TYPE_VALUE), &g_object_unref);
    const Value install (jsc_context_evaluate (context.get(), wrapperScript().c_str(), -1), &g_object_unref);
    const Value done (jsc_value_function_call (install.get(), JSC_TYPE_VALUE, native.get(), G_TYPE_NONE), &g_object_unref);

    const Value tell (jsc_value_new_function (context.get(), "tell", G_CALLBACK (tellWish), nullptr, nullptr, G_TYPE_NONE, 1, G_TYPE_STRING), &g_object_unref);
    const Value press (jsc_value_new_function (context.get(), "press", G_CALLBACK (notePress), nullptr, nullptr, G_TYPE_NONE, 3, G_TYPE_STRING, G_TYPE_BOOLEAN, G_TYPE_BOOLEAN),
                       &g_object_unref);
    const Value release (jsc_value_new_function (context.get(), "release", G_CALLBACK (noteRelease), nullptr, nullptr, G_TYPE_NONE, 1, G_TYPE_STRING), &g_object_unref);
    const Value change (jsc_value_new_function (context.get(), "change", G_CALLBACK (noteChange), nullptr, nullptr, G_TYPE_NONE, 0), &g_object_unref);
    const Value again (jsc_value_new_function (context.get(), "again", G_CALLBACK (isSentAgain), nullptr, nullptr, G_TYPE_BOOLEAN, 1, G_TYPE_STRING), &g_object_unref);
    const Value watch (jsc_context_evaluate (context.get(), wishScript, -1), &g_object_unref);
    const Value watched (jsc_value_function_call (watch.get(), JSC_TYPE_VALUE, tell.get(), JSC_TYPE_VALUE, press.get(), JSC_TYPE_VALUE, release.get(), JSC_TYPE_VALUE, change.get(), JSC_TYPE_VALUE, again.get(), G_TYPE_NONE),
                         &g_object_unref);

    if (webkit_frame_is_main_frame (frame))
        bridge().isRepeated = false;                    // what a new page sends by itself is no repetition
}

// A function of the shown page, with at most one text. A page without that function takes no harm.
void callPage (WebKitWebPage* page, const std::string& function, const char* text)
{
    G_GNUC_BEGIN_IGNORE_DEPRECATIONS                    // there is no other way to it yet
    auto* frame = webkit_web_page_get_main_frame (page);
    G_GNUC_END_IGNORE_DEPRECATIONS

    if (frame == nullptr || ! isOwnFrame (frame))
        return;

    using Value = std::unique_ptr<JSCValue, decltype (&g_object_unref)>;
    const std::unique_ptr<JSCContext, decltype (&g_object_unref)> context (webkit_frame_get_js_context (frame), &g_object_unref);
    const Value target (jsc_context_evaluate (context.get(), ("typeof " + function + " === 'function' ? " + function + " : undefined").c_str(), -1),
                        &g_object_unref);

    if (! jsc_value_is_function (target.get()))
        return;

    const Value done (text != nullptr ? jsc_value_function_call (target.get(), G_TYPE_STRING, text, G_TYPE_NONE)
                                      : jsc_value_function_call (target.get(), G_TYPE_NONE), &g_object_unref);
    jsc_context_clear_exception (context.get());
}

// A function of the page and its text.
gboolean onMessage (WebKitWebPage* page, WebKitUserMessage* message, gpointer)
{
    auto* parameters = webkit_user_message_get_parameters (message);
    const std::unique_ptr<const char*, decltype (&g_free)> texts (g_variant_get_strv (parameters, nullptr), &g_free);
    const auto count = g_variant_n_children (parameters);

    if (count > 0)
        callPage (page, texts.get()[0], count > 1 ? texts.get()[1] : nullptr);

    return TRUE;
}

// In a page of the service the engine adds the user's sign-in also to what the frame of a stranger asks of the service. Such a frame may
// lead there, as after a payment, but not act.
bool isForForeignFrame (WebKitWebPage* page, WebKitURIRequest* request)
{
    auto* headers = webkit_uri_request_get_http_headers (request);
    const auto says = [&] (const char* name, const char* value)
    {
        return headers != nullptr && g_strcmp0 (soup_message_headers_get_one (headers, name), value) == 0;
    };
    const auto* around = webkit_web_page_get_uri (page);

    if (around == nullptr || ! g_str_has_prefix (around, "http") || ! bridge().ownPages.contains (around) || ! says ("Sec-Fetch-Site", "cross-site"))
        return false;

    const bool isVisit = says ("Sec-Fetch-Dest", "document") || g_str_equal (webkit_uri_request_get_http_method (request), "GET");
    return ! (isVisit && says ("Sec-Fetch-Mode", "navigate"));
}

// A local page reaches the other files under "Page/html" and what the bridge gives it, not all that the user can read.
gboolean onRequest (WebKitWebPage* page, WebKitURIRequest* request, WebKitURIResponse*, gpointer)
{
    const std::string address = webkit_uri_request_get_uri (request);
    const bool isOwn = bridge().ownPages.contains (address);

    if (isOwn ? ! isForForeignFrame (page, request) : ! address.starts_with ("file:"))
        return FALSE;

    refuse (isOwn ? "the service for a foreign frame" : "a file of the user");
    return TRUE;
}

void onPageCreated (WebKitWebExtension*, WebKitWebPage* page, gpointer)
{
    bridge().page = page;
    g_signal_connect (page, "send-request", G_CALLBACK (onRequest), nullptr);
    g_signal_connect (page, "user-message-received", G_CALLBACK (onMessage), nullptr);
}

}

// Folders, service and the place of the user's data come from the browser program.
extern "C" G_MODULE_EXPORT void webkit_web_extension_initialize_with_user_data (WebKitWebExtension* extension, GVariant* given)
{
    const char *browserFolder = "", *cacheFolder = "", *htmlFolder = "", *service = "", *userFile = "";
    g_variant_get (given, "(&s&s&s&s&s)", &browserFolder, &cacheFolder, &htmlFolder, &service, &userFile);

    auto& own = bridge();
    own.ownPages = { service, htmlFolder };
    own.folders = { browserFolder, cacheFolder };
    own.userFile = userFile;
    g_signal_connect (extension, "page-created", G_CALLBACK (onPageCreated), nullptr);
    g_signal_connect (webkit_script_world_get_default(), "window-object-cleared", G_CALLBACK (onWindowCleared), nullptr);
}
