#pragma once

// A report for customer service: clocks, echoes, names, user, system. Written line by line on a thread of its own; the lines are
// handed out there. Start and end on the message thread.

#include <atomic>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include <juce_core/juce_core.h>

class NetDiagnosis final
{
public:
    using Sink = std::function<void (const juce::String& line, bool finished)>;

    struct Options
    {
        int delay = 200;                            // ms before each section
        std::vector<std::string> hosts, domains;
        std::string dnsServer;

        static Options fromSettings();
    };

    explicit NetDiagnosis (Options = Options::fromSettings());
    ~NetDiagnosis()                                 { stop(); }

    void start (Sink);
    void stop();                                    // the report ends where it is
    static void uploadReport (const juce::String& name, const juce::String& text);

    juce::String getReport();

private:
    void run();
    bool reportStart();                             // each: false when the run was stopped meanwhile
    bool reportPing();
    bool reportDns();
    bool reportUser();
    bool reportSystem();
    bool reportEnd();

    bool pause (int milliseconds);                  // false: stopped
    void line (const juce::String&, bool finished = false);
    juce::String askServerTime();

    const Options options;
    Sink sink;
    juce::String userId, deviceId, detectionNumber, report;
    juce::int64 startTime = 0;

    std::mutex lock;                                // guards `running` and the report
    std::condition_variable changed;
    bool running = false;
    std::thread worker;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (NetDiagnosis)
};
