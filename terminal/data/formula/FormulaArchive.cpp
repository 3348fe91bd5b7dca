/*
 * Writes and reads formula data as one run of raw bytes. The reader has to ask for the same fields
 * in the same order; after one failed read every later one fails too, so a caller can read a whole
 * record and ask isGood() once at its end.
 */
#include "data/formula/FormulaArchive.h"

namespace {

constexpr std::string_view signature = "serialization::archive";
constexpr std::uint16_t archiveVersion = 17;

}

FormulaWriter::FormulaWriter()
{
    text (signature);
    number (archiveVersion);
    for (const std::uint8_t size : { 4, 4, 4, 8 })   // of int, long, float and double
        number (size);
    number (std::int32_t (1));                       // tells the order of bytes
}

void FormulaWriter::text (std::string_view value)
{
    number (std::int32_t (value.size()));
    bytes.append (value);
}

FormulaReader::FormulaReader (std::string_view bytes)
    : rest (bytes)
{
    good = text() == signature;
    raw (sizeof (archiveVersion) + 4 + sizeof (std::int32_t));
}

std::string_view FormulaReader::raw (size_t size)
{
    if (! good || size > rest.size())
    {
        good = false;
        return {};
    }
    const auto part = rest.substr (0, size);
    rest.remove_prefix (size);
    return part;
}

std::string FormulaReader::text()
{
    // A negative length turns into a huge one, -1 into 4294967295, which raw() refuses.
    return std::string (raw (size_t (std::uint32_t (number<std::int32_t>()))));
}

int FormulaReader::count (size_t smallestItem)
{
    const auto items = number<std::int32_t>();
    if (items < 0 || size_t (items) * smallestItem > rest.size())
        good = false;
    // After a failure the count is 0, so loops over the items don't start.
    return good ? items : 0;
}
