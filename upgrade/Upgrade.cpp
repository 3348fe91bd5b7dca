/*
 * Takes commands from the client over a pipe and turns them into jobs, while a small window shows
 * how far they are. A message goes through messageReceived() to runCommand(), which admits one
 * command at a time by the busy flag. The clients are first asked to leave on the thread ending;
 * then a job starts a CMyThread as worker, whose answers arrive in showProgress() and finishJob().
 * Calls posted to the message thread from here hold a weak copy of alive, so one that comes after
 * destruction does nothing.
 */
#include "Upgrade.h"

#include <future>

#include "ClientProcesses.h"
#include "UpgradeLog.h"
#include "install/ProgramTree.h"
#include "window/Dialogs.h"
#include "window/LookAndFeel_S1.h"

using namespace std::chrono_literals;

void quitUpgrader()
{
    writeLog ("exit system");
    sys::requestQuit();                                     // right after a dialog the framework would not see its own way
}

Upgrade::Upgrade (UpgradeParams p) : params (std::move (p)), program (params.clientPath.parent_path())
{
    const auto addLabel = [this] (juce::Label& label, float size, juce::uint32 colour)
    {
        addAndMakeVisible (label);
        label.setFont (yaHei (size));
        label.setColour (juce::Label::textColourId, juce::Colour (colour));
        label.setBorderSize ({});
    };
    addLabel (caption, 19.0f, 0xff333333);
    addLabel (status, 16.0f, 0xff555555);
    caption.setText (juce::String (L"新版本下载中(") + juce::String (params.newVersion) + ")", juce::dontSendNotification);
    addAndMakeVisible (bar);
    bar.setPercentageDisplay (false);
    bar.setColour (juce::ProgressBar::backgroundColourId, juce::Colour (0xffdddddd));
    bar.setColour (juce::ProgressBar::foregroundColourId, juce::Colour (0xff3b7eee));

    writeLog ("curdir:" + program.string());
    // A failure is only logged: no command can arrive then, busy stays false, and the timer below
    // ends the program.
    if (! createPipe (params.pipeName, -1))
        writeLog ("fail: create namepipe");

    // A client that ended in between never says what it wanted, and this window has no button to close it.
    juce::Timer::callAfterDelay (30000, [this, life = std::weak_ptr<void> (alive)]
    {
        if (! life.expired() && ! busy)
            quitUpgrader();
    });
}

Upgrade::~Upgrade()
{
    // The order matters. Posted calls must find alive expired before anything is taken down, and
    // both threads use this object, so they have to be finished before its members go. A
    // std::thread that is still joinable when destroyed would end the whole program.
    alive.reset();
    disconnect();                                           // a thread that still sends goes on
    if (ending.joinable())
        ending.join();
    worker.reset();

    // The client made a folder for this pipe alone; it goes when it is empty.
    if (const auto folder = fs::path (params.pipeName).parent_path(); folder.filename().string().starts_with ("vorantis-"))
    {
        std::error_code error;
        fs::remove (folder, error);
    }
}

void Upgrade::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
}

void Upgrade::resized()
{
    caption.setBounds (18, 20, getWidth() - 36, 20);
    bar.setBounds (20, 57, getWidth() - 40, 18);
    status.setBounds (20, 80, getWidth() - 20, 18);
}

//==============================================================================
// The link

void Upgrade::connectionMade()      { writeLog ("connection made"); }
void Upgrade::connectionLost()      { writeLog ("connection lost"); }

// Little-endian; what is missing counts as zero.
static int numberAt (const juce::MemoryBlock& block, size_t at)
{
    // Six bytes read at 4 fill two of these and leave two at zero, so 05 00 gives 5. The result is
    // signed, which is why the caller checks that a length is above 0.
    juce::uint8 bytes[4] {};
    if (at < block.getSize())
        block.copyTo (bytes, int (at), juce::jmin (size_t (4), block.getSize() - at));
    return int (juce::ByteOrder::littleEndianInt (bytes));
}

bool Upgrade::sendCommand (int command)
{
    // closeClients() calls this from the thread ending and does not look at the result: without a
    // connection the clients are still waited for.
    if (! isConnected())
    {
        writeLog ("warning : namepipe disconnedted");
        return false;
    }

    writeLog ("send process message:" + std::to_string (command));
    const auto number = juce::ByteOrder::swapIfBigEndian (juce::uint32 (command));
    if (sendMessage ({ &number, sizeof number }))
        return true;
    writeLog ("err : send message message");
    return false;
}

void Upgrade::messageReceived (const juce::MemoryBlock& block)
{
    // A message is four bytes of command, four bytes of text length, then the text. 6E 00 00 00 is
    // command 110, a repair.
    const int command = numberAt (block, 0);
    writeLog ("message received cmd: " + std::to_string (command));

    std::string text;
    if (block.getSize() > 4)
    {
        // The length told is held to what has arrived: 1000 in a block of 20 bytes takes the 12
        // bytes after the two numbers.
        if (const int length = numberAt (block, 4); length > 0 && block.getSize() > 8)
            text.assign (static_cast<const char*> (block.getData()) + 8, juce::jmin (size_t (length), block.getSize() - 8));
        text = text.c_str();                                // up to the first zero byte
        writeLog ("message received data: " + text);
    }
    runCommand (command, text);
}

void Upgrade::runCommand (int command, const std::string& text)
{
    if (command != startUpgrade && command != restartClient && command != repair)
        return;
    if (command == startUpgrade && params.packageUrl.empty())
        return writeLog ("empty url");
    if (command == repair && text.empty())
        return writeLog ("error repair: empty param");

    // Checked after the parameters, so a command without its address or text gets no busyNow, only
    // a line in the log.
    if (busy)                                               // what runs is not changed by what is refused
    {
        sendCommand (busyNow);
        return;
    }

    // Also keeps the timer of the constructor from ending the program. lastCommand is set only for
    // an accepted command, as finishJob() decides by it.
    busy = true;
    lastCommand = command;
    if (command == startUpgrade)
        startUpgradeJob();
    else if (command == repair)
        startRepairJob (text);
    else
        closeClientsThen ([this]
        {
            // Searches anew, so that it also catches a client started during the wait. It has to
            // come before openClient(), or the new client would be ended too.
            killClients (findClients (params));
            openClient (params);
            quitUpgrader();
        });
}

//==============================================================================
// The jobs

void Upgrade::closeClients()
{
    const auto clients = findClients (params);              // not one that the user starts from now on
    sendCommand (clientMustEnd);
    juce::Thread::sleep (2000);
    // A timeout is no failure here: the next step runs all the same, and the clients left over are
    // dealt with by endClients() or killClients().
    if (waitForClients (clients))
        writeLog ("client exit success by cmd");
}

void Upgrade::closeClientsThen (std::function<void()> next)
{
    // A thread that has finished stays joinable, and assigning to a joinable std::thread would end
    // the program.
    if (ending.joinable())
        ending.join();
    // The wait can take many seconds and would freeze the window on the message thread; next runs
    // there again, as it touches the window and starts the worker.
    ending = std::thread ([this, next = std::move (next), life = std::weak_ptr<void> (alive)]
    {
        closeClients();
        juce::MessageManager::callAsync ([next, life]
        {
            if (! life.expired())
                next();
        });
    });
}

void Upgrade::showWindow (const juce::String& text)
{
    if (auto* window = getTopLevelComponent())
        window->setVisible (true);
    status.setText (text, juce::dontSendNotification);
}

void Upgrade::startWorker (CMyThread::Job job, std::function<void (bool, const juce::String&)> finished)
{
    // The caller fills in what to install; the client and the callbacks are the same for all jobs.
    // They may hold a plain this, because the destructor ends the worker before the members go.
    job.client = params.clientPath;
    job.beforeInstalling = [this] { return endClients(); };
    job.progressed = [this] (double ratio) { showProgress (ratio); };
    job.finished = std::move (finished);
    showProgress (0);                                       // the client is gone; a slow server may let the user wait
    worker = std::make_unique<CMyThread> (std::move (job));
}

// One that still runs was started again, or on another display: its user may be in the middle of an order.
bool Upgrade::endClients()
{
    // Only the client's own program leads to the question; other names in processNames are ended
    // below without one.
    if (! sys::findProcesses (params.clientPath.filename().string(), program).empty())
    {
        writeLog ("a client runs, its user is asked");
        // Dialogs belong to the message thread, so the worker posts the question and waits for the
        // promise. It is shared because the posted call must be copyable and may run after this
        // method has returned.
        const auto answer = std::make_shared<std::promise<bool>>();
        auto given = answer->get_future();
        juce::MessageManager::callAsync ([answer, life = std::weak_ptr<void> (alive)] { answer->set_value (! life.expired() && askToEndClient()); });
        // Waits in short steps: the message thread may itself be in the destructor, waiting for
        // this worker, and could then never answer.
        while (given.wait_for (100ms) != std::future_status::ready)
            if (juce::Thread::currentThreadShouldExit())
                return false;
        if (! given.get())
            return false;
    }
    killClients (findClients (params));
    return true;
}

void Upgrade::startUpgradeJob()
{
    showWindow (L"正在退出客户端 ...");
    closeClientsThen ([this]
    {
        // With offered set, readPackage() holds the package to that version. The jobs of
        // runRepair() leave it empty and are judged as repairs.
        startWorker ({ .packageUrl = params.packageUrl, .offered = params.newVersion }, [this] (bool ok, auto& error) { finishJob (ok, error); });
    });
}

void Upgrade::startRepairJob (const std::string& text)
{
    CQNCommonDialog::sharedTitle = juce::String (L"配置更新");
    if (auto* window = findParentComponentOfClass<CQNCommonDialog>())
    {
        window->setName (CQNCommonDialog::sharedTitle);
        window->setSize (480, 100);
    }
    showWindow (L"正在退出客户端 ...");
    // The text is parsed before the thread starts, and the value travels with the closure until
    // the clients have been waited for.
    closeClientsThen ([this, wanted = juce::JSON::parse (juce::String::fromUTF8 (text.c_str()))] { runRepair (wanted); });
}

// A folder of the program itself and none of its user's: what stands in the text may not lead anywhere else.
static bool mayClear (const fs::path& program, const fs::path& folder)
{
    std::error_code error;
    // An empty path would mean the program folder itself, and an absolute one would replace it
    // when joined with "/".
    if (folder.empty() || folder.is_absolute() || isUsers (folder) || *folder.begin() == "upgrade")     // the key for all that follow
        return false;
    for (auto& part : folder)
        if (part == "." || part == "..")
            return false;
    // Resolving both sides finds links: if "data" in the program folder points to another place,
    // the left side names that place, the right side still ends in "data", and the folder is
    // refused.
    return fs::weakly_canonical (program / folder, error) == fs::weakly_canonical (program, error) / folder && fs::is_directory (program / folder, error);
}

// Folders are cleared as part of the first installation: when that fails, they are still there.
void Upgrade::runRepair (const juce::var& wanted)
{
    CMyThread::Job job;
    juce::String failure;
    // A refused folder does not stop the others; failure keeps the last one refused.
    for (int i = 0; i < wanted["clear_dirs"].size(); ++i)
    {
        auto entry = wanted["clear_dirs"][i].toString();
        // "cache\old\" becomes "cache/old". A "/" left at the end would add an empty last part to
        // the path.
        const auto folder = fs::path (entry.replaceCharacter ('\\', '/').trimCharactersAtEnd ("/").toStdString());
        const bool may = mayClear (program, folder);
        writeLog ("delete dir " + entry.toStdString() + (may ? " success" : " fail"));
        if (may)
            job.cleared.insert (folder);
        else
            failure = juce::String (L"文件删除失败：") + entry;
    }

    const auto name = wanted["update_file_zip"].toString();
    const bool goesOn = wanted["isUpgrade"];
    const auto finish = [this] (bool ok, const juce::String& error) { finishJob (ok, error); };
    writeLog ("zip file: " + name.toStdString());

    // Only a plain file name is taken, as it is joined to a folder below; a separator or a leading
    // dot could lead elsewhere.
    if (name.isNotEmpty() && (name.containsAnyOf ("/\\") || name.startsWith (".")))
        return finish (false, name);

    // Nothing to install: the job has only folders to clear, and without any of those it is
    // finished at once.
    if (name.isEmpty() && ! goesOn)
    {
        if (job.cleared.empty())
            return finish (failure.isEmpty(), failure);
        // A folder refused above makes the whole repair fail even when the rest was cleared, and
        // its text goes before the worker's.
        return startWorker (job, [finish, failure] (bool ok, auto& error) { finish (ok && failure.isEmpty(), failure.isEmpty() ? error : failure); });
    }

    if (name.isEmpty())
    {
        job.packageUrl = params.packageUrl;
        return startWorker (job, finish);
    }

    // The package lies beside the program folder, not in it: for "/opt/app" and "fix.zip" this is
    // "/opt/fix.zip".
    job.localPackage = program.parent_path() / name.toStdString();
    startWorker (job, [this, finish, goesOn] (bool ok, const juce::String& error)
    {
        if (! ok)
            writeLog ("upgrade fail");
        // With isUpgrade set the download follows even when the local package failed, and finish
        // gets the result of the download alone. The folders to clear were part of the first job
        // and are not passed on.
        if (! goesOn)
            return finish (ok, error);
        juce::MessageManager::callAsync ([this, finish, life = std::weak_ptr<void> (alive)]        // the worker is still speaking
        {
            if (! life.expired())
                startWorker ({ .packageUrl = params.packageUrl }, finish);
        });
    });
}

void Upgrade::showProgress (double ratio)
{
    // Each call brings a share to add, not a total.
    progress += ratio;
    // The small addition makes up for rounding: 0.1 added eight times is slightly below 0.8 and
    // would show as 79. The limit is for a second job, which adds to a sum that is already near
    // 1.0.
    const int percent = juce::jmin (100, int (progress * 100.0 + 1e-6));
    status.setText (juce::String (L"下载进度：  （") + juce::String (percent) + juce::String (L"%）"), juce::dontSendNotification);
    if (progress >= 1.0)
        progress = 0.999;                                   // a full bar would be drawn empty
}

void Upgrade::finishJob (bool ok, const juce::String& error)
{
    if (auto* window = getTopLevelComponent())
        window->setVisible (false);

    if (ok)
    {
        // A repair that succeeds shows no dialog; the client just comes back.
        if (lastCommand != repair)
            showSuccessDialog();
        // Done before the client starts, while it is not using the folder. A failure is only
        // logged, since the update itself is in place.
        if (! clearFolder (program, "cef_cache"))
            writeLog ("fail delete cef_cache");
        openClient (params);
    }
    else if (error.isNotEmpty())
    {
        writeLog (error.toStdString());
        showFailureDialog (error);
    }

    busy = false;
    quitUpgrader();
    writeLog ("----------------------------------------------- over ------------------------------------------------\n\n");
}
