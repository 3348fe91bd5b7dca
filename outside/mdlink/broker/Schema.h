#pragma once

// The trade protocol as the broker knows it: one table of messages, and a small coder that reads it. It shares nothing
// with the program's own classes, so that each tests the other.

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace mdlink::services::broker {

using Value = std::variant<std::string, double, std::int64_t>;
using Values = std::map<std::string, Value>;            // what is not named stays off the wire

struct Field { std::string name; char type; };          // s text, d double, i 32-bit, l 64-bit whole number

struct Message
{
    std::uint32_t id;
    std::vector<Field> request, answer;                 // numbered from 2: 1 is the head, or the outcome
    std::string list;                                   // field 2 of the answer is a list of `row`
    std::vector<Field> row;                             // numbered from 1
};

struct Answer
{
    std::string errorCode = "0", errorMsg;
    Values fields;
    std::vector<Values> rows;
};

const Message* findMessage (std::uint32_t id);

// Fields of the head as "head.operatorCode". None: the body does not parse.
std::optional<std::map<std::string, std::string>> decodeRequest (const Message&, std::string_view body);
std::string encodeAnswer (const Message&, const Answer&, const std::string& requestId);

}
