#pragma once

// The market's time: goes on at normal speed from where it was set, or stands still for a test. Any thread.

#include <atomic>
#include <cstdint>
#include <string>

namespace mdlink::market {

class Clock
{
public:
    std::int64_t now () const;
    void startAt (std::int64_t time);                 // goes on from there
    void stopAt (std::int64_t time);
    void run ();                                      // from where startAt has brought it by now
    bool stopped () const                             { return stoppedAt != 0; }
    int untilNextSecond () const;                     // milliseconds

    // Where the market begins when nobody says: at the machine's time while trade is on, else where it was last, so that
    // there is something to see at any hour and nothing that was stored lies in the future. last: 0 = never ran
    static std::int64_t chooseStart (std::int64_t machine, std::int64_t last);

private:
    static std::int64_t machineMilliseconds ();       // goes on while the computer sleeps

    std::atomic<std::int64_t> offset { 0 }, stoppedAt { 0 };
};

}
