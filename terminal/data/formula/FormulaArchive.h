#pragma once

// The bytes of the formula files: a binary archive with its usual heading, little-endian, texts behind their length.
// A reader never reads past the end, whatever the bytes say.

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

class FormulaWriter
{
public:
    FormulaWriter();                                 // begins with the heading

    template <typename Number>
    void number (Number value)
    {
        static_assert (std::is_arithmetic_v<Number>);
        bytes.append (reinterpret_cast<const char*> (&value), sizeof (value));
    }
    void text (std::string_view);
    void raw (std::string_view part)                 { bytes.append (part); }

    const std::string& getBytes() const              { return bytes; }

private:
    std::string bytes;
};

class FormulaReader
{
public:
    explicit FormulaReader (std::string_view);       // fails at once without the heading

    template <typename Number>
    Number number()
    {
        Number value {};
        const auto part = raw (sizeof (value));
        if (part.size() == sizeof (value))
            std::char_traits<char>::copy (reinterpret_cast<char*> (&value), part.data(), sizeof (value));
        return value;
    }
    std::string text();
    std::string_view raw (size_t size);              // empty where it is not there
    int count (size_t smallestItem);                 // a stored number of items that can still follow, else the reader fails

    bool isGood() const                              { return good; }
    void fail()                                      { good = false; }

private:
    std::string_view rest;
    bool good = true;
};
