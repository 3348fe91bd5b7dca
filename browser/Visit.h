#pragma once

// What the engine shows, and what the main program has asked for. CBrowserHandler keeps one of each.

#include <webkit2/webkit2.h>

#include <set>
#include <string>

struct Page                                         // what the engine shows
{
    WebKitBackForwardListItem* place = nullptr;     // only to compare
    bool isBlank = true;
    bool isOwn = false;                             // the page itself, whatever its frames are
    bool hasStrangers = false;                      // the page or one of its frames is somebody else's
    bool isShown = false;
};

struct Visit                                        // from one address of the main program to the next
{
    std::string home;                               // that address, as the engine writes it. Escape stops there,
    WebKitBackForwardListItem* arrival = nullptr;   // and where it has led; only to compare
    std::set<std::string> forms {};                 // addresses that forms were sent to
    gint64 clickedAt = 0;                           // by the user, who has not got anything for it yet
    gint64 askedAt = 0;                             // when the last question came
    int dialogCount = 0;

    bool hasArrived() const                         { return arrival != nullptr; }
};
