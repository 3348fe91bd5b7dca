#pragma once

// Asks the service for a newer version: at the start, every two hours, and when the user wants to know. When he accepts one, the
// upgrade program is started; it tells this one when to end. Message thread.

#include <functional>
#include <memory>
#include <optional>

#include <juce_events/juce_events.h>

#include "pages/network/VersionNote.h"
#include "settings/SingleInstance.h"
#include "sys/Files.h"

struct UpgradeReply
{
    enum Type { switchedOff = -1, none, available, optional, required };

    int type = available;
    juce::String versionLow { "0.0.0.0" };                      // the lowest version that can still be updated
    juce::String version, instruction, url;

    static std::optional<UpgradeReply> read (const juce::String& text);         // none: the service has failed
};

class CUpgrade final : public SingleInstance<CUpgrade>,
                       private juce::Timer,
                       private juce::InterprocessConnection
{
public:
    enum Command { upgraderBusy = 101, endNow = 106, startUpgrade = 108 };

    // `silentWhenCurrent`: says nothing when there is nothing newer.
    void requestUpgrade (bool manual, bool silentWhenCurrent, std::function<void()> done);

    static juce::String commandLine (const juce::String& pipe, const juce::String& client, const UpgradeReply&);

private:
    friend class SingleInstance<CUpgrade>;
    CUpgrade();
    ~CUpgrade() override;

    enum class Decision { ignore, failed, tooOld, accept };
    Decision decide (UpgradeReply&) const;
    void handleReply (const juce::String& text);
    void tell (const UpgradeReply&, Decision, bool isAskedFor);
    void takeChoice (const UpgradeReply&, TipNewVersionComponent::Choice);
    void replaceUpgrader();
    void removeRemains();
    void sendCommand (int command);
    void connectAndSend (int command, int attempts);

    void timerCallback() override;
    void connectionMade() override {}
    void connectionLost() override {}
    void messageReceived (const juce::MemoryBlock&) override;

    const sys::fs::path program;                                // the folder
    juce::String pipe;
    UpgradeReply last;
    bool manual = true, silentWhenCurrent = false, showing = false;
    std::shared_ptr<juce::Component> offer;                     // while it stands beside the user's work
    std::shared_ptr<void> alive = std::make_shared<int>();

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CUpgrade)
};
