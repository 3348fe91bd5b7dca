#include "sys/Writer.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <list>
#include <map>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Notice.h"

namespace sys {
namespace {

using Clock = std::chrono::steady_clock;
constexpr auto pause = std::chrono::seconds (5);                        // before what failed is tried again
constexpr Clock::time_point atOnce {};
std::atomic<bool> isBusy { false };

struct Waiting
{
    fs::path path;
    WaitingContent content;
    mode_t newMode = 0644;
    std::vector<Written> written;
    Clock::time_point due = atOnce;
    std::error_code failure {};
};

class Writer
{
public:
    void add (Waiting file)
    {
        const std::lock_guard guard (lock);
        if (const auto same = find (file.path); same == files.end())
            files.push_back (std::move (file));
        else
        {
            same->content = std::move (file.content);
            same->written.insert (same->written.end(), file.written.begin(), file.written.end());
            same->due = atOnce;
        }
        isBusy = true;
        if (! std::exchange (isRunning, true))
            std::thread ([this] { run(); }).detach();
        changed.notify_all();
    }

    bool finish()
    {
        std::unique_lock guard (lock);
        for (auto& file : files)
            file.due = atOnce;
        changed.notify_all();
        changed.wait (guard, [this] { return std::none_of (files.begin(), files.end(), [] (auto& file) { return file.due == atOnce; }); });
        return files.empty();
    }

    void setUnsaved (const void* keeper, std::error_code why)
    {
        const std::lock_guard guard (lock);
        if (why)
        {
            tellFirst (why);
            kept[keeper] = why;
        }
        else
            kept.erase (keeper);
    }

    std::error_code whyUnsaved()
    {
        const std::lock_guard guard (lock);
        return findFailure();
    }

    WaitingContent contentOf (const fs::path& path)
    {
        const std::lock_guard guard (lock);
        if (files.empty())
            return nullptr;
        const auto file = find (path);
        return file == files.end() ? nullptr : file->content;
    }

private:
    using File = std::list<Waiting>::iterator;

    File find (const fs::path& path)
    {
        std::error_code error;
        const auto whole = fs::absolute (path, error);
        return std::find_if (files.begin(), files.end(), [&] (auto& file) { return file.path == whole; });
    }

    std::error_code findFailure() const
    {
        const auto failed = std::find_if (files.begin(), files.end(), [] (auto& file) { return bool (file.failure); });
        return failed != files.end() ? failed->failure : kept.empty() ? std::error_code() : kept.begin()->second;
    }

    void tellFirst (std::error_code why) const
    {
        if (! findFailure())
            tellUser ("刚才的修改还没有保存：" + reasonText (why) + "。程序会继续尝试，请先不要退出。");
    }

    void run()
    {
        std::unique_lock guard (lock);
        for (;;)
        {
            const auto next = std::min_element (files.begin(), files.end(), [] (auto& a, auto& b) { return a.due < b.due; });
            isBusy = next != files.end() && next->due <= Clock::now();
            if (next == files.end())
                changed.wait (guard);
            else if (! isBusy)
                changed.wait_until (guard, Clock::time_point (next->due));
            else
            {
                write (guard, next);
                changed.notify_all();
            }
        }
    }

    void write (std::unique_lock<std::mutex>& guard, File file)
    {
        const auto content = file->content;
        auto written = std::exchange (file->written, {});
        guard.unlock();
        std::error_code error;
        if (*content)
            replaceFile (file->path, **content, file->newMode, &error);
        else
            fs::remove (file->path, error);
        if (error)
            logError ("not written: " + file->path.string() + ": " + error.message());
        for (const auto& tell : written)
            if (tell != nullptr)
                tell (error);
        written.clear();                                                // what they hold ends here, without the lock
        guard.lock();
        if (file->content != content)                                   // a newer one has come meanwhile
            return;
        if (! error)
        {
            files.erase (file);
            return;
        }
        tellFirst (error);
        file->failure = error;
        file->due = Clock::now() + pause;
    }

    std::mutex lock;
    std::condition_variable changed;
    std::list<Waiting> files;                                           // with the one being written
    std::map<const void*, std::error_code> kept;                        // failures of others, by who has them
    bool isRunning = false;
};

Writer& writer()
{
    static auto* const one = new Writer;                                // its thread ends with the process
    return *one;
}

void add (const fs::path& path, std::optional<std::string> content, Written written, mode_t newMode)
{
    std::error_code error;
    writer().add ({ fs::absolute (path, error), std::make_shared<const std::optional<std::string>> (std::move (content)), newMode,
                    { std::move (written) } });
}

}

void writeLater (const fs::path& path, std::string content, Written written, mode_t newMode)
{
    add (path, std::move (content), std::move (written), newMode);
}

void removeLater (const fs::path& path, Written written)    { add (path, std::nullopt, std::move (written), 0); }

bool readKept (const fs::path& path, const std::string& what, const std::function<bool (const std::string&)>& take)
{
    const auto name = "“" + path.filename().string() + "”";
    std::error_code why;
    const auto text = readFile (path, &why);
    if (why)
    {
        tellOnce (name + "无法读取：" + reasonText (why) + "。\n其中的" + what + "本次不可用，也不会被改动。");
        return false;
    }
    if (! text || text->find_first_not_of (" \t\r\n") == text->npos || take (*text))
        return true;
    const bool isAside = setAside (path);
    tellUser (name + (isAside ? "已损坏，原文件已改名保留" : "已损坏") + "。\n其中的" + what + "不可用。");
    return isAside;
}

void setUnsaved (const void* keeper, std::error_code why)   { writer().setUnsaved (keeper, why); }
std::error_code whyUnsaved()                                { return writer().whyUnsaved(); }
bool finishWriting()                                        { return writer().finish(); }
bool isWriting() noexcept                                   { return isBusy; }
WaitingContent waitingContent (const fs::path& path)        { return writer().contentOf (path); }

}
