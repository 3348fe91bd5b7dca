// From the start of the real program to its first painted list, as seen on the screen, and its memory then. A window that
// lies over the middle of the page does not matter: the upper left corner is looked at.

#include <X11/Xlib.h>
#include <X11/Xutil.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "Goals.h"
#include "sys/Processes.h"

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

namespace {

// Figures in red, green and white on a dark or light ground bring many shades; an empty page has a handful.
bool isListPainted (Display* display)
{
    constexpr int x = 60, y = 110, width = 500, height = 120, shades = 60;
    auto* image = XGetImage (display, DefaultRootWindow (display), x, y, width, height, AllPlanes, ZPixmap);
    if (image == nullptr)
        return false;
    std::set<unsigned long> colours;
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column)
            colours.insert (XGetPixel (image, column, row));
    XDestroyImage (image);
    return colours.size() > shades;
}

double memoryOf (pid_t id)
{
    std::ifstream status ("/proc/" + std::to_string (id) + "/status");
    for (std::string line; std::getline (status, line);)
        if (line.starts_with ("VmRSS:"))
            return std::atof (line.c_str() + 6) / 1024;
    return 0;
}

double middle (std::vector<double> values)
{
    std::sort (values.begin(), values.end());
    return values[values.size() / 2];
}

}

int main()
{
    constexpr int starts = 6;                                   // the first one warms the disk
    auto* display = XOpenDisplay (nullptr);
    std::vector<double> times, memory;

    for (int i = 0; display != nullptr && i < starts; ++i)
    {
        const auto begin = Clock::now();
        const auto id = sys::startProgram ("./Vorantis", {});
        if (! id)
            return 1;
        while (! isListPainted (display) && Clock::now() - begin < 30s)
            std::this_thread::sleep_for (3ms);
        const auto time = std::chrono::duration<double> (Clock::now() - begin).count();
        std::printf ("%s%.2f s, %.0f MB\n", i == 0 ? "first start " : "", time, memoryOf (*id));
        if (i > 0)
        {
            times.push_back (time);
            memory.push_back (memoryOf (*id));
        }
        if (! sys::endProcess (*id, 15s))
            return 1;
        while (isListPainted (display))
            std::this_thread::sleep_for (10ms);
    }

    if (times.empty())
        return 1;
    goalAtMost ("start.painted", middle (times), "s", 0.3);
    goalAtMost ("start.memory", middle (memory), "MB", 150);
}
