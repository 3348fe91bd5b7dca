#pragma once

// The browser program's command line.

#include <array>
#include <cstdint>
#include <optional>
#include <string>

struct BrowserOptions
{
    int messageId = 0;
    std::string background;                         // "white", else the page is black until it has colours of its own
    std::uint32_t parentWindow = 0;
    std::optional<std::array<int, 4>> edges;        // left, top, right, bottom in the parent window
    int channel = -1;                               // the private line to the main program
    std::string service;                            // base address of the service's pages
    int textScale = 1000;                           // thousandths of the desktop's
    std::string run;                                // of the main program, another one each time
};

// Both read the raw line: the value ends at the next blank, and one without a blank behind it does not count.
int ParseMsgWindowId (const std::string& commandLine);
std::string ParseBkColor (const std::string& commandLine);

BrowserOptions readOptions (int count, char** arguments);
