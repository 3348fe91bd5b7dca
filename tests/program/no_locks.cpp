// In front of the system's own function: a file system without locks, as some network homes are.

#include <cerrno>
#include <sys/file.h>

extern "C" int flock (int, int) noexcept
{
    errno = ENOLCK;
    return -1;
}
