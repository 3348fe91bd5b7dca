#include "sys/Version.h"

#include <cstdlib>
#include <string>

namespace sys {

static long lastNumber (std::string_view version)
{
    for (const std::string_view dot : { ".", "．" })
        if (const auto at = version.rfind (dot); at != version.npos)
            return std::strtol (std::string (version.substr (at + dot.size())).c_str(), nullptr, 10);
    return -1;
}

bool isNewer (std::string_view version, std::string_view other)
{
    return lastNumber (version) > lastNumber (other);
}

}
