#include "pages/network/CUpgrade.h"

#include <fcntl.h>
#include <unistd.h>

#include "data/Answer.h"
#include "data/session/QuitApplication.h"
#include "frame/PageServices.h"
#include "frame/Undisturbed.h"
#include "frame/window/MainContentComponent.h"
#include "mdlink/usage.h"
#include "settings/Constants.h"
#include "settings/ReadJson.h"
#include "sys/Log.h"
#include "sys/Processes.h"
#include "sys/UpdateFolders.h"
#include "sys/Version.h"
#include "sys/gui/HeldKeys.h"
#include "widgets/dialogs/MessageComponents.h"

static constexpr int twoHours = 7200000, retryPause = 200, attempts = 50;
static const char* const processNames = "Vorantis.exe,ZP_Browser.exe";          // what the upgrade program has to end

static void logFailure (const std::string& text)
{
    sys::logError (text);
    qnlog::QNLogErr (text);
}

//==============================================================================

std::optional<UpgradeReply> UpgradeReply::read (const juce::String& text)
{
    juce::var json;
    if (! readJson (text, json) || ! json.hasProperty ("code") || int (json["code"]) != 0 || ! json.hasProperty ("data"))
        return {};

    UpgradeReply reply;
    const auto data = json["data"], offer = data["sjb"];
    if (! data.hasProperty ("sjb"))
    {
        reply.type = none;
        return reply;
    }
    if (offer.getProperty ("upgradeSwitch", "1").toString().getIntValue() == 0)
    {
        reply.type = switchedOff;
        return reply;
    }

    reply.version = offer["version"].toString();
    reply.type = offer.getProperty ("upgradeType", "1").toString().getIntValue();
    reply.url = offer["upgradeUrl"].toString();
    reply.instruction = offer["upgradeInstruction"].toString();
    reply.versionLow = data.getProperty ("version_low", reply.versionLow).toString();
    return reply;
}

//==============================================================================

static sys::fs::path ownProgram()
{
    std::error_code error;
    const auto path = sys::fs::read_symlink ("/proc/self/exe", error);
    return path;
}

CUpgrade::CUpgrade() : program (sys::programFile ("Upgrade").parent_path())
{
    replaceUpgrader();
    removeRemains();
    startTimer (twoHours);
}

CUpgrade::~CUpgrade()
{
    alive.reset();
    disconnect();
}

// An update may bring a new upgrade program under another name. One that runs keeps its old file until it ends.
void CUpgrade::replaceUpgrader()
{
    const auto fresh = program / "Upgrade_New";
    std::error_code error;
    if (! sys::fs::exists (fresh, error))
        return;

    sys::fs::permissions (fresh, sys::fs::perms (0755), error);
    sys::fs::rename (fresh, program / "Upgrade", error);
    if (error)
        logFailure ("the new upgrade program cannot take its place: " + error.message());
}

void CUpgrade::removeRemains()
{
    std::error_code error;
    for (auto& folder : sys::updateFolders (program))
        if (sys::fs::exists (folder, error))
        {
            sys::startProgram (program / "Upgrade", { "clear" });
            return;
        }
}

void CUpgrade::timerCallback()
{
    requestUpgrade (manual, true, {});
}

void CUpgrade::requestUpgrade (bool m, bool silent, std::function<void()> done)
{
    if (m && ! silent && offer != nullptr)
        return sys::gui::giveKeysTo (*offer);                   // the user sees the answer

    startTimer (twoHours);                                      // also when no answer ever comes
    manual = m;
    silentWhenCurrent = silent;
    upgrade::requestUpgrade ({}, bindReplyToMessageThread (alive, [this, done = std::move (done)] (const std::string& answer, auto&&...)
    {
        const std::weak_ptr<void> life (alive);
        handleReply (juce::String::fromUTF8 (answer.c_str()));
        if (done)
            done();
        if (! life.expired())
            startTimer (twoHours);
    }));
}

CUpgrade::Decision CUpgrade::decide (UpgradeReply& reply) const
{
    const bool tooLow = sys::isNewer (reply.versionLow.toStdString(), PROGRAM_VERSION);
    const bool newer = sys::isNewer (reply.version.toStdString(), PROGRAM_VERSION);
    const bool offers = reply.type == UpgradeReply::optional || reply.type == UpgradeReply::required
                     || (manual && reply.type == UpgradeReply::available);

    if (offers && newer)
    {
        if (reply.type == UpgradeReply::available)
            reply.type = UpgradeReply::optional;
        return tooLow ? Decision::tooOld : Decision::accept;
    }
    if (tooLow)
        return Decision::tooOld;
    if (! manual || silentWhenCurrent || (! offers && reply.type != UpgradeReply::none))
        return Decision::ignore;

    reply.type = UpgradeReply::none;
    return Decision::accept;
}

void CUpgrade::handleReply (const juce::String& text)
{
    auto reply = UpgradeReply::read (text);
    const bool isAskedFor = manual && ! silentWhenCurrent;
    const auto decision = reply ? decide (*reply) : isAskedFor ? Decision::failed : Decision::ignore;
    if (decision == Decision::ignore || showing)                // one question at a time
        return;
    if (isAskedFor)
        return tell (reply.value_or (UpgradeReply()), decision, true);

    const auto show = [this, offered = *reply, decision]
    {
        if (! showing)
            tell (offered, decision, false);
    };
    if (decision == Decision::accept && reply->type == UpgradeReply::optional)
        whenUndisturbed (alive, show);
    else
        whenUserPauses (alive, show);                           // without it he cannot go on
}

void CUpgrade::tell (const UpgradeReply& reply, Decision decision, bool isAskedFor)
{
    const std::weak_ptr<void> life (alive);
    const bool isRequired = reply.type == UpgradeReply::required;
    auto choice = TipNewVersionComponent::closed;
    showing = true;
    if (decision == Decision::failed)
        showMsgComponentDialog (MsgComponent::warning, L"提示", L"检查更新失败，请稍后重试", {});
    else if (decision == Decision::tooOld)
        showMsgComponentDialog (MsgComponent::warning, L"提示", L"软件版本过低，请至官网重新下载安装", {});
    else if (reply.type == UpgradeReply::none)
        showUpToDate();
    else if (isAskedFor || isRequired)
        choice = showOffer (reply.instruction, isRequired);
    else
    {
        offer = showOfferBeside (reply.instruction, [this, life, reply] (auto chosen)
        {
            callOwner (life, [this, reply, chosen]              // later: the offer itself calls
            {
                offer.reset();
                takeChoice (reply, chosen);
            });
        });
        return;
    }
    if (! life.expired() && decision == Decision::accept)
        takeChoice (reply, choice);
    else if (! life.expired())
        showing = false;
}

void CUpgrade::takeChoice (const UpgradeReply& reply, TipNewVersionComponent::Choice choice)
{
    showing = false;
    last = reply;
    const bool starts = choice == TipNewVersionComponent::upgradeNow;
    if (! starts && reply.type != UpgradeReply::required)
        return;

    const std::weak_ptr<void> life (alive);
    auto* content = dynamic_cast<MainContentComponent*> (pageServices().mainContent.getComponent());
    if ((content != nullptr && ! content->mayEnd()) || life.expired())
        return;
    if (starts)
        sendCommand (startUpgrade);                             // which ends this program first
    else
        quitApplication (false);
}

//==============================================================================
// The upgrade program

// Its fields end at a "?": none may bring one of its own.
juce::String CUpgrade::commandLine (const juce::String& pipe, const juce::String& client, const UpgradeReply& reply)
{
    const auto plain = [] (const juce::String& text) { return text.replace ("?", juce::String (L"？")); };
    juce::StringArray fields { pipe, client, reply.url.replace ("?", "%3F"), plain (reply.instruction) };
    fields.add (reply.type == UpgradeReply::none ? juce::String (PROGRAM_VERSION) : plain (reply.version));
    fields.add (juce::String (reply.type));
    fields.add (processNames);
    return fields.joinIntoString ("?");
}

static void tellFailure()
{
    showMsgComponentDialog (MsgComponent::warning, L"提示", L"升级程序启动失败，请稍后重试", {});
}

void CUpgrade::sendCommand (int command)
{
    const auto upgrader = program / "Upgrade";
    std::error_code error;
    if (! sys::fs::exists (upgrader, error))
    {
        logFailure ("upgrade.exe missing! path: " + upgrader.string());
        return tellFailure();
    }

    // A folder that no other user can enter, and a new name each time: nobody else speaks on this pipe.
    disconnect();
    pipe = juce::String ((sys::privateFolder() / "Vorantis78").string());
    if (! sys::startProgram (upgrader, { commandLine (pipe, juce::String (ownProgram().string()), last).toStdString() }))
    {
        logFailure ("open upgrade.exe fail!");
        return tellFailure();
    }
    connectAndSend (command, attempts);
}

// A pipe without a reader would hold the next write for ever.
static bool hasReader (const juce::String& pipe)
{
    const int descriptor = ::open ((pipe + "_in").toRawUTF8(), O_WRONLY | O_NONBLOCK | O_CLOEXEC);
    if (descriptor >= 0)
        ::close (descriptor);
    return descriptor >= 0;
}

void CUpgrade::connectAndSend (int command, int left)
{
    if (left == 0)
    {
        logFailure ("connect to pipe");
        return tellFailure();
    }
    if (! hasReader (pipe) || ! connectToPipe (pipe, -1))
    {
        juce::Timer::callAfterDelay (retryPause, [this, life = std::weak_ptr<void> (alive), command, left]
        {
            if (! life.expired())
                connectAndSend (command, left - 1);
        });
        return;
    }

    sys::logInfo ("pipe exist. opened and connected!");
    const auto number = juce::ByteOrder::swapIfBigEndian (juce::uint32 (command));
    if (sendMessage ({ &number, sizeof number }))
        return sys::logInfo ("success:send process message. cmd: " + std::to_string (command));

    disconnect();
    logFailure ("sendmessage to upgrade.exe");
    tellFailure();
}

void CUpgrade::messageReceived (const juce::MemoryBlock& block)
{
    juce::uint8 bytes[4] {};
    block.copyTo (bytes, 0, juce::jmin (size_t (4), block.getSize()));
    const int command = int (juce::ByteOrder::littleEndianInt (bytes));
    sys::logInfo ("upgrade message received, cmd : " + std::to_string (command));
    if (command == upgraderBusy || command == endNow)
        quitApplication (false);
}
