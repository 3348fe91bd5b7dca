/*
 * Ties a pipe to the client together with the window content and the job that runs. Members are
 * used on the message thread, except where the two helper threads send a command or look for
 * clients. Only one job runs at a time, guarded by busy.
 */
#pragma once

// The link with the client, the jobs that it asks for, and the window's content that shows them. Message thread.

#include <thread>

#include <juce_gui_basics/juce_gui_basics.h>

#include "CMyThread.h"
#include "UpgradeParams.h"

class Upgrade final : public juce::Component,
                      public juce::InterprocessConnection
{
public:
    // The first two are sent to the client, the other three come from it. The numbers travel over
    // the pipe, so both sides must agree on them.
    enum Command { busyNow = 101, clientMustEnd = 106, startUpgrade = 108, restartClient = 109, repair = 110 };

    explicit Upgrade (UpgradeParams);
    ~Upgrade() override;

    bool sendCommand (int command);                         // any thread

    void connectionMade() override;
    void connectionLost() override;
    void messageReceived (const juce::MemoryBlock&) override;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void runCommand (int command, const std::string& text);
    void startUpgradeJob();
    void startRepairJob (const std::string& text);
    void runRepair (const juce::var& wanted);
    void closeClientsThen (std::function<void()>);
    void closeClients();
    bool endClients();                                      // on the worker's thread
    void startWorker (CMyThread::Job, std::function<void (bool ok, const juce::String& error)> finished);
    void showProgress (double ratio);
    void finishJob (bool ok, const juce::String& error);
    void showWindow (const juce::String& status);

    const UpgradeParams params;
    const fs::path program;
    // bar keeps a reference to this and draws from it, so it has to be declared before bar.
    double progress = 0.0;
    juce::Label caption, status;
    juce::ProgressBar bar { progress };
    // Set when a command is accepted, cleared in finishJob().
    bool busy = false;
    // The command accepted last; -1 before the first.
    int lastCommand = -1;
    std::unique_ptr<CMyThread> worker;
    std::thread ending;                                     // waits for the clients
    // Holds no data: posted calls keep a weak copy to see whether this object still exists.
    std::shared_ptr<void> alive = std::make_shared<int>();

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (Upgrade)
};

void quitUpgrader();
