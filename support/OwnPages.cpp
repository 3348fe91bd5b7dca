/*
 * Decides whether an address is one of the program's own. An http or https address has to agree
 * with the service in scheme, host and port, and a file address has to lie in the html folder once
 * links are resolved. Other schemes and addresses that cannot be parsed are refused.
 */
#include "sys/OwnPages.h"

#include <glib.h>

#include <algorithm>
#include <memory>

namespace sys {

bool isInside (const std::filesystem::path& file, const std::filesystem::path& folder)
{
    std::error_code error, other;
    const auto whole = std::filesystem::weakly_canonical (file, error), base = std::filesystem::weakly_canonical (folder, other);
    // Compared part by part, not as text: "/a/bc" is not inside "/a/b", but a folder is inside
    // itself.
    return ! error && ! other && ! folder.empty()
        && std::mismatch (base.begin(), base.end(), whole.begin(), whole.end()).first == base.end();
}

using Characters = std::unique_ptr<char, decltype (&g_free)>;

std::string addressOf (const std::filesystem::path& file)
{
    const Characters address (g_filename_to_uri (file.c_str(), nullptr, nullptr), &g_free);
    return address != nullptr ? address.get() : "";
}

using Address = std::unique_ptr<GUri, decltype (&g_uri_unref)>;

static Address parse (const std::string& address)
{
    return { g_uri_parse (address.c_str(), GUriFlags (G_URI_FLAGS_PARSE_RELAXED | G_URI_FLAGS_ENCODED), nullptr), &g_uri_unref };
}

static int portOf (GUri* address)
{
    const int port = g_uri_get_port (address);
    return port != -1 ? port : g_str_equal (g_uri_get_scheme (address), "https") ? 443 : 80;
}

static bool isSameHost (GUri* a, GUri* b)
{
    const auto* first = g_uri_get_host (a);
    const auto* second = g_uri_get_host (b);
    // Schemes need no comparison without case, since GUri keeps them in lower case.
    return first != nullptr && second != nullptr && *first != 0 && g_ascii_strcasecmp (first, second) == 0
        && g_str_equal (g_uri_get_scheme (a), g_uri_get_scheme (b)) && portOf (a) == portOf (b);
}

bool OwnPages::contains (const std::string& address) const
{
    // Query and fragment are no part of a file's name, and a backslash in them does not change the
    // host.
    const auto end = address.find_first_of ("?#");
    const auto asked = parse (address);

    if (asked == nullptr || address.substr (0, end).find ('\\') != address.npos)         // the engine reads it as a slash: another host
        return false;

    const std::string scheme = g_uri_get_scheme (asked.get());

    if (scheme == "http" || scheme == "https")
    {
        const auto own = parse (service);
        return own != nullptr && isSameHost (asked.get(), own.get());
    }

    if (scheme != "file")
        return false;

    const Characters file (g_filename_from_uri (address.substr (0, end).c_str(), nullptr, nullptr), &g_free);
    return file != nullptr && isInside (file.get(), htmlFolder);
}

}
