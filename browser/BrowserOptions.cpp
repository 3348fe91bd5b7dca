#include "BrowserOptions.h"

#include <cstdio>
#include <cstdlib>

static std::string valueOf (const std::string& commandLine, const std::string& key)
{
    const auto at = commandLine.find (key);
    const auto begin = at + key.size();
    const auto end = at == commandLine.npos ? at : commandLine.find (' ', begin);
    return end != commandLine.npos ? commandLine.substr (begin, end - begin) : std::string();
}

int ParseMsgWindowId (const std::string& commandLine)
{
    return std::atoi (valueOf (commandLine, "msgWindowID=").c_str());
}

std::string ParseBkColor (const std::string& commandLine)
{
    return valueOf (commandLine, "bkColor=");
}

BrowserOptions readOptions (int count, char** arguments)
{
    std::string line;
    BrowserOptions options;

    for (int i = 1; i < count; ++i)
    {
        const std::string argument = arguments[i];
        line += argument + (i + 1 < count ? " " : "");
        const auto equals = argument.find ('=');
        const auto key = argument.substr (0, equals), value = equals == argument.npos ? std::string() : argument.substr (equals + 1);
        std::array<int, 4> edges {};

        if (key == "--parent-win")
            options.parentWindow = std::uint32_t (std::max (0L, std::atol (value.c_str())));
        else if (key == "--size" && std::sscanf (value.c_str(), "%d,%d,%d,%d", &edges[0], &edges[1], &edges[2], &edges[3]) == 4)
            options.edges = edges;
        else if (key == "--channel")
            options.channel = std::atoi (value.c_str());
        else if (key == "--service")
            options.service = value;
        else if (key == "--text-scale")
            options.textScale = std::atoi (value.c_str());
        else if (key == "--run")
            options.run = value;
    }

    options.messageId = ParseMsgWindowId (line);
    options.background = ParseBkColor (line);
    return options;
}
