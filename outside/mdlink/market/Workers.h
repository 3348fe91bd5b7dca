#pragma once

// A loop over many equal pieces of work, spread over the machine's cores. Returns when all are done. An exception ends it, and
// comes out of it.

#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
#include <system_error>
#include <thread>
#include <vector>

namespace mdlink::market {

// begin: makes what a thread keeps for itself; end: takes it, one thread at a time.
template <class Begin, class Work, class End> void inParallel (int count, int piece, const Begin& begin, const Work& work, const End& end)
{
    std::atomic<int> next { 0 };
    std::mutex ending;
    std::exception_ptr failure;
    const auto run = [&]
    {
        try
        {
            auto own = begin();
            for (int first; (first = next.fetch_add (piece)) < count;)
                for (int i = first; i < std::min (count, first + piece); ++i)
                    work (i, own);
            const std::lock_guard lock (ending);
            end (own);
        }
        catch (...)
        {
            next = count;
            const std::lock_guard lock (ending);
            failure = std::current_exception();
        }
    };
    const int helpers = std::min (int (std::thread::hardware_concurrency()), count / piece) - 1;
    std::vector<std::thread> threads;
    try
    {
        for (int i = 0; i < helpers; ++i)
            threads.emplace_back (run);
    }
    catch (const std::system_error&) {}                        // the system gives no more of them: the others do it all
    run();
    for (auto& thread : threads)
        thread.join();
    if (failure != nullptr)
        std::rethrow_exception (failure);
}

template <class Work> void inParallel (int count, int piece, const Work& work)
{
    inParallel (count, piece, [] { return 0; }, [&] (int i, int) { work (i); }, [] (int) {});
}

}
