/*
 * Writes changed states and single files in rounds on one thread, and tells those who wait how it
 * went. A round takes the queues under the lock, writes without it, and takes it again to settle
 * the new texts or to go back to the old ones. Files are first prepared beside their places and
 * then brought in, so most failures show before anything is replaced. The answers are called last,
 * without the lock.
 */
#include "mdlink/services/Keeper.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Writer.h"

namespace mdlink::services {

namespace fs = std::filesystem;

std::error_code Keeper::File::prepare ()
{
    if (path.empty() || ! text)
        return {};
    sys::makeFolder (fs::path (path).parent_path(), 0700);
    next = std::make_shared<sys::NextContent> (path, *text, 0600);
    return next->error;
}

std::error_code Keeper::File::bringIn ()
{
    if (next != nullptr)
        return next->takePlace();
    std::error_code error;
    if (! text)
        fs::remove (path, error);
    return error;
}

std::error_code writePrivate (Keeper::File file)
{
    file.prepare();
    return file.bringIn();
}

// The new text becomes the settled one but is not yet in the file. The next round therefore writes
// it as no change, and its failure refuses nobody.
void Kept::settle ()
{
    if (auto now = text(); now != settled)
    {
        settled = std::move (now);
        isWritten = false;
    }
}

void Keeper::start ()
{
    isEnding = false;
    thread = std::thread ([this] { run(); });
}

void Keeper::finish ()
{
    if (! thread.joinable())
        return;
    {
        // The lock ends with this block, before the join, because the thread needs it for its last
        // round.
        const std::lock_guard lock (state);
        isEnding = true;
        came.notify_all();
    }
    thread.join();
    sys::setUnsaved (this, {});                     // nobody tries again
}

static void addOnce (std::vector<Keeper::State>& states, const Keeper::State& one)
{
    if (std::find (states.begin(), states.end(), one) == states.end())
        states.push_back (one);
}

void Keeper::touched (const State& one)
{
    addOnce (changed, one);
    came.notify_all();
}

void Keeper::answer (Outcome tell)
{
    waiting.push_back (std::move (tell));
    came.notify_all();
}

// The caller must not hold `state`: the wait gives up one level of the recursive lock, and with
// another one held the thread could never finish its round.
void Keeper::whenQuiet (const std::function<void()>& change)
{
    Lock lock (state);
    quiet.wait (lock, [this] { return waiting.empty() && ! isWriting; });
    change();
    for (const auto& one : changed)
        one->settle();
}

void Keeper::run ()
{
    constexpr auto pause = std::chrono::seconds (5);                        // before what failed is tried again
    const auto somethingCame = [this] { return isEnding || ! changed.empty() || ! waiting.empty(); };
    Lock lock (state);
    for (bool isLast = false; ! isLast;)
    {
        if (unwritten.empty())
            came.wait (lock, somethingCame);
        else
            came.wait_for (lock, pause, somethingCame);
        // Read before the round, so that what was queued before finish() is still written by the
        // last one.
        isLast = isEnding;
        round (lock);
    }
}

void Keeper::round (Lock& lock)
{
    auto answers = std::exchange (waiting, {});
    auto whole = std::exchange (files, {});
    auto states = std::exchange (changed, {});
    for (const auto& one : std::exchange (unwritten, {}))
        addOnce (states, one);
    // A state that relies on another comes after those that rely on none, so `before` has been
    // tried when its turn comes.
    std::stable_partition (states.begin(), states.end(), [] (const State& one) { return one->before == nullptr; });
    std::vector<Write> writes;
    for (const auto& one : states)
        if (auto text = one->text(); text != one->settled || ! one->isWritten)
        {
            // Reckoned before the text is moved away. False means a settled text that is merely
            // missing in its file.
            const bool isChange = text != one->settled;
            writes.push_back ({ .state = one, .file = { one->path, std::move (text) }, .isChange = isChange });
        }

    isWriting = true;
    lock.unlock();
    std::string refusal;
    std::error_code failure;
    const auto refuse = [&] (const std::string& path, std::error_code error)
    {
        failure = error;
        sys::logError ("the service could not keep " + path + ": " + error.message());
        refusal = "未能保存：" + sys::reasonText (error);
    };
    for (auto& write : writes)
        if (const auto error = write.file.prepare(); error && write.isChange)
            refuse (write.file.path, error);
    for (auto& file : whole)
        if (const auto error = refusal.empty() ? file.prepare() : std::error_code())
            refuse (file.path, error);

    // Only now: nothing of a refused change may stand in any file.
    for (auto& write : writes)
        if (refusal.empty() || ! write.isChange)
        {
            // If the state it relies on failed in this round, this one stays out too and takes
            // over that error.
            const auto before = std::find_if (writes.begin(), writes.end(), [&] (const Write& one) { return one.state == write.state->before; });
            write.error = before != writes.end() && ! before->isIn() ? before->error : write.file.bringIn();
            if (! write.isIn() && write.isChange)
                refuse (write.file.path, write.error);
            else if (! write.isIn() && ! failure)
                failure = write.error;
        }
    for (auto& file : whole)
        if (const auto error = refusal.empty() ? file.bringIn() : std::error_code())
            refuse (file.path, error);
    lock.lock();

    if (! refusal.empty())                          // what came meanwhile was built on what is taken back
        for (auto& one : std::exchange (waiting, {}))
            answers.push_back (std::move (one));
    // With nobody waiting, a failed change is settled all the same and tried again later; with
    // answers waiting, everything goes back.
    refusal.empty() || answers.empty() ? settle (writes) : takeBack (writes);
    isWriting = false;
    quiet.notify_all();
    const auto unsaved = unwritten.empty() ? std::error_code() : failure;

    lock.unlock();
    sys::setUnsaved (this, unsaved);
    for (const auto& tell : answers)
        tell (refusal);
    answers.clear();                                // what they hold ends here, without the lock
    lock.lock();
}

void Keeper::settle (const std::vector<Write>& writes)
{
    for (const auto& write : writes)
    {
        // The text that was written, not the present one, which may have changed while the lock
        // was open.
        write.state->settled = *write.file.text;
        write.state->isWritten = write.isIn();
        if (! write.isIn())
            addOnce (unwritten, write.state);
    }
}

void Keeper::takeBack (const std::vector<Write>& writes)
{
    for (const auto& write : writes)
    {
        // A change that got into its file must be overwritten with the old text, so it counts as
        // unwritten. What did not get in leaves the file, and this mark, as they were.
        if (write.isIn())
            write.state->isWritten = ! write.isChange;
        addOnce (changed, write.state);
    }
    files.clear();
    for (const auto& one : std::exchange (changed, {}))
    {
        if (one->text() != one->settled)
            one->restore (one->settled);
        if (! one->isWritten)
            addOnce (unwritten, one);
    }
}

}
