#pragma once

// Memory for large tables that are filled at once: in pages of 2 MB, where the system has them. Touching as much in small ones
// takes longer than filling it.

#include <sys/mman.h>

#include <cstddef>
#include <cstdlib>
#include <new>

namespace mdlink::market {

template <class T> struct BigPages
{
    using value_type = T;

    BigPages () = default;
    template <class U> BigPages (const BigPages<U>&)  {}

    T* allocate (std::size_t count)
    {
        constexpr std::size_t page = 2 << 20;
        const auto size = (count * sizeof (T) + page - 1) / page * page;
        void* memory = std::aligned_alloc (page, size);
        if (memory == nullptr)
            throw std::bad_alloc();
        madvise (memory, size, MADV_HUGEPAGE);
        return static_cast<T*> (memory);
    }
    void deallocate (T* memory, std::size_t)  { std::free (memory); }

    bool operator== (const BigPages&) const = default;
};

}
