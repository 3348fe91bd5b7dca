// Replaces the client's files. The client starts it, tells it what to do over a pipe, and ends; it starts the client again.

#include <juce_gui_basics/juce_gui_basics.h>
#include <unistd.h>

#include "Upgrade.h"
#include "UpgradeLog.h"
#include "sys/Files.h"
#include "sys/Processes.h"
#include "sys/Zone.h"
#include "window/Dialogs.h"
#include "window/LookAndFeel_S1.h"

class UpgradeApplication final : public juce::JUCEApplication
{
public:
    const juce::String getApplicationName() override        { return "Upgrade"; }
    const juce::String getApplicationVersion() override     { return "1.0.10"; }
    bool moreThanOneInstanceAllowed() override              { return true; }
    void systemRequestedQuit() override                     { sys::requestQuit(); }

    void initialise (const juce::String&) override
    {
        juce::LinuxEventLoop::registerFdCallback (sys::quitSignal(), [this] (int descriptor)
        {
            char received[128];
            while (read (descriptor, received, sizeof (received)) > 0) {}
            quit();
        });
        writeLog ("----------------------------------------------- start -----------------------------------------------");

        // One argument, whatever stands in it.
        const auto params = parseCommandLine (getCommandLineParameterArray().joinIntoString (" ").toStdString());
        if (! params)
        {
            writeLog ("param error, exit");
            return quit();
        }

        look = std::make_unique<LookAndFeel_S1>();
        juce::LookAndFeel::setDefaultLookAndFeel (look.get());
        upgrade = std::make_unique<Upgrade> (*params);
        window = std::make_unique<CQNCommonDialog> (CQNCommonDialog::sharedTitle, *upgrade, 0, 480, 190);
        window->setVisible (true);
    }

    void shutdown() override
    {
        juce::LinuxEventLoop::unregisterFdCallback (sys::quitSignal());
        window.reset();
        upgrade.reset();
        juce::LookAndFeel::setDefaultLookAndFeel (nullptr);
        look.reset();
    }

private:
    std::unique_ptr<LookAndFeel_S1> look;
    std::unique_ptr<Upgrade> upgrade;
    std::unique_ptr<CQNCommonDialog> window;
};

static juce::JUCEApplicationBase* createApplication()
{
    return new UpgradeApplication();
}

int main (int argc, char** argv)
{
    std::error_code error;
    const auto program = fs::read_symlink ("/proc/self/exe", error);
    sys::enterProgramFolder();

    // In the client's place: an update was ended while its files moved in. They go on, then the client runs.
    if (program.filename() != "Upgrade")
    {
        if (Installer::finishMoves (program))
            ::execv (program.c_str(), argv);
        std::fputs ("the update cannot be finished\n", stderr);
        return 1;
    }

    if (argc == 2 && std::string_view (argv[1]) == "clear")
    {
        Installer::removeRemains (program.parent_path());
        return 0;
    }

    sys::quitSignal();
    juce::JUCEApplicationBase::createInstance = &createApplication;
    return juce::JUCEApplicationBase::main (argc, const_cast<const char**> (argv));
}
