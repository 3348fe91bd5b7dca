#pragma once

// Room for the series of one run. Buffers are counted by their users, taken again as soon as nobody needs them, and kept
// from run to run, so that a run allocates nothing once it has run before. Used by one thread.

#include <memory>
#include <vector>

class SeriesPool
{
public:
    struct Buffer
    {
        std::unique_ptr<double[]> data;
        int users = 0;
    };

    explicit SeriesPool (long long byteLimit) : limit (byteLimit) {}

    void start (int bars);                           // everything free, every buffer long enough
    Buffer* take();                                  // one user; throws std::bad_alloc past the limit
    void add (Buffer* buffer)                        { if (buffer != nullptr) ++buffer->users; }
    void drop (Buffer* buffer)
    {
        if (buffer != nullptr && --buffer->users == 0)
            unused.push_back (buffer);
    }

private:
    long long limit;
    int capacity = 0;
    std::vector<std::unique_ptr<Buffer>> buffers;
    std::vector<Buffer*> unused;                     // the one dropped last is taken first: it is still in the cache
};
