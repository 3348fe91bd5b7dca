#pragma once

// A loop over many equal pieces of work, spread over the machine's cores. Returns when all are done.

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace mdlink::market {

template <class Work> void inParallel (int count, int piece, const Work& work)
{
    std::atomic<int> next { 0 };
    const auto run = [&]
    {
        for (int first; (first = next.fetch_add (piece)) < count;)
            for (int i = first; i < std::min (count, first + piece); ++i)
                work (i);
    };
    const int helpers = std::min (int (std::thread::hardware_concurrency()), count / piece) - 1;
    std::vector<std::thread> threads;
    for (int i = 0; i < helpers; ++i)
        threads.emplace_back (run);
    run();
    for (auto& thread : threads)
        thread.join();
}

}
