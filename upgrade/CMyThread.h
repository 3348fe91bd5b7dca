#pragma once

// One job: fetches a package, or takes one from the disk, and has it installed. Its answers come on the message thread.

#include <set>

#include <juce_events/juce_events.h>

#include "install/Installer.h"

class CMyThread final : public juce::Thread
{
public:
    struct Job
    {
        std::string packageUrl {};                          // one of these two; neither: only `cleared`
        std::string offered {};                             // its version; none: a repair
        fs::path localPackage {};
        std::set<fs::path> cleared {};                      // folders below the program folder
        fs::path client {};
        std::function<bool()> beforeInstalling {};          // on this thread: no client may run any more; false: the user wants to keep his
        std::function<void (double ratio)> progressed {};   // what has been added to the whole, 1.0
        std::function<void (bool ok, juce::String error)> finished {};      // no error text: as the user wished
    };

    explicit CMyThread (Job);                               // starts at once
    ~CMyThread() override;
    void run() override;

private:
    bool doUpgrade();
    bool fail (const std::string& forLog, const juce::String& reason);      // false
    bool readPackage (Installer&, std::string& package);
    fs::path downloadPackage (const fs::path& folder);
    void reportProgress (double ratio);

    const Job job;
    juce::String errorText;
    std::shared_ptr<void> alive = std::make_shared<int>();

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CMyThread)
};
