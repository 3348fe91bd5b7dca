#pragma once

// Brings the state of the services and the broker to the disk, on a thread of its own. An answer given here goes out once
// all changes before it are written; one write serves all answers that wait. What cannot be written is taken back, and those
// answers become refusals. Only changes that nobody waits for are tried again.

#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <system_error>
#include <thread>
#include <vector>

#include "sys/Files.h"

namespace mdlink::services {

// What one file holds.
class Kept
{
public:
    explicit Kept (std::string file) : path (std::move (file)) {}          // "" = memory only
    virtual ~Kept () = default;

    virtual std::string text () const = 0;          // of the state as it is
    virtual void restore (const std::string& text) = 0;
    void settle ();                                 // as it is now it stays

    const std::string path;
    std::shared_ptr<Kept> before;                   // what this one relies on: it is in its file first
    std::string settled;                            // the state without what answers still wait for
    bool isWritten = false;                         // the file holds that
};

class Keeper
{
public:
    using State = std::shared_ptr<Kept>;
    using Outcome = std::function<void (const std::string& refusal)>;       // "": all is kept

    struct File
    {
        std::error_code prepare ();                 // what it will hold is on the disk, beside it
        std::error_code bringIn ();

        std::string path;                           // "" = memory only
        std::optional<std::string> text;            // none: it goes
        std::shared_ptr<sys::NextContent> next {};
    };

    ~Keeper ()                                      { finish(); }
    void start ();
    void finish ();                                 // writes what still waits

    // Whoever reads or changes the state holds this, until his answer is given; also for all calls but the last.
    std::recursive_mutex state;

    void touched (const State&);                    // it may have changed
    void write (File file)                          { files.push_back (std::move (file)); }
    void answer (Outcome);

    // For changes that nobody asked for: at a moment when no answer waits, so that no refusal takes them back. They settle.
    void whenQuiet (const std::function<void()>& change);

private:
    struct Write
    {
        bool isIn () const                          { return ! error; }

        State state;
        File file;
        bool isChange;
        std::error_code error = std::make_error_code (std::errc::operation_canceled);      // not tried
    };
    using Lock = std::unique_lock<std::recursive_mutex>;

    void run ();
    void round (Lock&);
    void settle (const std::vector<Write>&);
    void takeBack (const std::vector<Write>&);

    std::condition_variable_any came, quiet;
    std::vector<State> changed, unwritten;
    std::vector<File> files;                        // each written once, as it stands
    std::vector<Outcome> waiting;
    bool isWriting = false, isEnding = false;
    std::thread thread;
};

// Readable by its user only; folders are made. Without an error it is on the disk.
std::error_code writePrivate (Keeper::File);

}
