/*
 * Hands documents, addresses and folders to the desktop's own programs through GIO. Paths are
 * turned into absolute file URIs first, as the launcher takes nothing else. To show a file in its
 * folder, the file manager is asked over D-Bus, and the folder itself is opened if that fails.
 */
#include "sys/Open.h"

#include <gio/gio.h>

#include <algorithm>
#include <memory>

namespace sys {

// A char pointer picks the exact overload and g_free; a pointer to an object converts to gpointer
// and is unreferenced.
struct Release
{
    void operator() (gpointer object) const   { g_object_unref (object); }
    void operator() (char* text) const        { g_free (text); }
};

static bool launch (const char* address)
{
    const std::unique_ptr<GAppLaunchContext, Release> context (g_app_launch_context_new());
    g_app_launch_context_unsetenv (context.get(), "TZ");        // ours is China's; others live where the user does
    return g_app_info_launch_default_for_uri (address, context.get(), nullptr) != 0;
}

static std::unique_ptr<char, Release> addressOf (const std::filesystem::path& file)
{
    std::error_code error;
    // g_filename_to_uri gives null for a relative path; the callers test for null.
    const auto whole = std::filesystem::absolute (file, error);
    return std::unique_ptr<char, Release> (g_filename_to_uri (whole.c_str(), nullptr, nullptr));
}

bool openDocument (const std::filesystem::path& file)
{
    std::error_code error;
    const auto address = addressOf (file);
    return std::filesystem::exists (file, error) && address != nullptr && launch (address.get());
}

bool openAddress (const std::string& address)
{
    // Spaces and control characters are refused, bytes from 0x80 up pass.
    const bool printable = std::none_of (address.begin(), address.end(), [] (unsigned char c) { return c <= 0x20 || c == 0x7f; });
    const bool allowed = std::ranges::any_of (std::initializer_list<const char*> { "http://", "https://", "mailto:" },
        [&] (const char* scheme) { return g_ascii_strncasecmp (address.c_str(), scheme, std::char_traits<char>::length (scheme)) == 0; });
    return printable && allowed && launch (address.c_str());
}

static bool askFileManager (const char* address)
{
    const std::unique_ptr<GDBusConnection, Release> bus (g_bus_get_sync (G_BUS_TYPE_SESSION, nullptr, nullptr));
    if (bus == nullptr)
        return false;
    const char* addresses[] = { address, nullptr };
    // The call takes over the floating parameters, so only the answer is released here. It waits
    // at most three seconds.
    GVariant* answer = g_dbus_connection_call_sync (bus.get(), "org.freedesktop.FileManager1", "/org/freedesktop/FileManager1",
        "org.freedesktop.FileManager1", "ShowItems", g_variant_new ("(^ass)", addresses, ""), nullptr,
        G_DBUS_CALL_FLAGS_NONE, 3000, nullptr, nullptr);
    if (answer == nullptr)
        return false;
    g_variant_unref (answer);
    return true;
}

bool showInFolder (const std::filesystem::path& file)
{
    std::error_code error;
    const auto address = addressOf (file);
    return std::filesystem::exists (file, error) && address != nullptr
        && (askFileManager (address.get()) || openDocument (std::filesystem::absolute (file, error).parent_path()));
}

}
