/*
 * Reads a ZIP archive held in memory. The constructor lists the entries from the central
 * directory, and extract() unpacks one and checks its size and checksum. The archive keeps only a
 * view, so the bytes must outlive it.
 */
#include "install/Archive.h"

#include <zlib.h>

#include <algorithm>

#include "sys/Text.h"

// Little-endian; 0 beyond the end.
static std::uint32_t number (std::string_view bytes, std::size_t at, int size)
{
    std::uint32_t value = 0;
    // Goes from the highest byte down: 34 12 gives 0x1234.
    for (int i = size; --i >= 0;)
        value = value << 8 | (at + std::size_t (i) < bytes.size() ? static_cast<unsigned char> (bytes[at + std::size_t (i)]) : 0u);
    return value;
}

Archive::Archive (std::string_view b) : bytes (b)
{
    // One bad entry empties the whole list, so a damaged directory is never used in part.
    if (! readEntries())
        entries.clear();
}

bool Archive::readEntries()
{
    // The directory is found from its end record, which has at least 22 bytes and is searched from
    // the back.
    const auto end = bytes.rfind ("PK\5\6");
    if (end == bytes.npos || end + 22 > bytes.size())
        return false;

    const auto count = number (bytes, end + 10, 2);
    std::size_t at = number (bytes, end + 16, 4);
    for (std::uint32_t i = 0; i < count; ++i)
    {
        // 46 is the fixed part of a directory entry; it and the variable part after it must lie
        // before the end record.
        if (at + 46 > end || bytes.substr (at, 4) != "PK\1\2")
            return false;

        const auto nameSize = number (bytes, at + 28, 2), others = number (bytes, at + 30, 2) + number (bytes, at + 32, 2);
        if (at + 46 + nameSize + others > end)
            return false;

        Entry entry;
        const std::string name (bytes.substr (at + 46, nameSize));
        // Flag 0x800 marks a UTF-8 name; others are taken as GBK.
        entry.name = (number (bytes, at + 8, 2) & 0x800) != 0 ? name : sys::fromGbk (name);
        std::replace (entry.name.begin(), entry.name.end(), '\\', '/');
        // System 3 is Unix, the only one whose upper attribute bytes are read as a file mode.
        entry.mode = number (bytes, at + 5, 1) == 3 ? number (bytes, at + 40, 2) : 0;
        entry.method = int (number (bytes, at + 10, 2));
        entry.checksum = number (bytes, at + 16, 4);
        entry.packedSize = number (bytes, at + 20, 4);
        entry.size = number (bytes, at + 24, 4);
        entry.offset = number (bytes, at + 42, 4);
        entries.push_back (std::move (entry));
        at += 46 + nameSize + others;
    }
    return true;
}

bool Archive::extract (const Entry& entry, const std::function<bool (std::string_view)>& write) const
{
    const std::size_t header = entry.offset;
    // The local header has its own name and extra lengths, which may differ from those in the
    // directory.
    const auto start = header + 30 + number (bytes, header + 26, 2) + number (bytes, header + 28, 2);
    // substr throws for a start beyond the end, so the offset is limited first.
    if (bytes.substr (std::min (header, bytes.size()), 4) != "PK\3\4" || start + entry.packedSize > bytes.size())
        return false;

    const auto packed = bytes.substr (start, entry.packedSize);
    std::size_t written = 0;
    auto sum = crc32 (0, nullptr, 0);
    const auto take = [&] (std::string_view piece)
    {
        written += piece.size();
        sum = crc32 (sum, reinterpret_cast<const Bytef*> (piece.data()), uInt (piece.size()));
        // The size is checked before writing, so data that unpacks to more than the entry states
        // stops here.
        return written <= entry.size && write (piece);
    };

    if (entry.method == 0)
        return take (packed) && written == entry.size && sum == entry.checksum;
    if (entry.method != Z_DEFLATED)
        return false;

    z_stream stream {};
    // Negative window bits tell zlib that the data is raw deflate without a header.
    if (inflateInit2 (&stream, -MAX_WBITS) != Z_OK)
        return false;
    stream.next_in = reinterpret_cast<Bytef*> (const_cast<char*> (packed.data()));
    stream.avail_in = uInt (packed.size());

    std::string piece (1 << 16, '\0');
    int state = Z_OK;
    bool taken = true;
    // Data cut short gives a state other than Z_OK and so ends the loop too.
    while (state == Z_OK && taken)
    {
        stream.next_out = reinterpret_cast<Bytef*> (piece.data());
        stream.avail_out = uInt (piece.size());
        state = inflate (&stream, Z_NO_FLUSH);
        taken = take (std::string_view (piece).substr (0, piece.size() - stream.avail_out));
    }
    inflateEnd (&stream);
    // Known only after the pieces have gone to write, so on false the caller must discard what it
    // received, as read() does.
    return taken && state == Z_STREAM_END && written == entry.size && sum == entry.checksum;
}

std::optional<std::string> Archive::read (std::string_view name) const
{
    std::string content;
    // The name must match exactly, with "/" between folders; of duplicates the first counts.
    const auto entry = std::find_if (entries.begin(), entries.end(), [&] (auto& one) { return one.name == name; });
    const auto append = [&] (std::string_view piece) { content += piece; return true; };
    return entry != entries.end() && extract (*entry, append) ? std::optional (content) : std::nullopt;
}
