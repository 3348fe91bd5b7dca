// A web page in a panel, from the panel's making to its first painted frame on the screen: with a browser program that stands
// ready, and with one that has yet to start. And what a page costs in memory that nobody shares.

#include <X11/Xlib.h>
#include <X11/Xutil.h>

#include <algorithm>
#include <fstream>
#include <set>

#include "Goals.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/PageServices.h"
#include "frame/page/ReadJson.h"
#include "pages/web/CWebComponentMgr.h"
#include "pages/web/Web_Component.h"
#include "pages/web/install.h"
#include "sys/Files.h"
#include "sys/Processes.h"
#include "sys/gui/CopyData.h"

namespace {

// The same colour as the background that main() writes into bench.html. Change both together, or
// isPainted() never sees the page.
constexpr unsigned long pageColour = 0x0a7b5c;

// Takes the reports of the browser programs, as the main window does.
struct Host final : juce::DocumentWindow, sys::gui::CopyDataReceiver
{
    Host() : DocumentWindow ("host", juce::Colours::black, 0)
    {
        setSize (1280, 768);
        addToDesktop (juce::ComponentPeer::windowAppearsOnTaskbar);
        setVisible (true);
        // The content is a member of this window, so the window must not delete it.
        setContentNonOwned (&content, false);
        content.setSize (1280, 740);
        pageServices().mainContent = &content;
    }

    void handleCopyData (int, const juce::String& text) override
    {
        juce::var message;
        readJson (text, message);
        message.getDynamicObject()->setProperty ("FunctionNo", 207);
        // The page services get the message first. What they do not handle goes on to the web
        // pages, with the FunctionNo set above in its text.
        if (! pageServices().handleBrowserMessage (207, message))
            ComponentRouter::getInstance()->sendToWebBrowsers (messageText (message));
    }

    juce::Component content;
};

void run (int milliseconds)                                     { juce::MessageManager::getInstance()->runDispatchLoopUntil (milliseconds); }

bool isPainted (Display* display, juce::Point<int> at)
{
    // Reads one pixel of the root window, thus what the screen really shows there, even if another
    // process drew it.
    auto* image = XGetImage (display, DefaultRootWindow (display), at.x, at.y, 1, 1, AllPlanes, ZPixmap);
    // The mask leaves the 24 bits of colour and drops what may stand above them. No image counts
    // as not painted.
    const bool painted = image != nullptr && (XGetPixel (image, 0, 0) & 0xffffff) == pageColour;
    if (image != nullptr)
        XDestroyImage (image);
    return painted;
}

double openPage (Host& host, Display* display)
{
    const auto middleOfPage = host.content.getScreenBounds().getCentre();
    // All pages have the same colour: a leftover pixel would end the measurement below at once.
    while (isPainted (display, middleOfPage))                   // the page before is still on the screen
    {
        host.repaint();
        run (5);
    }

    // The clock starts before the page is made, so its construction counts.
    const auto begin = juce::Time::getMillisecondCounterHiRes();
    Web_Component page ("WebBrowser", {}, {}, "#localfile#/bench.html");
    page.setBounds (host.content.getLocalBounds());
    host.content.addAndMakeVisible (page);
    const auto time = [&] { return juce::Time::getMillisecondCounterHiRes() - begin; };
    // After 60 seconds the wait ends and that time is returned, which then fails the aim.
    while (! isPainted (display, middleOfPage) && time() < 60000)
        run (1);
    return time();
}

// Of a browser program and all that it has started, in MB.
double privateMemory (pid_t browser)
{
    std::set<int> family { browser };
    double sum = 0;
    // Each pass adds the children of processes already known. A grandchild listed before its
    // parent is missed by one pass and caught by the next, so four passes reach at least four
    // levels down.
    for (int generation = 0; generation < 4; ++generation)
        for (auto& entry : std::filesystem::directory_iterator ("/proc"))
            if (const int id = std::atoi (entry.path().filename().c_str()); id > 0)
            {
                // Names in /proc that are no numbers gave 0 above and were skipped. The 5 below is
                // the length of "PPid:".
                std::ifstream status (entry.path() / "status");
                for (std::string line; std::getline (status, line);)
                    if (line.starts_with ("PPid:") && family.contains (std::atoi (line.c_str() + 5)))
                        family.insert (id);
            }
    for (const int id : family)
    {
        std::ifstream map ("/proc/" + std::to_string (id) + "/smaps_rollup");
        for (std::string line; std::getline (map, line);)
            if (line.starts_with ("Private_Clean:") || line.starts_with ("Private_Dirty:"))
                sum += std::atof (line.c_str() + 14) / 1024;
    }
    return sum;
}

// Takes a copy to sort and needs at least one value. With an even count it gives the upper of the
// two in the middle: of 30 values the 16th.
double middle (std::vector<double> values)
{
    std::sort (values.begin(), values.end());
    return values[values.size() / 2];
}

}

int main()
{
    juce::JUCEApplicationBase::createInstance = [] () -> juce::JUCEApplicationBase* { return nullptr; };
    juce::ScopedJuceInitialiser_GUI gui;
    const auto file = sys::programFile ("Page/html/bench.html");
    // The stream is a temporary, so the file is closed and complete when this statement ends.
    std::ofstream (file) << "<!DOCTYPE html><body style='background:#0a7b5c'>";

    auto* display = XOpenDisplay (nullptr);
    std::vector<double> cold, ready;
    double memory = 0;
    {
        Host host;
        for (int i = 0; i < 6; ++i)
        {
            installWebPages();                                  // a new pool, empty
            const auto first = openPage (host, display);
            // Six rounds therefore give five cold values, but thirty from the pool.
            if (i > 0)                                          // the first one warms the disk
                cold.push_back (first);
            for (int n = 0; n < 5; ++n)
            {
                // Time for the pool to get a program ready before the next page asks for one.
                run (200);
                ready.push_back (openPage (host, display));
            }
            // Each round overwrites this; the last one is reported. It must come before the
            // release below, while a browser program still runs.
            memory = privateMemory (sys::findProcesses ("ZP_Browser").front().id);
            pageServices().releases["CWebComponentMgr"]();
        }
    }
    my_stock_interface_mgr::releaseInstance();
    std::filesystem::remove (file);
    std::printf ("from the pool %.0f ms, slowest %.0f; with a program that starts %.0f ms; %.0f MB\n", middle (ready),
                 *std::max_element (ready.begin(), ready.end()), middle (cold), memory);
    goalAtMost ("browser.from-the-pool", middle (ready), "ms", 150);
    goalAtMost ("browser.new-program", middle (cold), "ms", 900);
    goalAtMost ("browser.private-memory", memory, "MB", 150);
}
