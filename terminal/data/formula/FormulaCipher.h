#pragma once

#include <optional>
#include <string>
#include <string_view>

// Hides texts of formula files from a casual reader. The key stands in the same file: it protects nothing.
namespace formula_cipher {

std::string makeKey (std::string_view block);
std::string hide (std::string_view plain, const std::string& key);
std::optional<std::string> show (std::string_view hidden, const std::string& key);     // none: damaged, or another key

}
