// From the start of the real program to its page with the first prices, those of the indices at its foot, as seen on the screen,
// and its memory then. The program runs in a folder of its own.

#include <X11/Xlib.h>
#include <X11/Xutil.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>
#include <vector>

#include "Goals.h"
#include "sys/Processes.h"

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;
namespace fs = std::filesystem;

namespace {

// Prices are red or green, and nothing else is where the indices stand.
bool arePricesPainted (Display* display)
{
    constexpr int x = 20, width = 900, height = 18, enough = 100;
    auto* image = XGetImage (display, DefaultRootWindow (display), x, DisplayHeight (display, DefaultScreen (display)) - height - 2, width, height, AllPlanes, ZPixmap);
    if (image == nullptr)
        return false;
    int coloured = 0;
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column)
        {
            const auto pixel = XGetPixel (image, column, row);
            coloured += std::abs (int (pixel >> 16 & 255) - int (pixel >> 8 & 255)) > 60;
        }
    XDestroyImage (image);
    return coloured > enough;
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

    const auto folder = fs::temp_directory_path() / ("start" + std::to_string (getpid()));
    fs::copy (".", folder, fs::copy_options::recursive);
    fs::remove_all (folder / "UserCustom");
    fs::remove_all (folder / "system/mdlink");

    for (int i = 0; display != nullptr && i < starts; ++i)
    {
        const auto begin = Clock::now();
        const auto id = sys::startProgram (folder / "Vorantis", {});
        if (! id)
            return 1;
        while (! arePricesPainted (display) && Clock::now() - begin < 5s)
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
        while (arePricesPainted (display))
            std::this_thread::sleep_for (10ms);
    }

    fs::remove_all (folder);
    if (times.empty())
        return 1;
    goalAtMost ("start.painted", middle (times), "s", 0.3);
    goalAtMost ("start.memory", middle (memory), "MB", 150);
}
