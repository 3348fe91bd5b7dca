/*
 * Splits the command line at "?" into fields whose meaning lies in their position. Six are
 * required; a seventh replaces the default process names.
 */
#include "UpgradeParams.h"

#include <cstdlib>

#include "UpgradeLog.h"

static std::vector<std::string> splitText (const std::string& text, char separator)
{
    std::vector<std::string> pieces { "" };
    for (const char c : text)
        if (c == separator)
            pieces.emplace_back();
        else
            pieces.back() += c;
    return pieces;
}

// The client writes a "?" of the address as "%3F", for it would end the field.
static std::string addressOf (std::string text)
{
    // Ends because each replacement removes a "%3F" and adds none.
    for (std::size_t at; (at = text.find ("%3F")) != text.npos;)
        text.replace (at, 3, 1, '?');
    return text;
}

std::optional<UpgradeParams> parseCommandLine (const std::string& text)
{
    if (text.empty())
        return {};

    writeLog ("cmdline: " + text);
    const auto pieces = splitText (text, '?');
    if (pieces.size() < 6)
    {
        writeLog ("commandline parameter error");
        return {};
    }

    // A last field that is no number gives 0.
    UpgradeParams params { pieces[0], pieces[1], addressOf (pieces[2]), pieces[3], pieces[4], std::atoi (pieces[5].c_str()) };
    if (pieces.size() > 6)
    {
        params.processNames = splitText (pieces[6], ',');
        // A blank name would stand for no process.
        std::erase_if (params.processNames, [] (auto& name) { return name.find_first_not_of (" \t\r\n") == name.npos; });
    }
    return params;
}
