#include "ServiceCookies.h"

#include <memory>
#include <sstream>
#include <utility>

#include "sys/Files.h"

using Cookie = std::unique_ptr<SoupCookie, decltype (&soup_cookie_free)>;

static constexpr const char* markDomain = "terminal.invalid";   // nobody's: only to know the engine's process again
static constexpr int mostOfStrangers = 1000;
static constexpr const char* format = "(ssssxbbis)";            // the last one: the run in which a cookie without an end was made

static std::string textOf (SoupCookie* cookie, const std::string& run)
{
    auto* end = soup_cookie_get_expires (cookie);
    auto* whole = g_variant_ref_sink (g_variant_new (format, soup_cookie_get_name (cookie), soup_cookie_get_value (cookie), soup_cookie_get_domain (cookie),
                                                     soup_cookie_get_path (cookie), end != nullptr ? g_date_time_to_unix (end) : gint64 (0),
                                                     soup_cookie_get_secure (cookie), soup_cookie_get_http_only (cookie),
                                                     int (soup_cookie_get_same_site_policy (cookie)), end != nullptr ? "" : run.c_str()));
    const std::unique_ptr<char, decltype (&g_free)> text (g_variant_print (whole, FALSE), &g_free);
    g_variant_unref (whole);
    return text.get();
}

// None: damaged, past its end, or its run of the terminal has ended.
static Cookie cookieOf (const std::string& text, const std::string& run)
{
    Cookie cookie (nullptr, &soup_cookie_free);
    auto* whole = g_variant_parse (G_VARIANT_TYPE (format), text.c_str(), nullptr, nullptr, nullptr);

    if (whole == nullptr)
        return cookie;

    const char *name, *value, *domain, *path, *madeIn;
    gint64 end;
    gboolean isSecure, isHttpOnly;
    int sameSite;
    g_variant_get (whole, "(&s&s&s&sxbbi&s)", &name, &value, &domain, &path, &end, &isSecure, &isHttpOnly, &sameSite, &madeIn);

    if (end != 0 ? end > g_get_real_time() / G_USEC_PER_SEC : madeIn == run)
    {
        cookie.reset (soup_cookie_new (name, value, domain, path, -1));
        soup_cookie_set_secure (cookie.get(), isSecure);
        soup_cookie_set_http_only (cookie.get(), isHttpOnly);
        soup_cookie_set_same_site_policy (cookie.get(), SoupSameSitePolicy (sameSite));

        if (end != 0)
        {
            auto* time = g_date_time_new_from_unix_utc (end);
            soup_cookie_set_expires (cookie.get(), time);
            g_date_time_unref (time);
        }
    }

    g_variant_unref (whole);
    return cookie;
}

static std::string keyOf (SoupCookie* cookie)
{
    return std::string (soup_cookie_get_name (cookie)) + '\n' + soup_cookie_get_domain (cookie) + '\n' + soup_cookie_get_path (cookie);
}

static std::string hostOf (const std::string& service)
{
    const std::unique_ptr<GUri, decltype (&g_uri_unref)> address (g_uri_parse (service.c_str(), G_URI_FLAGS_PARSE_RELAXED, nullptr), &g_uri_unref);
    const auto* host = address != nullptr && service.starts_with ("http") ? g_uri_get_host (address.get()) : nullptr;
    return host != nullptr ? host : "";
}

// Hands each key over whose text differs, with the new text; without one where it has gone.
template <typename Map, typename Take>
static void compare (const Map& before, const Map& after, Take take)
{
    for (auto& [key, text] : before)
        if (! after.contains (key))
            take (key, text, false);

    for (auto& [key, text] : after)
        if (const auto old = before.find (key); old == before.end() || old->second != text)
            take (key, text, true);
}

ServiceCookies::ServiceCookies (WebKitWebsiteDataManager* all, const std::string& service, const std::filesystem::path& path, const std::string& currentRun)
    : data (all), manager (webkit_website_data_manager_get_cookie_manager (all)), file (path), run (currentRun), host (hostOf (service))
{
    if (! host.empty())
        g_signal_connect (manager, "changed", G_CALLBACK (+[] (WebKitCookieManager*, gpointer self) { static_cast<ServiceCookies*> (self)->share ([] {}); }), this);
}

void ServiceCookies::enter (const std::string& name)
{
    if (host.empty())
        return;

    user = name;
    emptying = std::make_unique<SharedFileLock> (file);
    auto* watched = g_file_new_for_path (file.c_str());

    if (auto* monitor = g_file_monitor_file (watched, G_FILE_MONITOR_NONE, nullptr, nullptr))
        g_signal_connect_swapped (monitor, "changed", G_CALLBACK (+[] (ServiceCookies* self) { self->share ([] {}); }), this);

    g_object_unref (watched);

    if (read())
        return emptying.reset();

    isAsking = true;                                            // pages wait
    webkit_website_data_manager_fetch (data, WEBKIT_WEBSITE_DATA_ALL, nullptr, [] (GObject*, GAsyncResult* result, gpointer self)
    {
        auto& cookies = *static_cast<ServiceCookies*> (self);
        auto* sites = webkit_website_data_manager_fetch_finish (cookies.data, result, nullptr);
        cookies.emptyAll (sites);
        g_list_free_full (sites, [] (gpointer site) { webkit_website_data_unref (static_cast<WebKitWebsiteData*> (site)); });
    }, this);
}

void ServiceCookies::emptyAll (GList* sites)
{
    GList* ofService = nullptr;

    for (; sites != nullptr; sites = sites->next)               // each by the domain that its hosts share
        if (("." + host).ends_with (std::string (".") + webkit_website_data_get_name (static_cast<WebKitWebsiteData*> (sites->data))))
            ofService = g_list_prepend (ofService, sites->data);

    if (ofService == nullptr)
        return begin();

    webkit_website_data_manager_remove (data, WEBKIT_WEBSITE_DATA_ALL, ofService, nullptr, [] (GObject*, GAsyncResult*, gpointer self)
    {
        static_cast<ServiceCookies*> (self)->begin();
    }, this);
    g_list_free (ofService);
}

void ServiceCookies::begin()
{
    sys::replaceFile (file, user + "\n", 0600);
    emptying.reset();
    ask();
}

std::optional<ServiceCookies::Cookies> ServiceCookies::read() const
{
    Cookies cookies;
    std::istringstream lines (sys::readFile (file).value_or (""));
    std::string line;
    std::getline (lines, line);

    if (line != user)
        return {};

    while (std::getline (lines, line))
        if (const auto cookie = cookieOf (line, run))
            cookies[keyOf (cookie.get())] = line;

    return cookies;
}

void ServiceCookies::share (std::function<void()> done)
{
    if (host.empty())
        return done();

    waiting.push_back (std::move (done));

    if (! isAsking)
        ask();
}

// One question at a time: a page can change its cookies faster than the engine tells all of them.
void ServiceCookies::ask()
{
    isAsking = true;
    struct Question { ServiceCookies& self; std::vector<std::function<void()>> asked; };

    webkit_cookie_manager_get_all_cookies (manager, nullptr, [] (GObject* source, GAsyncResult* result, gpointer data)
    {
        const std::unique_ptr<Question> question (static_cast<Question*> (data));
        auto* all = webkit_cookie_manager_get_all_cookies_finish (WEBKIT_COOKIE_MANAGER (source), result, nullptr);
        question->self.takeAnswer (all, [asked = std::move (question->asked)] { for (auto& done : asked) done(); });
        g_list_free_full (all, [] (gpointer cookie) { soup_cookie_free (static_cast<SoupCookie*> (cookie)); });
    }, new Question { *this, std::exchange (waiting, {}) });
}

void ServiceCookies::takeAnswer (GList* all, std::function<void()> done)
{
    Cookies current;
    bool isMarked = false;
    int strangers = 0;

    for (; all != nullptr; all = all->next)
    {
        auto* cookie = static_cast<SoupCookie*> (all->data);

        if (soup_cookie_domain_matches (cookie, host.c_str()))
        {
            if (soup_cookie_get_same_site_policy (cookie) == SOUP_SAME_SITE_POLICY_NONE)       // also one that says nothing of it
            {
                soup_cookie_set_same_site_policy (cookie, SOUP_SAME_SITE_POLICY_LAX);          // strangers do not act as the user
                change (cookie, true, nullptr);
            }

            current[keyOf (cookie)] = textOf (cookie, run);
        }
        else if (g_str_equal (soup_cookie_get_domain (cookie), markDomain))
            isMarked = true;
        else if (++strangers > mostOfStrangers)
            change (cookie, false, nullptr);
    }

    if (! isMarked)                                             // its process is new: nobody has deleted what is missing there
    {
        known.clear();
        change (Cookie (soup_cookie_new ("mark", "1", markDomain, "/", -1), &soup_cookie_free).get(), true, nullptr);
    }

    takeOver (current, merge (current), std::move (done));
    isAsking = false;

    if (! waiting.empty())
        ask();
}

// The pages' changes into the file; what is there then. Unsaved ones are tried again with the next.
ServiceCookies::Cookies ServiceCookies::merge (const Cookies& current)
{
    const SharedFileLock lock (file);
    const auto kept = read();
    auto shared = kept.value_or (Cookies());

    if (! kept || current == known)
        return known = shared;

    compare (known, current, [&] (const std::string& key, const std::string& text, bool isThere)
    {
        if (isThere)
            shared[key] = text;
        else
            shared.erase (key);
    });
    auto content = user + "\n";

    for (auto& [key, text] : shared)
        content += text + "\n";

    if (sys::replaceFile (file, content, 0600))
        known = shared;

    return shared;
}

// Those of other programs to the engine.
void ServiceCookies::takeOver (const Cookies& current, const Cookies& shared, std::function<void()> done)
{
    const std::shared_ptr<void> untilDone (nullptr, [done = std::move (done)] (void*) { done(); });       // when the last answer has come
    compare (current, shared, [&] (auto&, const std::string& text, bool isThere) { change (cookieOf (text, run).get(), isThere, untilDone); });
}

void ServiceCookies::change (SoupCookie* cookie, bool isThere, const std::shared_ptr<void>& untilDone)
{
    if (cookie == nullptr)                                      // it has just come to its end
        return;

    (isThere ? webkit_cookie_manager_add_cookie : webkit_cookie_manager_delete_cookie) (manager, cookie, nullptr, [] (GObject*, GAsyncResult*, gpointer kept)
    {
        delete static_cast<std::shared_ptr<void>*> (kept);
    }, new std::shared_ptr<void> (untilDone));
}
