#pragma once

// Passwords: as they come over the wire, and as they are kept.

#include <string>

namespace mdlink::services::broker {

std::string decipher (const std::string& cipher, const std::string& key);       // both base64; "" when it cannot be
std::string newSalt();
std::string hashPassword (const std::string& password, const std::string& salt);

}
