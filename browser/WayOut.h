#pragma once

// Who may lead the shown page elsewhere: a frame of others leads no own page around it away. What the page does itself, and what its
// user does in it, is told apart by what it tells beforehand and by who asks. CBrowserHandler has one; its thread.

#include <webkit2/webkit2.h>

#include <string>

#include "Visit.h"
#include "sys/OwnPages.h"

class WayOut final
{
public:
    WayOut (const sys::OwnPages&, const Page&, const Visit&);

    void pageTells (const std::string& what);                           // an own page or frame is about to ask, or to lead to this address
    bool takeQuestion();                                                // whether it told of the question that comes now

    void noteTarget (WebKitNavigationAction*);
    void noteAnswer (WebKitURIRequest*, const std::string& address, bool isFrame);
    bool mayTakePlace (const std::string& address) const;

private:
    const sys::OwnPages& ownPages;
    const Page& page;
    const Visit& visit;
    std::string wish;                                                   // what was told last
    std::string target;                                                 // where the page leads itself
};

std::string askerOf (WebKitURIRequest*);                                // the page or the frame; empty: it does not tell, as no file does
