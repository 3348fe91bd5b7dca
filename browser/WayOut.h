#pragma once

// Who may lead the shown page elsewhere: a frame of others leads no own page around it away. What the page does itself, and what its
// user does in it, is told apart by what it tells right before and by who asks. CBrowserHandler has one; its thread.

#include <webkit2/webkit2.h>

#include <string>

#include "Visit.h"
#include "sys/OwnPages.h"

class WayOut final
{
public:
    WayOut (const sys::OwnPages&, Page&, const Visit&);

    void pageTells (const std::string& what);                           // an own page is about to lead to this address; it or a frame, to ask
    bool takeQuestion();                                                // whether it told of the question that comes now

    bool isGuarded() const;                                             // the page has somebody in it who could lead it away
    bool mayTakePlace (WebKitNavigationAction*);                        // whether it is for the page or for a frame is not known

private:
    const sys::OwnPages& ownPages;
    Page& page;
    const Visit& visit;
    std::string wish;                                                   // what was told last
};

std::string askerOf (WebKitURIRequest*);                                // the page or the frame; empty: it does not tell, as no file does
