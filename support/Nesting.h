#pragma once

// Parsers call themselves for every level of a text: a megabyte of "[" would take the program down. Asked before them.

#include <string_view>

namespace sys {

bool isJsonTooDeep (std::string_view);
bool isXmlTooDeep (std::string_view);

}
