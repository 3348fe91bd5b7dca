#pragma once

#include <string>
#include <string_view>

// Packs the compiled code of a formula for its file: LZSS with adaptive Huffman codes, as files have always held it.
namespace CodePacker {

std::string pack (std::string_view bytes);
std::string unpack (std::string_view packed);        // as far as the bytes go, 512,000 at most

}
