#pragma once

// A ZIP archive in memory: its entries, and what each holds, checked against size and checksum. Any thread.

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Archive
{
public:
    struct Entry
    {
        std::string name;                       // UTF-8, with "/"; a folder's ends with one
        std::uint32_t mode = 0;                 // as a Unix system wrote it; 0: another system did
        std::uint32_t size = 0, packedSize = 0, checksum = 0, offset = 0;
        int method = 0;

        bool isFolder() const                   { return name.ends_with ('/'); }
        bool isLink() const                     { return (mode & 0170000) == 0120000; }
    };

    explicit Archive (std::string_view bytes);  // they must stay
    const std::vector<Entry>& getEntries() const                { return entries; }       // none: it cannot be read

    // Piece by piece; false: damaged, or `write` said no.
    bool extract (const Entry&, const std::function<bool (std::string_view)>& write) const;
    std::optional<std::string> read (std::string_view name) const;          // none: not there, or damaged

private:
    bool readEntries();

    const std::string_view bytes;
    std::vector<Entry> entries;
};
