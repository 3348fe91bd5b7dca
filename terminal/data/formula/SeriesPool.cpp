/*
 * Readies the pool for a run and hands out its buffers. start must come before the first take, as
 * it sets the length of new buffers, and it ends the use of those handed out earlier. Buffers are
 * not cleared.
 */
#include "data/formula/SeriesPool.h"

#include <new>

void SeriesPool::start (int bars)
{
    constexpr size_t keptBytes = 32 << 20;           // one unusual formula must not hold its room for ever
    if (bars > capacity || buffers.size() * size_t (capacity) * sizeof (double) > keptBytes)
    {
        buffers.clear();
        // For 1000 bars this gives room for 1126.
        capacity = bars > capacity ? bars + bars / 8 + 1 : bars;      // a series grows by a bar at a time
    }

    unused.clear();
    for (const auto& buffer : buffers)
    {
        buffer->users = 0;
        unused.push_back (buffer.get());
    }
}

SeriesPool::Buffer* SeriesPool::take()
{
    if (unused.empty())
    {
        if ((long long) (buffers.size() + 1) * capacity * (long long) sizeof (double) > limit)
            throw std::bad_alloc();
        auto made = std::make_unique<Buffer>();
        made->data.reset (new double[size_t (capacity > 0 ? capacity : 1)]);
        // With a place for each buffer, drop can push without allocating.
        unused.reserve (buffers.size() + 1);
        unused.push_back (made.get());
        buffers.push_back (std::move (made));
    }

    auto* buffer = unused.back();
    unused.pop_back();
    buffer->users = 1;
    return buffer;
}
