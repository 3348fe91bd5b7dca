// In front of the system's own functions: a file system without locks that cannot refuse to replace a file, as some network homes are.

#include <cerrno>
#include <cstdio>
#include <sys/file.h>

extern "C" int flock (int, int) noexcept
{
    errno = ENOLCK;
    return -1;
}

extern "C" int renameat2 (int fromFolder, const char* from, int toFolder, const char* to, unsigned flags) noexcept
{
    errno = EINVAL;
    return flags != 0 ? -1 : renameat (fromFolder, from, toFolder, to);
}
