#pragma once

// While it lives, no file of this process can grow beyond `bytes`, as on a full disk.

#include <signal.h>
#include <sys/resource.h>

namespace test {

struct FullDisk
{
    explicit FullDisk (rlim_t bytes = 0)
    {
        signal (SIGXFSZ, SIG_IGN);
        getrlimit (RLIMIT_FSIZE, &before);
        const rlimit small { bytes, before.rlim_max };
        setrlimit (RLIMIT_FSIZE, &small);
    }
    ~FullDisk()  { setrlimit (RLIMIT_FSIZE, &before); }
    rlimit before {};
};

}
