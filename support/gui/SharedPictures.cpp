// The framework shares the pictures of its windows with the display: made so that every user of the machine could read them, and
// left behind when the program is killed. It calls these two in place of the system's: the owner's alone, and gone with the last
// program that uses them.

#include <sys/shm.h>
#include <sys/syscall.h>
#include <unistd.h>

#define OWN extern "C" __attribute__ ((visibility ("hidden")))

OWN int shmget (key_t key, size_t size, int flags) noexcept
{
    return int (::syscall (SYS_shmget, key, size, (flags & ~0777) | 0600));
}

OWN void* shmat (int id, const void* address, int flags) noexcept
{
    auto* const memory = reinterpret_cast<void*> (::syscall (SYS_shmat, id, address, flags));
    if (memory != reinterpret_cast<void*> (-1))
        ::shmctl (id, IPC_RMID, nullptr);                   // the display can still join in
    return memory;
}
