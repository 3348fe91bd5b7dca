#pragma once

#include <string_view>

namespace sys {

bool isNewer (std::string_view version, std::string_view other);       // by the number behind the last dot

}
