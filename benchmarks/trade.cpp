// A query to the trade server, from the call to its callback, beside a bare exchange of the same frames over loopback that
// also passes through a thread of its own. Both talk to the same kind of server; the library writes its log.

#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <functional>
#include <future>
#include <iostream>
#include <mutex>
#include <thread>
#include <vector>

#include "Goals.h"
#include "harness/Loopback.h"
#include "qntd/qntd.h"

namespace {

using Clock = std::chrono::steady_clock;

// MSG_WAITALL waits for the full size, so a smaller result means that the line ended or failed. A
// size of zero succeeds at once, as for a frame without a body.
bool readAll (int from, char* to, std::size_t size)
{
    return size == 0 || ::recv (from, to, size, MSG_WAITALL) == ssize_t (size);
}

// One frame into `bytes`; false when the line has ended.
bool readFrame (int from, std::vector<char>& bytes)
{
    bytes.resize (8);
    if (! readAll (from, bytes.data(), 8)) return false;
    // The last two bytes of the header hold the length of the body, high byte first: 1 and 44 make
    // 300. They are made unsigned first, because a plain char above 127 may be negative.
    const auto length = std::size_t (std::uint8_t (bytes[6])) << 8 | std::uint8_t (bytes[7]);
    bytes.resize (8 + length);
    return readAll (from, bytes.data() + 8, length);
}

// Small frames leave at once instead of waiting for earlier ones to be acknowledged, which would
// hide the cost that is to be compared.
void hurry (int socket)
{
    const int on = 1;
    ::setsockopt (socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

// Answers every request with 100 bytes that say "no error".
int startServer()
{
    const int listener = ::socket (AF_INET, SOCK_STREAM, 0);
    const int port = test::listenOnLoopback (listener);
    std::thread ([listener]
    {
        for (;;)
        {
            const int line = ::accept (listener, nullptr, nullptr);
            hurry (line);
            // Each line has its own thread, because the library and the rival stay connected at
            // the same time.
            std::thread ([line]
            {
                std::vector<char> request;
                // The length 17 is given because the text contains zero bytes, at which it would
                // otherwise end. The header announces 0x64 = 100 bytes: the nine after it and the
                // 91 added below.
                std::string answer { "\x02\x01\x01\x00\x00\x00\x00\x64\x0a\x03\x0a\x01\x30\x12\x5d\x0a\x5b", 17 };
                answer += std::string (91, 'x');
                while (readFrame (line, request))
                    if (request[0] != 4) (void) ! ::send (line, answer.data(), answer.size(), MSG_NOSIGNAL);
            }).detach();
        }
    }).detach();
    return port;
}

// The rival: a queue, a thread, blocking calls, nothing else.
class BareClient
{
public:
    explicit BareClient (int port)
    {
        sockaddr_in address {};
        address.sin_family = AF_INET;
        address.sin_port = htons (std::uint16_t (port));
        address.sin_addr.s_addr = htonl (INADDR_LOOPBACK);
        line = ::socket (AF_INET, SOCK_STREAM, 0);
        if (::connect (line, reinterpret_cast<sockaddr*> (&address), sizeof address) != 0) std::abort();
        hurry (line);
        // The thread starts last, when the line is connected. It is detached and keeps using this
        // object, which must therefore live until the process ends.
        std::thread ([this] { run(); }).detach();
    }

    // Only queues the frame and returns; the callback runs later on the client's thread. The
    // notice is given after the lock is released, so that the woken thread need not wait for it.
    void send (std::string frame, std::function<void()> callback)
    {
        {
            const std::lock_guard guard (lock);
            waiting.push_back ({ std::move (frame), std::move (callback) });
        }
        somethingWaits.notify_one();
    }

private:
    void run()
    {
        std::vector<char> answer;
        for (;;)
        {
            std::unique_lock guard (lock);
            // The condition is checked before sleeping as well, so a frame queued while the thread
            // was busy is not missed.
            somethingWaits.wait (guard, [this] { return ! waiting.empty(); });
            const auto [frame, callback] = std::move (waiting.front());
            waiting.pop_front();
            // Released before the exchange, so others can queue frames meanwhile and a callback
            // may itself call send. The next frame is sent only after this one's answer has been
            // read and its callback has returned.
            guard.unlock();
            (void) ! ::send (line, frame.data(), frame.size(), MSG_NOSIGNAL);
            readFrame (line, answer);
            callback();
        }
    }

    int line;
    std::mutex lock;
    std::condition_variable somethingWaits;
    std::deque<std::pair<std::string, std::function<void()>>> waiting;
};

using Ask = std::function<void (std::function<void()>)>;

// One request at a time. The callback takes the end time itself, so waking this thread is not
// counted, and it stores that time before setting the flag, so it is complete when read here.
void measureEach (const Ask& ask, int count, std::vector<double>& microseconds)
{
    for (int i = 0; i < count; ++i)
    {
        std::atomic<bool> isOver { false };
        Clock::time_point end;
        const auto start = Clock::now();
        ask ([&] { end = Clock::now(); isOver = true; isOver.notify_one(); });
        isOver.wait (false);
        microseconds.push_back (std::chrono::duration<double, std::micro> (end - start).count());
    }
}

// All requests are handed over without waiting for answers. The counter starts at the full number,
// so early answers can't bring it to zero before the last request is out. `count` must be at least
// 1, or the wait never ends. 500 requests in 10 ms make 50,000 a second.
double measureMany (const Ask& ask, int count)              // a second
{
    std::atomic<int> open { count };
    std::promise<void> done;
    const auto start = Clock::now();
    for (int i = 0; i < count; ++i)
        ask ([&] { if (--open == 0) done.set_value(); });
    done.get_future().wait();
    return count / std::chrono::duration<double> (Clock::now() - start).count();
}

// Reorders the caller's values instead of copying them.
double median (std::vector<double>& values)
{
    std::nth_element (values.begin(), values.begin() + long (values.size()) / 2, values.end());
    return values[values.size() / 2];
}

}

int main()
{
    // The process id keeps runs at the same time apart. Working inside this folder lets it be
    // removed whole at the end.
    const auto folder = std::filesystem::temp_directory_path() / ("bench_trade_" + std::to_string (::getpid()));
    std::filesystem::create_directory (folder);
    std::filesystem::current_path (folder);
    const int screen = ::dup (1);                           // the log is mirrored there: it would bury the result
    ::dup2 (::open ("/dev/null", O_WRONLY), 1);

    const int port = startServer();
    qntd::tld_init ("");
    qntd::setTimes ({ std::chrono::seconds (15), std::chrono::milliseconds (1), std::chrono::milliseconds (1), std::chrono::seconds (60) });
    std::promise<void> connected;
    qntd::connect ("127.0.0.1", port, [&] (auto, auto, bool) { connected.set_value(); });
    // Nothing is measured until the library reports its connection; the rival connects in its
    // constructor.
    connected.get_future().wait();
    BareClient bareClient (port);

    const OperatorInfo user { "80010001", "wjOGRqrZVgMznCMTSZ8Cjw==", "PC;NA;NA;127.0.0.1;001122334455;1234_5678;host;;;;", "PC", "", "" };
    // A tag, one byte for the length, then the value, so a value must be short enough for that
    // byte. The same form is used to put the head inside the body.
    const auto text = [] (char tag, const std::string& value) { return std::string { tag, char (value.size()) } + value; };
    const auto head = text (0x0a, user.operatorCode) + text (0x12, user.operatorPassword) + text (0x1a, user.operateStationText) + text (0x22, "PC");
    const auto body = text (0x0a, head) + text (0x12, user.operatorCode);
    const auto frame = std::string { 2, 1, 1, 0, 0, 0, 0, char (body.size()) } + body;

    // Both sides get the same shape, so the same functions measure them. What the library answers
    // is dropped; only the moment counts.
    const Ask library = [&] (std::function<void()> done) { qntd::queryFund (user, [done] (auto, auto) { done(); }); };
    const Ask bare = [&] (std::function<void()> done) { bareClient.send (frame, std::move (done)); };

    std::vector<double> ours, theirs;
    double ourRate = 0, theirRate = 0;
    for (int round = 0; round < 100; ++round)               // in turn, so that both meet the same machine
    {
        measureEach (library, 100, ours);
        measureEach (bare, 100, theirs);
        // Rates keep the best of a hundred rounds, while the single calls are all collected,
        // 10,000 for each side, for a median.
        ourRate = std::max (ourRate, measureMany (library, 500));
        theirRate = std::max (theirRate, measureMany (bare, 500));
    }
    qntd::disconnect();
    std::this_thread::sleep_for (std::chrono::milliseconds (300));      // the last lines of the log

    std::cout.flush();
    // What is still buffered must go to /dev/null before the screen is put back, or it would
    // appear there.
    std::fflush (stdout);
    ::dup2 (screen, 1);
    // Leaves the folder before it is removed.
    std::filesystem::current_path ("/");
    std::filesystem::remove_all (folder);
    const double our = median (ours), their = median (theirs);
    std::printf ("call to callback %.1f us, bare exchange %.1f us\nrequests a second %.0f, bare %.0f\n", our, their, ourRate, theirRate);
    goalAtMost ("trade.query", our / their, "x a bare exchange", 1.5);
    // _exit skips the flushing of streams, so the result is written out here.
    std::fflush (stdout);
    ::_exit (0);                                            // threads of the server still wait
}
