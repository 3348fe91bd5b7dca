#pragma once

#include <string>

// Pinyin initials of a name, at most 7: "招商银行" gives "ZSYH". The keyboard search finds formulas by them.
std::string pinyinInitials (const std::string& name);
