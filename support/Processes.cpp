/*
 * Finds, starts and ends programs of the same user, and lets one instance per name and display
 * run. Running programs are read from /proc and then held by a pidfd while they are waited for or
 * ended. An instance has a lock file and a Unix socket: a new start asks there with
 * mayReplaceInstance, and the running one listens with hearNextInstance and calls
 * answerNextInstance when the descriptor is readable. SIGTERM and SIGHUP are turned into a
 * readable pipe, which also breaks off that question.
 */
#include "sys/Processes.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <strings.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>
extern "C" {
#include <sys/pidfd.h>
}

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <iterator>
#include <mutex>

#include "sys/Files.h"

extern char** environ;

namespace sys {

// "Tool.EXE" gives "Tool"; a name that is nothing but ".exe" stays as it is.
static std::string_view plainName (std::string_view name)
{
    if (name.size() > 4 && strncasecmp (name.data() + name.size() - 4, ".exe", 4) == 0)
        name.remove_suffix (4);
    return name;
}

static std::string withoutScreen (std::string display)          // ":0.0" is the display ":0"
{
    const auto colon = display.rfind (':');
    // Sought only after the last colon, as a host name has dots too: "a.b:0.1" gives "a.b:0".
    // Without a dot, npos keeps the whole text.
    const auto dot = display.find ('.', colon == display.npos ? 0 : colon);
    return display.substr (0, dot);
}

static std::string ownDisplay()
{
    const auto* own = std::getenv ("DISPLAY");
    return withoutScreen (own != nullptr ? own : "");
}

static std::string displayOf (const fs::path& process)
{
    const auto environment = readFile (process / "environ").value_or ("");
    // Entries are separated by null bytes, and each step goes to the byte behind the next one.
    for (std::size_t at = 0; at < environment.size(); at = environment.find ('\0', at) + 1)
    {
        if (environment.compare (at, 8, "DISPLAY=") == 0)
            return withoutScreen (environment.c_str() + at + 8);
        // After the last entry npos + 1 would be 0, and the search would start over for ever.
        if (environment.find ('\0', at) == environment.npos)
            break;
    }
    return {};
}

std::vector<Process> findProcesses (std::string_view name, const fs::path& below)
{
    const auto display = ownDisplay();
    const auto wanted = plainName (name);
    std::error_code error;
    // The links in /proc show resolved paths, so the folder has to be resolved as well before the
    // two are compared.
    const auto folder = below.empty() ? below : fs::weakly_canonical (below, error);

    std::vector<Process> found;
    for (const auto& entry : fs::directory_iterator ("/proc", error))
    {
        const auto id = static_cast<pid_t> (std::atoi (entry.path().filename().c_str()));
        struct stat owner {};
        // Names that are no numbers, such as "self", become 0 and drop out here. So do processes
        // that ended since the folder was read.
        if (id <= 0 || id == getpid() || ::stat (entry.path().c_str(), &owner) != 0 || owner.st_uid != geteuid())
            continue;
        auto program = fs::read_symlink (entry.path() / "exe", error).string();
        // The kernel adds this to the link when the program's file was removed while it runs, and
        // the name would no longer match.
        if (static constexpr std::string_view deleted = " (deleted)"; program.ends_with (deleted))
            program.resize (program.size() - deleted.size());
        const fs::path path (program);
        const auto fileName = path.filename().string();
        const auto plain = plainName (fileName);
        // A link that cannot be read has left an empty name, which matches nothing.
        if (plain.empty() || plain.size() != wanted.size() || strncasecmp (plain.data(), wanted.data(), plain.size()) != 0)
            continue;
        const bool near = folder.empty() ? displayOf (entry.path()) == display
                                         : std::mismatch (folder.begin(), folder.end(), path.begin(), path.end()).first == folder.end();
        if (near)
            found.push_back ({ id, path });
    }
    return found;
}

// A descriptor names the process itself: its number may be given to another one at any time.
struct Handle
{
    explicit Handle (pid_t id) : descriptor (id > 0 ? pidfd_open (id, 0) : -1) {}
    ~Handle()  { if (descriptor >= 0) ::close (descriptor); }
    Handle (const Handle&) = delete;

    // A pidfd becomes readable when its process ends, whether or not it is a child of this
    // program.
    bool endsWithin (milliseconds limit) const
    {
        const auto end = std::chrono::steady_clock::now() + limit;
        for (;;)
        {
            // Counted anew after each interruption, so signals don't lengthen the wait. Rounded
            // up, so 0.3 ms still waits 1 ms and does not give up early.
            const auto left = std::chrono::ceil<milliseconds> (end - std::chrono::steady_clock::now());
            pollfd waiting { descriptor, POLLIN, 0 };
            const int result = ::poll (&waiting, 1, static_cast<int> (std::max<std::int64_t> (0, left.count())));
            if (result > 0)
                return true;
            if (result == 0 || errno != EINTR)
                return false;
        }
    }

    int descriptor;
};

// True in any case, so that it can stand behind a successful wait.
static bool reap (pid_t id)
{
    int status = 0;
    ::waitpid (id, &status, WNOHANG);                   // only an own child leaves something to clear away
    return true;
}

bool waitForEnd (pid_t id, milliseconds limit)
{
    const Handle process (id);
    // ESRCH from pidfd_open means that the process is already gone. With an id of 0 or less
    // nothing was called and errno is an old one, hence the second test.
    if (process.descriptor < 0)
        return errno == ESRCH && id > 0;
    return process.endsWithin (limit) && reap (id);
}

bool endProcess (pid_t id, milliseconds patience)
{
    const Handle process (id);
    if (process.descriptor < 0)
        return errno == ESRCH && id > 0;
    for (const auto& [signal, wait] : { std::pair (SIGTERM, patience), std::pair (SIGKILL, milliseconds (3000)) })
    {
        // ESRCH is no failure here: the process ended before the signal came, and the wait below
        // confirms it.
        if (pidfd_send_signal (process.descriptor, signal, nullptr, 0) != 0 && errno != ESRCH)
            return false;
        if (process.endsWithin (wait))
            return reap (id);
    }
    return false;
}

std::optional<pid_t> startProgram (const fs::path& program, const std::vector<std::string>& arguments, int channel)
{
    static std::mutex lock;
    static std::vector<pid_t> started;
    const std::lock_guard guard (lock);
    // An ended child stays in the process table until it is waited for, so each start clears away
    // the earlier ones. 0 means still running; the id, or -1 if reap was faster, takes it off the
    // list.
    std::erase_if (started, [] (pid_t id) { return ::waitpid (id, nullptr, WNOHANG) != 0; });

    // Only pointers are kept: the texts belong to the parameters and to environ, and have to last
    // until posix_spawn returns.
    std::vector<char*> words { const_cast<char*> (program.c_str()) }, environment;
    for (const auto& argument : arguments)
        words.push_back (const_cast<char*> (argument.c_str()));
    for (char** variable = environ; *variable != nullptr; ++variable)
        if (std::string_view (*variable).substr (0, 3) != "TZ=")        // ours is China's; others live where the user does
            environment.push_back (*variable);
    words.push_back (nullptr);
    environment.push_back (nullptr);

    posix_spawn_file_actions_t files;
    posix_spawnattr_t attributes;
    posix_spawn_file_actions_init (&files);
    posix_spawnattr_init (&attributes);
    if (channel >= 0)
        posix_spawn_file_actions_adddup2 (&files, channel, 3);
    // Actions run in the order they were added. Closing first would take away the channel before
    // it is copied to 3.
    posix_spawn_file_actions_addclosefrom_np (&files, channel >= 0 ? 4 : 3);
    sigset_t none, ignored;
    sigemptyset (&none);
    sigemptyset (&ignored);
    sigaddset (&ignored, SIGPIPE);
    posix_spawnattr_setsigmask (&attributes, &none);
    posix_spawnattr_setsigdefault (&attributes, &ignored);
    // The new program gets a session of its own, away from this one's terminal. A signal mask and
    // ignored signals outlive an exec, so the mask is emptied and SIGPIPE set back to its default.
    posix_spawnattr_setflags (&attributes, POSIX_SPAWN_SETSID | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);

    pid_t id = 0;
    const int error = ::posix_spawn (&id, program.c_str(), &files, &attributes, words.data(), environment.data());
    posix_spawn_file_actions_destroy (&files);
    posix_spawnattr_destroy (&attributes);
    if (error != 0)
        return {};
    started.push_back (id);
    return id;
}

// A handler, not a blocked signal: programs that libraries start inherit what is blocked, and could not be ended.
int quitSignal()
{
    // Static, because a signal handler can capture nothing and has to reach it by itself.
    static int pipe[2] { -1, -1 };
    static const int descriptor = []
    {
        // A full pipe must not hold up the handler; it is readable then anyway.
        if (::pipe2 (pipe, O_CLOEXEC | O_NONBLOCK) != 0)
            return -1;
        struct sigaction action {};
        action.sa_handler = [] (int)
        {
            // The handler may interrupt code that is just about to read errno, and write can
            // change it.
            const int before = errno;
            [[maybe_unused]] const auto written = ::write (pipe[1], "", 1);
            errno = before;
        };
        action.sa_flags = SA_RESTART;
        sigaction (SIGTERM, &action, nullptr);
        struct sigaction hangUp {};                             // the shell's window was closed; under nohup it is to go on
        if (sigaction (SIGHUP, nullptr, &hangUp) == 0 && hangUp.sa_handler == SIG_DFL)
            sigaction (SIGHUP, &action, nullptr);
        return pipe[0];
    }();
    return descriptor;
}

void requestQuit()
{
    // Installs the handler first; without it the signal would end the program on the spot.
    quitSignal();
    ::raise (SIGTERM);
}

// Where there are no locks, everybody gets one. Programs that this one starts don't hold it.
static std::optional<int> takeLock (const fs::path& path, std::error_code& why)
{
    const int file = ::open (path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
    why = file < 0 ? std::error_code (errno, std::generic_category()) : std::error_code();
    if (file >= 0)
        passToOwner (path, path.parent_path());
    // Gives back the locked descriptor, or an unlocked one if flock failed for a reason other than
    // another holder, or -1 with the reason in `why`. Nothing is given back only if somebody else
    // holds the lock.
    if (file < 0 || ::flock (file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK)
        return file;
    ::close (file);
    return {};
}

// Where no other user can take the name.
static fs::path instanceFile (std::string_view name, const char* ending)
{
    const char* runtime = std::getenv ("XDG_RUNTIME_DIR");
    std::error_code error;
    const auto folder = runtime != nullptr && fs::is_directory (runtime, error) ? fs::path (runtime) : userFolder ({});
    // The display is part of the name, so each display has its own lock and line.
    return folder / (pathPart (std::string (name) + ownDisplay()) + ending);
}

bool isOnlyInstance (std::string_view name)
{
    std::error_code error;
    // The descriptor is not kept, so the lock lasts until the program ends, and a second call
    // under the same name gets false. -1 is a value too: without a lock file the answer is true.
    return takeLock (instanceFile (name, ".lock"), error).has_value();
}

// `join` is bind or connect.
template <typename Join>
static int openLine (std::string_view name, Join join)
{
    sockaddr_un address {};
    address.sun_family = AF_UNIX;
    const auto path = instanceFile (name, ".line").string();
    // A path that does not fit together with its null byte gives -1 instead of a shortened name.
    // The address is zeroed above, so the copy ends with a null.
    const int line = path.size() < sizeof address.sun_path ? ::socket (AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0) : -1;
    path.copy (address.sun_path, sizeof address.sun_path - 1);
    if (line < 0 || join (line, reinterpret_cast<const sockaddr*> (&address), socklen_t (sizeof address)) == 0)
        return line;
    ::close (line);
    return -1;
}

// bind fails on a name that exists, so the old file goes first. That would cut off a living
// instance as well: call this only when the earlier one is gone. If no line can be opened, the
// calls on -1 just fail and -1 is returned.
int hearNextInstance (std::string_view name)
{
    ::unlink (instanceFile (name, ".line").c_str());            // of one that did not end in order
    const int line = openLine (name, &::bind);
    ::listen (line, 8);
    ::fcntl (line, F_SETFL, O_NONBLOCK);                        // who answers never waits for one that asks
    return line;
}

// 'h' is sent as soon as the question is accepted, 'k' if the running instance stays. A line
// closed without 'k' means that it goes.
static constexpr char heard = 'h', kept = 'k';

void answerNextInstance (int descriptor, const std::function<bool()>& mayEnd)
{
    const int line = ::accept4 (descriptor, nullptr, nullptr, SOCK_CLOEXEC);
    if (line < 0)
        return;
    ::send (line, &heard, 1, MSG_NOSIGNAL);                     // from now on it waits for the user
    if (! mayEnd())
        ::send (line, &kept, 1, MSG_NOSIGNAL);
    ::close (line);
}

bool mayReplaceInstance (std::string_view name, milliseconds patience)
{
    const int line = openLine (name, &::connect);
    // poll passes over negative descriptors, so a missing line needs no case of its own.
    pollfd waiting[] { { line, POLLIN, 0 }, { quitSignal(), POLLIN, 0 } };
    char word = 0;
    // Only the first answer has a limit, and none is waited for without a line. After 'h' the
    // limit is -1, as the user may take his time. 'h' and then a closed line ends with 'h' and
    // gives true; 'h' and then 'k' gives false.
    for (int limit = line < 0 ? 0 : int (patience.count()); word != kept; limit = -1)
    {
        int result;
        do result = ::poll (waiting, std::size (waiting), limit); while (result < 0 && errno == EINTR);
        // The byte is not read, so a later poll of the same descriptor still sees the request to
        // quit.
        if (waiting[1].revents != 0)
            word = kept;                                        // this start is ended itself
        else if (result <= 0 || ::recv (line, &word, 1, 0) <= 0)
            break;
    }
    ::close (line);
    return word != kept;
}

std::optional<int> takeFolder (const fs::path& folder, std::error_code& why)
{
    return takeLock (folder / "lock", why);
}

fs::path privateFolder()
{
    std::error_code error;
    auto name = (fs::temp_directory_path (error) / "vorantis-XXXXXX").string();
    // mkdtemp writes the final name over the six X and makes the folder with mode 0700. An empty
    // path means failure.
    return ::mkdtemp (name.data()) != nullptr ? fs::path (name) : fs::path();
}

}
