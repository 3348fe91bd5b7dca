#include "ServiceFilter.h"

#include <memory>

using Text = std::unique_ptr<char, decltype (&g_free)>;

// The engine writes addresses without the usual port.
static std::string rulesFor (GUri* service)
{
    const Text pattern (g_regex_escape_string (g_uri_get_host (service), -1), &g_free), host (g_strescape (pattern.get(), nullptr), &g_free);
    const std::string scheme = g_uri_get_scheme (service);
    const int port = g_uri_get_port (service);
    const auto ownPort = port == -1 || port == (scheme == "https" ? 443 : 80) ? std::string() : std::string (":") + std::to_string (port);

    // The frames in an own page that have no address may be its own: their requests have been looked at, but for sockets.
    return R"([{"action": {"type": "block"}, "trigger": {"resource-type": ["websocket", "fetch", "script", "other"],)"
           R"("url-filter": "^[a-z]+://([^/]*@)?)" + std::string (host.get()) + R"([:/]",)"
           R"("unless-frame-url": ["^)" + scheme + "://" + host.get() + ownPort + R"(/", "^file:"]}},)"
           R"({"action": {"type": "ignore-previous-rules"}, "trigger": {"resource-type": ["fetch", "script", "other"],)"
           R"("url-filter": ".*", "if-frame-url": ["^about:"]}}])";
}

ServiceFilter::ServiceFilter (WebKitUserContentManager* contentManager, const std::string& service, const std::filesystem::path& folder) : manager (contentManager)
{
    const std::unique_ptr<GUri, decltype (&g_uri_unref)> address (g_uri_parse (service.c_str(), G_URI_FLAGS_PARSE_RELAXED, nullptr), &g_uri_unref);

    if (address == nullptr || ! service.starts_with ("http"))
        return;

    const auto rules = rulesFor (address.get());
    const std::unique_ptr<GBytes, decltype (&g_bytes_unref)> source (g_bytes_new (rules.data(), rules.size()), &g_bytes_unref);
    auto* store = webkit_user_content_filter_store_new (folder.c_str());
    struct Answer { WebKitUserContentFilter* filter = nullptr; bool hasCome = false; } answer;

    webkit_user_content_filter_store_save (store, "service", source.get(), nullptr, [] (GObject* from, GAsyncResult* result, gpointer data)
    {
        *static_cast<Answer*> (data) = { webkit_user_content_filter_store_save_finish (WEBKIT_USER_CONTENT_FILTER_STORE (from), result, nullptr), true };
    }, &answer);

    while (! answer.hasCome)                                    // no page comes before it
        g_main_context_iteration (nullptr, TRUE);

    filter = answer.filter;
    g_object_unref (store);
}

bool ServiceFilter::turn (bool on)
{
    if (filter != nullptr)
        (on ? webkit_user_content_manager_add_filter : webkit_user_content_manager_remove_filter) (manager, filter);

    return ! on || filter != nullptr;
}
