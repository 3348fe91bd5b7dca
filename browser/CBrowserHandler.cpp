#include "CBrowserHandler.h"

#include <gdk/gdkx.h>
#include <glib-unix.h>
#include <unistd.h>

#include <array>
#include <utility>

#include "Clipboard.h"
#include "Dialogs.h"
#include "bridge/PageFiles.h"
#include "sys/Files.h"
#include "sys/Open.h"

namespace fs = std::filesystem;

static constexpr int closeLimit = 1000, hangLimit = 10000;         // ms
static constexpr gint64 clickLimit = 5 * G_USEC_PER_SEC;          // what a page opens later comes by itself
static constexpr int blankLimit = 1000, showLimit = 4000, answerLimit = 30000;
static constexpr const char* blankPage = "about:blank";
static constexpr int dialogsPerPage = 3;
static constexpr guint pageMemory = 2048;                       // MB; beyond it the system might end the terminal, too
static constexpr double shareOfDisk = 0.002;                    // for what pages keep, each site and all together
static constexpr guint64 largestFile = 256 << 20;               // of a stranger: nobody sees it grow

// A key that was let go in a question, or while the page was hidden: the engine would take the next press for a repetition.
static void letGoKeys (GtkWidget* view)
{
    std::array<char, 32> held {};
    auto* display = gtk_widget_get_display (view);
    XQueryKeymap (gdk_x11_display_get_xdisplay (display), held.data());

    if (held != std::array<char, 32> {})
        return;

    const std::unique_ptr<GdkEvent, decltype (&gdk_event_free)> event (gdk_event_new (GDK_KEY_RELEASE), &gdk_event_free);
    event->key.window = GDK_WINDOW (g_object_ref (gtk_widget_get_window (view)));
    event->key.keyval = GDK_KEY_VoidSymbol;                         // any does, and no page listens for this one
    gdk_event_set_device (event.get(), gdk_seat_get_keyboard (gdk_display_get_default_seat (display)));
    gtk_widget_event (view, event.get());
}

// Handlers are functions without captures; their last argument is the one browser handler.
template <typename Function>
static void connect (gpointer source, const char* signal, CBrowserHandler* self, Function function, GConnectFlags flags = GConnectFlags (0))
{
    g_signal_connect_data (source, signal, GCallback (+function), self, nullptr, flags);
}

static CBrowserHandler& of (gpointer self)          { return *static_cast<CBrowserHandler*> (self); }

CBrowserHandler::CBrowserHandler (const BrowserOptions& options, const fs::path& programFolder)
    : browserFolder (programFolder / "qnBrowser"), cacheFolder (programFolder / "cef_cache"), htmlFolder (programFolder / "Page/html"),
      ownPages { options.service, htmlFolder }, isWhite (options.background == "white"), messageId (options.messageId)
{
    auto* memory = webkit_memory_pressure_settings_new();
    webkit_memory_pressure_settings_set_memory_limit (memory, pageMemory);
    webkit_memory_pressure_settings_set_kill_threshold (memory, 1);
    webkit_memory_pressure_settings_set_poll_interval (memory, 1);
    webkit_website_data_manager_set_memory_pressure_settings (memory);                  // for the process that keeps what pages have loaded
    auto* data = webkit_website_data_manager_new ("base-data-directory", cacheFolder.c_str(), "base-cache-directory", cacheFolder.c_str(),
                                                  "origin-storage-ratio", shareOfDisk, "total-storage-ratio", shareOfDisk, nullptr);
    webkit_website_data_manager_set_network_proxy_settings (data, WEBKIT_NETWORK_PROXY_MODE_NO_PROXY, nullptr);
    cookies = std::make_unique<ServiceCookies> (data, options.service, cacheFolder / "cookies", options.run);
    context = WEBKIT_WEB_CONTEXT (g_object_new (WEBKIT_TYPE_WEB_CONTEXT, "website-data-manager", data, "memory-pressure-settings", memory,
                                                "process-swap-on-cross-site-navigation-enabled", TRUE, nullptr));

    if (options.service.starts_with ("http:"))                                          // only to what counts as secure a request says whose it is
        webkit_security_manager_register_uri_scheme_as_secure (webkit_web_context_get_security_manager (context), "http");

    webkit_web_context_set_cache_model (context, WEBKIT_CACHE_MODEL_DOCUMENT_VIEWER);
    webkit_website_data_manager_clear (data, WEBKIT_WEBSITE_DATA_INDEXEDDB_DATABASES, 0, nullptr, nullptr, nullptr);       // from when pages had some
    webkit_memory_pressure_settings_free (memory);
    const char* languages[] = { "zh-CN", nullptr };
    webkit_web_context_set_preferred_languages (context, languages);

    view = WEBKIT_WEB_VIEW (webkit_web_view_new_with_context (context));
    auto* settings = webkit_web_view_get_settings (view);
    webkit_settings_set_allow_file_access_from_file_urls (settings, TRUE);
    webkit_settings_set_hardware_acceleration_policy (settings, WEBKIT_HARDWARE_ACCELERATION_POLICY_NEVER);
    webkit_settings_set_default_charset (settings, "UTF-8");
    webkit_settings_set_enable_html5_database (settings, FALSE);                        // no limit holds for the files that pages keep there,
    webkit_settings_set_enable_media (settings, FALSE);                                 // nor for those of films and sounds
    webkit_settings_set_enable_fullscreen (settings, FALSE);                            // an advertisement would look like the page

    // By it a page tells where it leads itself.
    auto* features = webkit_settings_get_all_features();

    for (gsize i = 0; i < webkit_feature_list_get_length (features); ++i)
        if (auto* feature = webkit_feature_list_get (features, i); g_str_equal (webkit_feature_get_identifier (feature), "NavigationAPI"))
            webkit_settings_set_feature_enabled (settings, feature, TRUE);

    webkit_feature_list_unref (features);
    filter = std::make_unique<ServiceFilter> (webkit_web_view_get_user_content_manager (view), options.service, cacheFolder / "filters");
    setGround (isWhite);
    gtk_drag_dest_unset (GTK_WIDGET (view));                                            // nothing is dropped on a page

    connectEngine();
    keepDialogsInSight();

    if (options.channel >= 0)
    {
        channel = std::make_unique<sys::TextChannel> (options.channel);
        g_unix_fd_add (channel->descriptor(), GIOCondition (G_IO_IN | G_IO_HUP | G_IO_ERR), [] (gint, GIOCondition, gpointer self) -> gboolean
        {
            static_cast<CBrowserHandler*> (self)->readChannel();
            return TRUE;
        }, this);
    }

    shareUserData();
    loadAddress (blankPage);                                                            // starts the web process
}

//==============================================================================
// The page

// A function of the page and, when it takes one, its text.
void CBrowserHandler::sendToPage (const std::vector<std::string>& call)
{
    std::vector<const char*> pointers;

    for (auto& text : call)
        pointers.push_back (text.c_str());

    webkit_web_view_send_message_to_page (view, webkit_user_message_new ("call", g_variant_new_strv (pointers.data(), gssize (pointers.size()))),
                                          nullptr, nullptr, nullptr);
}

std::string CBrowserHandler::getAddress() const
{
    const auto* address = webkit_web_view_get_uri (view);
    return address != nullptr ? address : "";
}

WebKitBackForwardListItem* CBrowserHandler::getPlace() const
{
    return webkit_back_forward_list_get_current_item (webkit_web_view_get_back_forward_list (view));
}

void CBrowserHandler::loadAddress (const std::string& address)
{
    if (webkit_web_view_is_loading (view))
        webkit_web_view_stop_loading (view);

    auto* request = webkit_uri_request_new (address.c_str());
    visit = { .home = webkit_uri_request_get_uri (request) };                           // a click was meant for the page before
    cancelDialogs();
    webkit_web_view_load_request (view, request);
    g_object_unref (request);

    watchLoad (visit.home == blankPage ? blankLimit : answerLimit);
}

void CBrowserHandler::watchLoad (int limit)
{
    if (loadTimer != 0)
        g_source_remove (loadTimer);

    loadTimer = g_timeout_add (guint (limit), [] (gpointer self) -> gboolean
    {
        of (self).loadTimer = 0;
        of (self).loadTakesLong();
        return FALSE;
    }, this);
}

// One picture that never comes must not hide the rest of a page, and a page that hangs must not keep the next one out.
void CBrowserHandler::loadTakesLong()
{
    if (! visit.hasArrived() && visit.home != blankPage && webkit_web_view_is_loading (view))
        showErrorPage (visit.home);
    else if (page.isBlank)
        return;
    else if (visit.home == blankPage)
        webkit_web_view_terminate_web_process (view);
    else
        showPage();
}

// Its button loads the address again, but none that a form was sent to: the server may have taken it.
void CBrowserHandler::showErrorPage (const std::string& failed)
{
    const bool isForm = visit.forms.contains (failed);
    const auto& address = isForm ? visit.home : failed;
    const auto page = browserFolder / "loadError/black_index.html";
    auto text = sys::readFile (page).value_or ("<!DOCTYPE html><meta charset=utf-8><body class=black>网页无法打开");

    if (const auto at = text.find ("class=\"black\""); isWhite && at != text.npos)
        text.replace (at, 13, "class=\"white\"");

    if (const auto at = text.find (" hidden"); isForm && at != text.npos)               // the warning
        text.erase (at, 7);

    webkit_web_view_load_alternate_html (view, text.c_str(), address.c_str(), address.c_str());
    SendToParent ("OnLoadError");
}

void CBrowserHandler::closePage()
{
    sendToPage ({ "viewportOnClose" });

    if (std::exchange (isClosing, true))
        return;

    takeCopiedText ([this] (auto& text) { SendToParent ("copied=" + text); });
    webkit_web_view_try_close (view);
    g_timeout_add (closeLimit, [] (gpointer) -> gboolean { gtk_main_quit(); return FALSE; }, nullptr);     // a page that hangs
}

void CBrowserHandler::giveFocusBack (const std::string& key)
{
    SendToParent ("takeFocus" + key);
}

void CBrowserHandler::SendFocusBack()
{
    if (getAddress().find (visit.home) == std::string::npos && getPlace() != visit.arrival && webkit_web_view_can_go_back (view))
    {
        webkit_web_view_go_back (view);                                                 // past all steps that the page has added by itself

        if (getAddress() != blankPage)                                                  // that lies before the first page
            return;
    }

    giveFocusBack();
    SendToParent ("juceBack");
}

//==============================================================================
// The engine

void CBrowserHandler::connectEngine()
{
    connect (context, "initialize-web-extensions", this, [] (WebKitWebContext*, gpointer d) { of (d).prepareWebProcess(); });
    connect (context, "download-started", this, [] (WebKitWebContext*, WebKitDownload* download, gpointer d) { of (d).startDownload (download); });

    connect (view, "load-changed", this, [] (WebKitWebView*, WebKitLoadEvent event, gpointer d) { of (d).loadChanged (event); });
    connect (view, "notify::is-loading", this, [] (WebKitWebView* v, GParamSpec*, gpointer d)
    {
        if (! webkit_web_view_is_loading (v) && ! of (d).page.isBlank)
            of (d).showPage();
    });
    connect (view, "load-failed", this, [] (WebKitWebView*, WebKitLoadEvent, gchar* address, GError* error, gpointer d) -> gboolean
    {
        return of (d).loadFailed (address, error);
    });
    connect (view, "web-process-terminated", this, [] (WebKitWebView*, WebKitWebProcessTerminationReason, gpointer d)
    {
        of (d).hadStrangers = false;
        of (d).setGround (of (d).isWhite);

        if (! of (d).visit.hasArrived())                                                // it was the page before
            return webkit_web_view_load_uri (of (d).view, of (d).visit.home.c_str());

        of (d).refused ("the page's process has ended");
        of (d).showErrorPage (of (d).getAddress());
    });
    connect (view, "notify::is-web-process-responsive", this, [] (WebKitWebView*, GParamSpec*, gpointer d) { of (d).watchResponse(); });

    connect (view, "decide-policy", this, [] (WebKitWebView*, WebKitPolicyDecision* decision, WebKitPolicyDecisionType type, gpointer d) -> gboolean
    {
        return of (d).decidePolicy (decision, type);
    });
    connect (view, "create", this, [] (WebKitWebView*, WebKitNavigationAction* action, gpointer d) -> GtkWidget*
    {
        of (d).askForPopup (webkit_uri_request_get_uri (webkit_navigation_action_get_request (action)));
        return nullptr;
    });
    connect (view, "context-menu", this, [] (WebKitWebView*, WebKitContextMenu*, GdkEvent*, WebKitHitTestResult*, gpointer) -> gboolean { return TRUE; });
    connect (view, "permission-request", this, [] (WebKitWebView*, WebKitPermissionRequest* request, gpointer d) -> gboolean
    {
        const bool isClipboard = WEBKIT_IS_CLIPBOARD_PERMISSION_REQUEST (request);

        if (isClipboard && of (d).may (Deed::clipboard))
            webkit_permission_request_allow (request);
        else
            webkit_permission_request_deny (request);

        if (! isClipboard)
            of (d).refused ("a permission");

        return TRUE;
    });
    connect (view, "event", this, [] (GtkWidget*, GdkEvent* event, gpointer d) -> gboolean
    {
        const bool isClick = event->type == GDK_BUTTON_PRESS, isKey = event->type == GDK_KEY_PRESS;

        if (isClick || event->type == GDK_FOCUS_CHANGE)
            expectKeys (isClick);

        if ((isClick || isKey) && dialogsOf (of (d).getView()).empty())                 // the answer to a question allows nothing else
        {
            const auto key = isKey ? event->key.keyval : 0;
            const bool isSpace = key == GDK_KEY_space && ! of (d).page.hasStrangers;    // who types Chinese presses it all the time

            if (isClick || isSpace || key == GDK_KEY_Return || key == GDK_KEY_KP_Enter)
                of (d).visit.clickedAt = g_get_monotonic_time();

            of (d).visit.dialogCount = 0;
        }

        return FALSE;
    });
    connect (view, "remove", this, [] (GtkContainer*, GtkWidget*, gpointer d)           // the question has gone: the page could do nothing meanwhile
    {
        if (auto& visit = of (d).visit; visit.clickedAt != 0)
            visit.clickedAt += g_get_monotonic_time() - visit.askedAt;
    });
    connect (view, "print", this, [] (WebKitWebView*, WebKitPrintOperation*, gpointer d) -> gboolean
    {
        return ! of (d).may (Deed::print);
    });
    connect (view, "run-file-chooser", this, [] (WebKitWebView*, WebKitFileChooserRequest* request, gpointer d) -> gboolean
    {
        if (of (d).may (Deed::dialog))
            return FALSE;

        webkit_file_chooser_request_cancel (request);
        return TRUE;
    });
    connect (view, "run-color-chooser", this, [] (WebKitWebView*, WebKitColorChooserRequest* request, gpointer d) -> gboolean
    {
        if (of (d).may (Deed::dialog))
            return FALSE;

        webkit_color_chooser_request_cancel (request);
        return TRUE;
    });
    connect (view, "script-dialog", this, [] (WebKitWebView*, WebKitScriptDialog* dialog, gpointer d) -> gboolean
    {
        return of (d).answerDialog (dialog);
    });
    connect (view, "authenticate", this, [] (WebKitWebView*, WebKitAuthenticationRequest* request, gpointer d) -> gboolean
    {
        webkit_authentication_request_authenticate (request, nullptr);                  // the user would take it for the terminal's
        of (d).refused ("a login window");
        return TRUE;
    });
    connect (view, "close", this, [] (WebKitWebView*, gpointer d) { if (of (d).isClosing) gtk_main_quit(); });
    connect (view, "user-message-received", this, [] (WebKitWebView*, WebKitUserMessage* message, gpointer d) -> gboolean
    {
        of (d).takeMessage (message);
        return TRUE;
    });

    // Where an input method gives the page a window of its own, as "xim" does, GTK leaves what was painted in a buffer.
    connect (view, "draw", this, [] (GtkWidget*, cairo_t* painter, gpointer) -> gboolean
    {
        cairo_surface_flush (cairo_get_target (painter));
        return FALSE;
    }, G_CONNECT_AFTER);

    connect (view, "focus-in-event", this, [] (GtkWidget* widget, GdkEvent*, gpointer) -> gboolean
    {
        letGoKeys (widget);
        return FALSE;
    }, G_CONNECT_AFTER);

    // After the engine's own handler: only keys that the page did not use.
    connect (view, "key-press-event", this, [] (GtkWidget*, GdkEventKey* event, gpointer d) -> gboolean
    {
        return of (d).keyPressed (event);
    }, G_CONNECT_AFTER);
}

void CBrowserHandler::prepareWebProcess()
{
    const auto userFile = "/proc/" + std::to_string (::getpid()) + "/fd/" + std::to_string (userDataFile);
    webkit_web_context_set_web_extensions_directory (context, (browserFolder / "extension").c_str());
    webkit_web_context_set_web_extensions_initialization_user_data (context,
        g_variant_new ("(sssss)", browserFolder.c_str(), cacheFolder.c_str(), htmlFolder.c_str(), ownPages.service.c_str(), userFile.c_str()));
}

void CBrowserHandler::loadChanged (WebKitLoadEvent event)
{
    if (event == WEBKIT_LOAD_STARTED)
        page.isShown = false;
    else if (event == WEBKIT_LOAD_COMMITTED)
    {
        if (! wayOut.mayTakePlace (getAddress()))                                       // what redirects to nowhere is shown without a question
            return webkit_web_view_go_back (view);

        page = { .place = getPlace(), .isBlank = getAddress() == blankPage, .isOwn = ownPages.contains (getAddress()) };

        if ((! page.isBlank || visit.home == blankPage) && ! visit.hasArrived())        // a blank one may come late
            visit.arrival = page.place;

        const bool isService = page.isOwn && getAddress().starts_with ("http");

        if ((isService || ! hadStrangers) && ! filter->turn (isService))                // a frame's worker outlives its page
            refused ("frames kept from the service: no room for their filter");

        setGround (isWhite);
        closeDialog();

        if (page.isBlank)
            return;

        meet (getAddress());
        SendToParent ("OnLoadStart");
        watchLoad (showLimit);
    }
    else if (event == WEBKIT_LOAD_FINISHED && page.isBlank)
    {
        if (visit.home != blankPage || ! hadStrangers)
            return SendToParent ("OnBlankLoadEnd");

        visit.arrival = nullptr;                                                        // the next page may be an own one: not in their process
        webkit_web_view_terminate_web_process (view);
    }
}

// True: it is answered, nothing is shown.
bool CBrowserHandler::answerDialog (WebKitScriptDialog* dialog)
{
    const bool isOwnQuestion = wayOut.takeQuestion();

    if (webkit_script_dialog_get_dialog_type (dialog) == WEBKIT_SCRIPT_DIALOG_BEFORE_UNLOAD_CONFIRM)
    {
        webkit_script_dialog_confirm_set_confirmed (dialog, TRUE);                      // no page keeps the user
        return true;
    }

    if (! may (Deed::dialog))
        return true;

    if (! isOwnQuestion && page.hasStrangers && page.isOwn)                             // its title would name our page
    {
        refused ("a dialog of a foreign frame");
        return true;
    }

    if (++visit.dialogCount == dialogsPerPage + 1)
        refused ("a page that asks without end");

    visit.askedAt = g_get_monotonic_time();
    return visit.dialogCount > dialogsPerPage;
}

// The engine leaves the dialog of a page that was ended over the next one.
void CBrowserHandler::closeDialog()
{
    for (auto* dialog : dialogsOf (getView()))
        gtk_widget_destroy (dialog);
}

void CBrowserHandler::showPage()
{
    if (std::exchange (page.isShown, true))
        return;

    // The engine does so only with the first picture, and letters may come before.
    webkit_web_view_evaluate_javascript (view, "document.activeElement === document.body && document.querySelector ('[autofocus]')?.focus()", -1,
                                         nullptr, nullptr, nullptr, nullptr, nullptr);
    setGround (true);
    SendToParent ("OnLoadEnd");
}

// White for a page without colours of its own, whose letters are black. While a page loads it is the terminal's: white would flash up.
void CBrowserHandler::setGround (bool white)
{
    const GdkRGBA colour = white ? GdkRGBA { 1, 1, 1, 1 } : GdkRGBA { 0, 0, 0, 1 };
    webkit_web_view_set_background_color (view, &colour);
}

bool CBrowserHandler::loadFailed (const char* address, GError* error)
{
    const bool isStopped = g_error_matches (error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED)
                        || g_error_matches (error, WEBKIT_POLICY_ERROR, WEBKIT_POLICY_ERROR_FRAME_LOAD_INTERRUPTED_BY_POLICY_CHANGE);
    const bool isNoPage = g_error_matches (error, WEBKIT_POLICY_ERROR, WEBKIT_POLICY_ERROR_CANNOT_SHOW_URI);        // a telephone number

    if (! isStopped && wayOut.mayTakePlace (address) && ! (isNoPage && visit.hasArrived()))
        showErrorPage (address);

    return true;
}

// A page that never answers again is ended: at once when another one is to take its place, else the error page offers to
// load it anew.
void CBrowserHandler::watchResponse()
{
    if (webkit_web_view_get_is_web_process_responsive (view))
        return;

    if (! visit.hasArrived())
        webkit_web_view_terminate_web_process (view);
    else
        g_timeout_add (hangLimit, [] (gpointer data) -> gboolean
        {
            auto* view = of (data).view;

            if (! webkit_web_view_get_is_web_process_responsive (view))
                webkit_web_view_terminate_web_process (view);

            return FALSE;
        }, this);
}

bool CBrowserHandler::decidePolicy (WebKitPolicyDecision* decision, WebKitPolicyDecisionType type)
{
    if (type == WEBKIT_POLICY_DECISION_TYPE_RESPONSE)
    {
        auto* response = WEBKIT_RESPONSE_POLICY_DECISION (decision);

        const std::string address = webkit_uri_response_get_uri (webkit_response_policy_decision_get_response (response));
        const bool isFrame = ! webkit_response_policy_decision_is_main_frame_main_resource (response);

        if (isFrame)
            meet (address);

        const std::string kind = webkit_uri_response_get_mime_type (webkit_response_policy_decision_get_response (response));

        if (! webkit_response_policy_decision_is_mime_type_supported (response) || kind.starts_with ("audio/") || kind.starts_with ("video/"))
        {
            webkit_policy_decision_download (decision);
            return true;
        }

        wayOut.noteAnswer (webkit_response_policy_decision_get_request (response), address, isFrame);

        if (isFrame || wayOut.mayTakePlace (address))
            return false;

        refused ("a frame in the place of its page");
        webkit_policy_decision_ignore (decision);
        return true;
    }

    auto* action = webkit_navigation_policy_decision_get_navigation_action (WEBKIT_NAVIGATION_POLICY_DECISION (decision));
    auto* request = webkit_navigation_action_get_request (action);
    const std::string address = webkit_uri_request_get_uri (request);
    wayOut.noteTarget (action);

    if (! visit.hasArrived() && hadStrangers && address != visit.home && ! webkit_navigation_action_is_redirect (action))
    {
        webkit_policy_decision_ignore (decision);
        webkit_web_view_terminate_web_process (view);                                   // the page before would keep the wanted one out
        return true;
    }

    // The engine keeps no page: on the way through the pages, and after a crash, it would send a form once more.
    const auto kind = webkit_navigation_action_get_navigation_type (action);

    if (g_strcmp0 (webkit_uri_request_get_http_method (request), "POST") == 0)
    {
        if (kind != WEBKIT_NAVIGATION_TYPE_FORM_SUBMITTED)
        {
            webkit_policy_decision_ignore (decision);
            passForm (address);
            return true;
        }

        visit.forms.insert (address);
    }

    // An empty page comes without an answer that could be refused. One lies before the first page, too. Whether it is for a frame is not
    // known; a stranger's leads its page away only at a click, and later than that the page comes back.
    const bool isBack = kind == WEBKIT_NAVIGATION_TYPE_BACK_FORWARD, isAtClick = webkit_navigation_action_is_user_gesture (action);
    const bool isEmpty = address == blankPage && address != visit.home && (isBack || (isAtClick && ! wayOut.mayTakePlace (address)));

    if (type == WEBKIT_POLICY_DECISION_TYPE_NEW_WINDOW_ACTION)
        askForPopup (address);
    else if (! isEmpty && isAllowedAddress (address))
    {
        if (! ownPages.contains (address))
            return false;

        cookies->share ([decision = g_object_ref (decision)]
        {
            webkit_policy_decision_use (decision);
            g_object_unref (decision);
        });
        return true;
    }

    webkit_policy_decision_ignore (decision);

    if (address == visit.home)                                                          // the main program waits for it
        showErrorPage (address);

    return true;
}

// In place of a form's answer comes the page before it. The engine's list stands at the answer already.
void CBrowserHandler::passForm (const std::string& address)
{
    if (address != webkit_back_forward_list_item_get_uri (getPlace()))
        webkit_web_view_reload (view);                                                  // a frame's: it would stay empty
    else if (getPlace() == visit.arrival)
        visit.arrival = page.place;                                                     // Escape stops there from now on
    else if (webkit_back_forward_list_get_back_item (webkit_web_view_get_back_forward_list (view)) != page.place)
        webkit_web_view_go_back (view);                                                 // else a script leads forward
}

bool CBrowserHandler::isAllowedAddress (const std::string& address)
{
    if (address.starts_with ("software://"))
        refused ("an address that commands");
    else if (address.starts_with ("mailto:"))
    {
        if (may (Deed::letter))
            sys::openAddress (address);
    }
    else if (address.starts_with ("file:") && ! ownPages.contains (address))
        refused ("a file as a page");
    else
        return true;

    return false;
}

// One click of the user allows one thing that a page does outside itself.
bool CBrowserHandler::may (Deed deed)
{
    static constexpr const char* names[] { "a window that nobody asked for", "a letter that nobody asked for", "a print that nobody asked for",
                                           "a file that nobody asked for", "a question to somebody who is elsewhere", "a permission" };
    const auto takeClick = [this] { return std::exchange (visit.clickedAt, 0); };
    bool isAllowed = false;

    switch (deed)
    {
        case Deed::window:
        case Deed::letter:
        case Deed::print:      isAllowed = g_get_monotonic_time() - takeClick() < clickLimit && hasKeys(); break;
        case Deed::file:       isAllowed = ! page.hasStrangers || takeClick() != 0; break;
        case Deed::dialog:     isAllowed = hasKeys(); break;                            // else it would take them, in the middle of a password
        case Deed::clipboard:  isAllowed = ! page.hasStrangers; break;
    }

    if (! isAllowed)
        refused (names[int (deed)]);

    return isAllowed;
}

void CBrowserHandler::meet (const std::string& address)
{
    if (! ownPages.contains (address))
        page.hasStrangers = hadStrangers = true;
}

void CBrowserHandler::askForPopup (const std::string& address)
{
    if (may (Deed::window))
        SendToParent ("software://toPopupWindow/" + address);
}

// A field that has just got the keys may not have used it, nor does a full one: even so it is not the terminal's. Nor is it where a
// password is asked for, also in a frame: the search would show it.
static constexpr const char* isForPage = "document.activeElement?.matches (':read-write') === true"
    " || (function asks (page) { return [...page?.querySelectorAll ('[type=password], iframe, frame') ?? []].some (part =>"
    "     part.getClientRects().length > 0 && (part.type === 'password' || asks (part.contentDocument))); }) (document)";

void CBrowserHandler::offerLetter (char letter)
{
    struct Offer { CBrowserHandler& self; char letter; };
    webkit_web_view_evaluate_javascript (view, isForPage, -1, nullptr, nullptr, nullptr,
        [] (GObject* source, GAsyncResult* result, gpointer data)
        {
            const std::unique_ptr<Offer> offer (static_cast<Offer*> (data));
            auto* answer = webkit_web_view_evaluate_javascript_finish (WEBKIT_WEB_VIEW (source), result, nullptr);

            if (answer == nullptr || ! jsc_value_to_boolean (answer))
                offer->self.giveFocusBack (std::string ("=") + offer->letter);

            g_clear_object (&answer);
        }, new Offer { *this, letter });
}

// Letters, digits and the terminal's function keys are meant for the terminal: it gets the focus and the key.
bool CBrowserHandler::keyPressed (GdkEventKey* event)
{
    const auto key = event->keyval;

    if (key == GDK_KEY_Escape)
    {
        SendFocusBack();
        return true;
    }

    if (const auto held = event->state & (GDK_CONTROL_MASK | GDK_MOD1_MASK); held != 0)
    {
        if (held != GDK_CONTROL_MASK || gdk_keyval_to_lower (key) != GDK_KEY_z)
            return false;

        // The toolkit's text fields have no such command: the engine learns of it here.
        webkit_web_view_execute_editing_command (view, (event->state & GDK_SHIFT_MASK) != 0 ? WEBKIT_EDITING_COMMAND_REDO : WEBKIT_EDITING_COMMAND_UNDO);
        return true;
    }

    const auto letter = gdk_keyval_to_unicode (key);
    const bool isText = (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9');

    if (! isText && key != GDK_KEY_F1 && key != GDK_KEY_F2 && key != GDK_KEY_F5)
        return false;

    if (! isText)
        giveFocusBack (std::string ("=") + gdk_keyval_name (key));
    else if (page.isShown)                                                              // else it may be for the next page: a password
        offerLetter (char (letter));

    return true;
}

// By a frame of others: the page around it learns nothing of it.
bool CBrowserHandler::isStrangers (WebKitDownload* download) const
{
    auto* request = webkit_download_get_request (download);
    const std::string address = webkit_uri_request_get_uri (request);
    const auto origin = address.starts_with ("blob:") ? address.substr (5) : askerOf (request);
    return ! origin.empty() && ! origin.starts_with ("file:") && ! ownPages.contains (origin);
}

void CBrowserHandler::startDownload (WebKitDownload* download)
{
    if (! may (Deed::file))
        return webkit_download_cancel (download);

    if (page.hasStrangers)
        connect (download, "received-data", this, [] (WebKitDownload* d, guint64, gpointer self)
        {
            if (webkit_download_get_received_data_length (d) <= largestFile)
                return;

            webkit_download_cancel (d);
            of (self).refused ("a file without end");
        });

    connect (download, "decide-destination", this, [] (WebKitDownload* d, gchar* name, gpointer self) -> gboolean
    {
        const auto folder = of (self).browserFolder / "download";
        sys::makeFolder (folder);
        const std::unique_ptr<char, decltype (&g_free)> address (g_filename_to_uri (freeDownloadName (folder, name).c_str(), nullptr, nullptr), &g_free);
        webkit_download_set_destination (d, address.get());
        return TRUE;
    });

    connect (download, "finished", this, [] (WebKitDownload* d, gpointer self)
    {
        const auto* address = webkit_download_get_destination (d);
        const std::unique_ptr<char, decltype (&g_free)> file (address != nullptr ? g_filename_from_uri (address, nullptr, nullptr) : nullptr, &g_free);

        std::error_code error;

        if (file == nullptr || ! fs::exists (file.get(), error))                               // a failed one finishes too
            return;

        fs::permissions (file.get(), fs::perms::owner_exec | fs::perms::group_exec | fs::perms::others_exec, fs::perm_options::remove, error);

        if (! of (self).isStrangers (d))
            of (self).sendToPage ({ "downloadComplete", fs::path (file.get()).filename().string() });
    });
}

// From the bridge beside the page: a call of the page, or something that was refused there.
void CBrowserHandler::takeMessage (WebKitUserMessage* message)
{
    const std::string name = webkit_user_message_get_name (message);
    const std::unique_ptr<const char*, decltype (&g_free)> texts (g_variant_get_strv (webkit_user_message_get_parameters (message), nullptr), &g_free);
    const char* const* text = texts.get();

    if (text == nullptr || *text == nullptr)
        return;

    if (name == "refused")
        return refused (*text);

    if (name == "wish")
        return wayOut.pageTells (*text);

    auto report = "messageId=" + std::string (*text) + "@;";

    while (*++text != nullptr)
        report += std::string (*text) + ";";

    SendToParent (report);
}
