#pragma once

// Packages for tests of updates: ZIP archives whose entries are stored as they are.

#include <zlib.h>

#include <string>
#include <vector>

namespace test {

struct PackageFile { std::string name, content; std::uint32_t mode = 0100644; };

inline std::string package (const std::vector<PackageFile>& files)
{
    const auto number = [] (std::string& to, std::uint32_t value, int size)
    {
        for (; --size >= 0; value >>= 8)
            to += char (value & 0xff);
    };
    std::string all, directory;
    for (auto& file : files)
    {
        const auto offset = std::uint32_t (all.size());
        std::string common;                                     // the fields that both headers have
        for (const int value : { 20, 0x800, 0, 0, 0 })
            number (common, std::uint32_t (value), 2);
        number (common, std::uint32_t (crc32 (0, reinterpret_cast<const Bytef*> (file.content.data()), uInt (file.content.size()))), 4);
        number (common, std::uint32_t (file.content.size()), 4);
        number (common, std::uint32_t (file.content.size()), 4);
        number (common, std::uint32_t (file.name.size()), 2);
        number (common, 0, 2);
        all += "PK\3\4" + common + file.name + file.content;
        directory += "PK\1\2";
        number (directory, 3 << 8 | 20, 2);
        directory += common;
        number (directory, 0, 2 + 2 + 2);
        number (directory, file.mode << 16, 4);
        number (directory, offset, 4);
        directory += file.name;
    }
    const auto start = std::uint32_t (all.size());
    all += directory + "PK\5\6";
    number (all, 0, 4);
    number (all, std::uint32_t (files.size()), 2);
    number (all, std::uint32_t (files.size()), 2);
    number (all, std::uint32_t (directory.size()), 4);
    number (all, start, 4);
    number (all, 0, 2);
    return all;
}

}
