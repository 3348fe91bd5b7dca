#include "data/formula/CodePacker.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

namespace CodePacker {
namespace {

constexpr int ringSize = 4096, longestMatch = 60, threshold = 2;
constexpr int symbols = 256 - threshold + longestMatch;      // 314: literals and match lengths
constexpr int nodes = symbols * 2 - 1, root = nodes - 1;
constexpr int highestFrequency = 0x8000;
constexpr size_t mostBytes = 512'000;

// The upper six bits of a distance have codes of 3 to 8 bits, in order of size.
struct DistanceCodes
{
    std::array<std::uint8_t, 64> length {}, code {};
    std::array<std::uint8_t, 256> valueOf {};

    DistanceCodes()
    {
        constexpr int counts[] = { 1, 3, 8, 12, 24, 16 };
        int value = 0, next = 0;
        for (int bits = 3; bits <= 8; ++bits)
            for (int i = 0; i < counts[bits - 3]; ++i, ++value)
            {
                length[size_t (value)] = std::uint8_t (bits);
                code[size_t (value)] = std::uint8_t (next);
                for (const int end = next + (1 << (8 - bits)); next < end; ++next)
                    valueOf[size_t (next)] = std::uint8_t (value);
            }
    }
};
const DistanceCodes distances;

// The Huffman tree that packer and unpacker grow alike: nodes in order of frequency, leaves refer to symbols.
class Tree
{
public:
    Tree()
    {
        for (int i = 0; i < symbols; ++i)
        {
            frequency[i] = 1;
            child[i] = i + nodes;
            parent[i + nodes] = i;
        }
        for (int i = 0, j = symbols; j <= root; i += 2, ++j)
        {
            frequency[j] = frequency[i] + frequency[i + 1];
            child[j] = i;
            parent[i] = parent[i + 1] = j;
        }
        frequency[nodes] = 0xffff;
        parent[root] = 0;
    }

    template <typename NextBit>
    int decode (NextBit&& nextBit)
    {
        int node = child[root];
        while (node < nodes)
            node = child[node + nextBit()];
        update (node - nodes);
        return node - nodes;
    }

    template <typename PutBit>
    void encode (int symbol, PutBit&& putBit)
    {
        std::vector<int> bits;
        for (int node = parent[symbol + nodes]; node != root; node = parent[node])
            bits.push_back (node & 1);
        std::for_each (bits.rbegin(), bits.rend(), putBit);
        update (symbol);
    }

private:
    void update (int symbol)
    {
        if (frequency[root] == highestFrequency)
            rebuild();

        int node = parent[symbol + nodes];
        do
        {
            const int count = ++frequency[node];
            int other = node + 1;
            if (count > frequency[other])            // out of order: changes places with the last smaller one
            {
                while (count > frequency[other + 1])
                    ++other;
                std::swap (frequency[node], frequency[other]);
                std::swap (child[node], child[other]);
                adopt (node);
                adopt (other);
                node = other;
            }
            node = parent[node];
        }
        while (node != 0);
    }

    void adopt (int node)
    {
        parent[child[node]] = node;
        if (child[node] < nodes)
            parent[child[node] + 1] = node;
    }

    void rebuild()                                   // with half the frequencies
    {
        int leaves = 0;
        for (int i = 0; i < nodes; ++i)
            if (child[i] >= nodes)
            {
                frequency[leaves] = (frequency[i] + 1) / 2;
                child[leaves++] = child[i];
            }
        for (int i = 0, j = symbols; j < nodes; i += 2, ++j)
        {
            const int sum = frequency[i] + frequency[i + 1];
            int place = j;
            for (; sum < frequency[place - 1]; --place)
            {
                frequency[place] = frequency[place - 1];
                child[place] = child[place - 1];
            }
            frequency[place] = sum;
            child[place] = i;
        }
        for (int i = 0; i < nodes; ++i)
            adopt (i);
    }

    int frequency[nodes + 1] {}, parent[nodes + symbols] {}, child[nodes] {};
};

class BitWriter
{
public:
    explicit BitWriter (std::string& target) : out (target) {}
    void put (int bit)
    {
        if (used == 0)
            out += char (0);
        if (bit != 0)
            out.back() = char (std::uint8_t (out.back()) | (0x80 >> used));
        used = (used + 1) % 8;
    }
    void put (int value, int bits)
    {
        for (int i = bits - 1; i >= 0; --i)
            put ((value >> i) & 1);
    }

private:
    std::string& out;
    int used = 0;
};

class BitReader
{
public:
    explicit BitReader (std::string_view source) : bytes (source) {}
    int next()
    {
        const size_t byte = at / 8;
        const int bit = byte < bytes.size() ? (std::uint8_t (bytes[byte]) >> (7 - at % 8)) & 1 : 0;
        ++at;
        return bit;
    }
    int next (int bits)
    {
        int value = 0;
        for (int i = 0; i < bits; ++i)
            value = value << 1 | next();
        return value;
    }
    bool finished() const        { return at >= bytes.size() * 8; }

private:
    std::string_view bytes;
    size_t at = 0;
};

// The longest earlier match, looked for among the last places where the same three bytes stood.
class Matcher
{
public:
    explicit Matcher (std::string_view source) : text (source), last (size_t (1) << hashBits, -1), before (source.size(), -1) {}

    struct Match { int length = 0, distance = 0; };

    Match find (int at) const
    {
        constexpr int tries = 64;
        Match best;
        const int end = std::min (longestMatch, int (text.size()) - at);
        if (end <= threshold)
            return best;
        for (int place = last[hash (at)], i = 0; place >= 0 && i < tries && at - place <= ringSize - longestMatch; place = before[size_t (place)], ++i)
        {
            int length = 0;
            while (length < end && text[size_t (place + length)] == text[size_t (at + length)])
                ++length;
            if (length > best.length)
                best = { length, at - place };
        }
        return best;
    }

    void add (int at)
    {
        if (at + threshold >= int (text.size()))
            return;
        auto& newest = last[hash (at)];
        before[size_t (at)] = newest;
        newest = at;
    }

private:
    static constexpr int hashBits = 12;
    size_t hash (int at) const
    {
        const auto byte = [&] (int i) { return unsigned (std::uint8_t (text[size_t (at + i)])); };
        return (byte (0) * 0x9E5u ^ byte (1) * 0x1F3u ^ byte (2)) & ((1u << hashBits) - 1);
    }

    std::string_view text;
    std::vector<int> last, before;
};

}

std::string pack (std::string_view bytes)
{
    std::string out;
    for (int i = 0; i < 4; ++i)
        out += char (bytes.size() >> (8 * i) & 0xff);

    Tree tree;
    BitWriter writer (out);
    Matcher matcher (bytes);
    const auto putBit = [&writer] (int bit) { writer.put (bit); };
    for (int at = 0; at < int (bytes.size());)
    {
        const auto match = matcher.find (at);
        const int length = match.length > threshold ? match.length : 1;
        if (length == 1)
            tree.encode (std::uint8_t (bytes[size_t (at)]), putBit);
        else
        {
            tree.encode (255 - threshold + length, putBit);
            const int distance = match.distance - 1;
            const auto upper = size_t (distance >> 6);
            writer.put (distances.code[upper] >> (8 - distances.length[upper]), distances.length[upper]);
            writer.put (distance & 0x3f, 6);
        }
        for (int i = 0; i < length; ++i)
            matcher.add (at++);
    }
    return out;
}

std::string unpack (std::string_view packed)
{
    std::string out;
    if (packed.size() < 4)
        return out;
    size_t length = 0;
    for (size_t i = 0; i < 4; ++i)
        length |= size_t (std::uint8_t (packed[i])) << (8 * i);
    length = std::min (length, mostBytes);

    Tree tree;
    BitReader reader (packed.substr (4));
    while (out.size() < length && ! reader.finished())
    {
        const int symbol = tree.decode ([&reader] { return reader.next(); });
        if (symbol < 256)
        {
            out += char (symbol);
            continue;
        }

        const int lead = reader.next (8), upper = distances.valueOf[size_t (lead)], bits = distances.length[size_t (upper)];
        const int rest = lead & ((1 << (8 - bits)) - 1);     // read with the code, belongs to what follows
        const int distance = ((upper << 6) | (((rest << (bits - 2)) | reader.next (bits - 2)) & 0x3f)) + 1;
        for (int i = symbol - 255 + threshold; i > 0 && out.size() < length; --i)
            out += out.size() < size_t (distance) ? ' ' : out[out.size() - size_t (distance)];      // blanks stand before the first byte
    }
    return out;
}

}
