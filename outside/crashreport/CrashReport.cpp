/*
 * Keeps a crashing program alive just long enough to write one text file with the head, the signal
 * number and the call stack, then lets it end by the same signal. watchCrashes fills the static
 * buffers and installs onCrash; onCrash lets one thread run writeReport, which builds its file
 * name and numbers with append and sends its texts through put. stopWatchingCrashes puts back the
 * handlers kept in earlier.
 */
#include "crashreport/CrashReport.h"

#include <execinfo.h>
#include <fcntl.h>
#include <signal.h>
#include <string.h>
#include <time.h>
#include <unistd.h>

#include <atomic>

#include "sys/Files.h"
#include "sys/Writer.h"

namespace sys {

// In a handler only plain system calls are safe: everything it needs is made ready beforehand.

static constexpr int signals[] = { SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT };
static struct sigaction earlier[std::size (signals)];
static char place[1024], opening[4096];
static char ownStack[65536];
static std::atomic<pid_t> writer { 0 };
static bool watching = false;

// Digits come out lowest first, so 305 is held as 5, 0, 3 and copied backwards. Needs a number of
// zero or more, and leaves the ending zero to the caller.
static void append (char*& end, long number)
{
    char digits[24];
    int count = 0;
    do { digits[count++] = static_cast<char> ('0' + number % 10); } while ((number /= 10) > 0);
    while (count > 0)
        *end++ = digits[--count];
}

static void put (int file, const char* text)
{
    for (std::size_t left = strlen (text); left > 0;)
    {
        const auto written = ::write (file, text, left);
        if (written <= 0)
            return;
        text += written;
        left -= static_cast<std::size_t> (written);
    }
}

static void writeReport (int signal)
{
    timespec now {};
    clock_gettime (CLOCK_REALTIME, &now);
    char name[sizeof place + 64];
    char* end = stpcpy (name, place);
    append (end, now.tv_sec);
    *end++ = '-';
    append (end, getpid());
    strcpy (end, ".txt");
    const int file = ::open (name, O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (file < 0)
        return;
    char number[24];
    end = number;
    append (end, signal);
    strcpy (end, "\n");
    put (file, opening);
    put (file, "\nsignal ");
    put (file, number);
    void* calls[64];
    backtrace_symbols_fd (calls, backtrace (calls, 64), file);
    ::close (file);
}

// The first thread to get here puts its id into writer. If it crashes again inside writeReport,
// nobody then holds its own id and it goes straight on to the end.
static void onCrash (int signal)
{
    pid_t nobody = 0;
    if (writer.compare_exchange_strong (nobody, gettid()))
        writeReport (signal);
    else if (nobody != gettid())
        for (;;)                                        // another thread writes its report and then ends the program
            ::pause();
    for (int i = 0; i < 100 && isWriting(); ++i)        // what the user saved a moment ago
        ::usleep (10000);
    ::signal (signal, SIG_DFL);
    ::raise (signal);
}

bool watchCrashes (const std::filesystem::path& folder, const std::string& head)
{
    std::error_code error;
    makeFolder (folder);
    const auto start = (std::filesystem::absolute (folder, error) / "crash-").string();
    // A second call must not get as far as sigaction: earlier would then hold onCrash itself.
    if (watching || ! std::filesystem::is_directory (folder, error) || start.size() >= sizeof place)
        return false;
    strcpy (place, start.c_str());
    opening[head.copy (opening, sizeof opening - 1)] = 0;

    void* first[1];
    backtrace (first, 1);                               // loads its library now, not in the handler
    // Lets the handler run even when the thread's own stack is used up.
    const stack_t stack { ownStack, 0, sizeof ownStack };
    sigaltstack (&stack, nullptr);
    struct sigaction action {};
    action.sa_handler = onCrash;
    action.sa_flags = SA_ONSTACK;
    sigfillset (&action.sa_mask);
    for (std::size_t i = 0; i < std::size (signals); ++i)
        sigaction (signals[i], &action, &earlier[i]);
    return watching = true;
}

void stopWatchingCrashes()
{
    for (std::size_t i = 0; watching && i < std::size (signals); ++i)
        sigaction (signals[i], &earlier[i], nullptr);
    watching = false;
}

}
