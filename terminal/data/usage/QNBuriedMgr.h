#pragma once

// What the user looks at and clicks, counted for the service: a page's visit begins and ends, pages below it wait. Events go out
// in the background, once a minute while there are any. What is left at the end waits in the user's "qn.temp". Message thread,
// but for `queueEvent` and `to_upload`.

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <set>
#include <thread>
#include <vector>

#include "data/usage/QNBuriedEvent.h"
#include "settings/SingleInstance.h"
#include "sys/Files.h"

class QNBuriedMgr final : public SingleInstance<QNBuriedMgr>
{
public:
    static constexpr std::size_t batchSize = 100;
    static constexpr std::size_t mostWaiting = 1000;            // then the oldest go: a service that is away must not fill the disk

    explicit QNBuriedMgr (std::chrono::milliseconds pause = std::chrono::minutes (1));
    ~QNBuriedMgr();                                             // what waits is kept for the next start

    // Pages of the program
    void enterPage (const juce::String& page);
    void leavePage (bool all);                                  // all: those that wait below it, too
    void recordClick (const juce::String& label, const juce::String& sc, const juce::String& sn);

    // Web pages: what they add to their own visit, as a JSON object
    void updatePageEvent (const juce::String& page, const juce::String& json);
    void endPageEvent (const juce::String& page, const juce::String& json);
    void endPage (const juce::String& page);

    static juce::String eventCodeOf (const juce::String& label);

    void addPending (QNBuriedEvent);                            // with the lock held
    void queueEvent (QNBuriedEvent);
    void to_upload();                                           // one batch at most

private:
    bool replaceEvent (const juce::String& page, const juce::String& json);
    std::vector<QNBuriedEvent>::iterator findSuspended (const juce::String& page);
    void followUser();
    void loadPending();
    void savePending();
    void uploadInTurn();

    QNBuriedEvent current;                                      // without a label: no page
    std::vector<QNBuriedEvent> suspended;                       // the page on top last

    std::mutex lock;                                            // guards all below
    std::condition_variable changed;
    std::deque<QNBuriedEvent> pending;
    sys::fs::path file;                                         // of the user who is signed in
    std::set<sys::fs::path> filled;                             // files that hold events which wait here too
    bool running = true;

    const std::chrono::milliseconds pause;
    int monitor = 0;
    std::thread worker;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (QNBuriedMgr)
};
