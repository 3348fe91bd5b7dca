#include "data/usage/QNBuriedMgr.h"

#include "data/account/CUserMgr.h"
#include "data/usage/UsageLabels.h"
#include "mdlink/usage.h"
#include "settings/JsonFile.h"
#include "settings/ReadJson.h"
#include "sys/Log.h"

QNBuriedMgr::QNBuriedMgr (std::chrono::milliseconds p) : pause (p)
{
    followUser();
    monitor = CUserMgr::getInstance()->addMonitor ([this] (const CUserMgr::eMonitorEventType& type, const juce::String&, const juce::String&)
    {
        if (type == CUserMgr::userChanged)
            followUser();
    });
    worker = std::thread ([this] { uploadInTurn(); });
}

QNBuriedMgr::~QNBuriedMgr()
{
    CUserMgr::getInstance()->removeMonitor (monitor);
    {
        const std::lock_guard guard (lock);
        running = false;
    }
    changed.notify_all();
    worker.join();
    savePending();
}

//==============================================================================
// Pages

void QNBuriedMgr::enterPage (const juce::String& page)
{
    if (page.isEmpty() || page == current.label)
        return;

    if (current.label.isNotEmpty())
        suspended.push_back (current);

    current = QNBuriedEvent (page, QNBuriedEvent::visit);
}

void QNBuriedMgr::leavePage (bool all)
{
    while (current.label.isNotEmpty())
    {
        current.end = juce::Time::currentTimeMillis();
        queueEvent (std::exchange (current, {}));

        if (suspended.empty())
            return;

        current = suspended.back();
        suspended.pop_back();

        if (! all)
            return;
    }
}

void QNBuriedMgr::recordClick (const juce::String& label, const juce::String& sc, const juce::String& sn)
{
    if (label.isEmpty())
        return;

    QNBuriedEvent event (label, QNBuriedEvent::click);
    event.end = event.start;
    event.extra = { { "sc", sc }, { "sn", sn } };
    std::erase_if (event.extra, [] (auto& entry) { return entry.second.isEmpty(); });
    queueEvent (event);
}

std::vector<QNBuriedEvent>::iterator QNBuriedMgr::findSuspended (const juce::String& page)
{
    return std::find_if (suspended.begin(), suspended.end(), [&] (auto& event) { return event.label == page; });
}

// False: no such page is open, or the text is no object.
bool QNBuriedMgr::replaceEvent (const juce::String& page, const juce::String& json)
{
    juce::var values;
    if (page.isEmpty() || ! readJson (json, values) || values.getDynamicObject() == nullptr)
        return false;

    const auto waiting = findSuspended (page);
    if (waiting == suspended.end() && current.label != page)
        return false;

    // A report may hold less than the visit: without its name and its start that would end nowhere, or have begun in 1970.
    auto& before = waiting != suspended.end() ? *waiting : current;
    auto event = QNBuriedEvent::fromPage (values);
    if (event.label.isEmpty())
        event.label = page;
    if (event.start == 0)
        event.start = before.start;
    before = event;
    return true;
}

void QNBuriedMgr::updatePageEvent (const juce::String& page, const juce::String& json)
{
    replaceEvent (page, json);
}

void QNBuriedMgr::endPageEvent (const juce::String& page, const juce::String& json)
{
    const auto at = findSuspended (page) - suspended.begin();

    if (! replaceEvent (page, json))
        return;

    if (at == std::ptrdiff_t (suspended.size()))
        return leavePage (false);

    queueEvent (suspended[std::size_t (at)]);                   // with the times that the page gave
    suspended.erase (suspended.begin() + at);
}

void QNBuriedMgr::endPage (const juce::String& page)
{
    if (page.isEmpty())
        return;

    if (const auto waiting = findSuspended (page); waiting != suspended.end())
    {
        waiting->end = juce::Time::currentTimeMillis();
        queueEvent (*waiting);
        suspended.erase (waiting);
    }
    else if (current.label == page)
        leavePage (false);
}

//==============================================================================
// The way to the service

juce::String QNBuriedMgr::eventCodeOf (const juce::String& label)
{
    return usageCodeOf (label.toStdString());
}

void QNBuriedMgr::queueEvent (QNBuriedEvent event)
{
    {
        const std::lock_guard guard (lock);
        addPending (std::move (event));
    }
    changed.notify_all();
}

void QNBuriedMgr::addPending (QNBuriedEvent event)
{
    if (event.label.isEmpty())
        return;

    if (event.code.isEmpty() || event.code == "00000")
        event.code = eventCodeOf (event.label);

    pending.push_back (std::move (event));
    if (pending.size() > mostWaiting)
        pending.pop_front();
}

void QNBuriedMgr::uploadInTurn()
{
    for (std::unique_lock guard (lock); ;)
    {
        changed.wait (guard, [this] { return ! running || ! pending.empty(); });
        if (changed.wait_for (guard, pause, [this] { return ! running; }))
            return;

        guard.unlock();
        to_upload();
        guard.lock();
    }
}

void QNBuriedMgr::to_upload()
{
    juce::Array<juce::var> batch;
    std::size_t left = 0;
    bool isStored = false;
    {
        const std::lock_guard guard (lock);
        for (; ! pending.empty() && std::size_t (batch.size()) < batchSize; pending.pop_front())
            batch.add (pending.front().toJson());
        left = pending.size();
        isStored = ! filled.empty();
    }

    if (batch.isEmpty())
        return;

    // The events name a user: the log gets their number only.
    sys::logInfo ("<QNBuriedMgr::to_upload>::" + std::to_string (batch.size()) + "/" + std::to_string (left));
    mdlink::QNdata_postAccRecords (juce::JSON::toString (batch).toStdString());

    if (isStored)
        savePending();                                          // else the next start would send them again
}

// Each user has a file of his own. Events keep the user that they were made for.
void QNBuriedMgr::followUser()
{
    const auto name = CUserMgr::getInstance()->getUserName().toStdString();
    {
        const std::lock_guard guard (lock);
        file = sys::userFolder (name) / "qn.temp";
        if (filled.contains (file))
            return;
    }
    loadPending();
}

void QNBuriedMgr::loadPending()
{
    std::error_code error;
    if (! sys::fs::exists (file, error))
        return;

    const auto stored = readJsonObject (file);
    if (const auto* events = stored["data"].getArray())
    {
        // All at once: whoever sends the first of them must know that the file holds them, too.
        const std::lock_guard guard (lock);
        for (auto& event : *events)
            addPending (QNBuriedEvent::fromFile (event));
        filled.insert (file);
    }
    changed.notify_all();
}

// The files hold what waits and nothing else: one that has been handed over goes.
void QNBuriedMgr::savePending()
{
    juce::Array<juce::var> events;
    sys::fs::path target;
    std::set<sys::fs::path> others;
    {
        const std::lock_guard guard (lock);
        for (auto& event : pending)
            events.add (event.toJson());
        target = file;
        others = filled;
    }

    if (! events.isEmpty())
    {
        juce::DynamicObject::Ptr all = new juce::DynamicObject;
        all->setProperty ("data", events);
        if (! sys::replaceFile (target, juce::JSON::toString (all.get()).toStdString(), 0600))     // of this thread, which may wait
            return sys::logError ("not written: " + target.filename().string());
        others.erase (target);
    }

    std::error_code error;
    for (auto& other : others)
        sys::fs::remove (other, error);

    const std::lock_guard guard (lock);
    for (auto& other : others)
        filled.erase (other);
    if (! events.isEmpty())
        filled.insert (target);
}
