#pragma once

// Colours that are the same in every theme, as 0xaarrggbb. Those that change with it have names in Colours.h.

#include <cstdint>

namespace palette {

constexpr std::uint32_t blue = 0xff3b7eee;          // what can be pressed, and what is chosen

}
