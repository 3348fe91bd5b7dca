#include "WayOut.h"

#include <utility>

static constexpr const char* ownQuestion = "a question";

std::string askerOf (WebKitURIRequest* request)
{
    auto* headers = webkit_uri_request_get_http_headers (request);
    const auto* referer = headers != nullptr ? soup_message_headers_get_one (headers, "Referer") : nullptr;
    return referer != nullptr ? referer : "";
}

WayOut::WayOut (const sys::OwnPages& own, const Page& p, const Visit& v) : ownPages (own), page (p), visit (v) {}

void WayOut::pageTells (const std::string& what)
{
    wish = what;
}

bool WayOut::takeQuestion()
{
    return std::exchange (wish, {}) == ownQuestion;
}

// For what gets no answer, and for pages that do not tell that they ask. An advertisement that moves by itself changes nothing.
void WayOut::noteTarget (WebKitNavigationAction* action)
{
    auto* request = webkit_navigation_action_get_request (action);
    const std::string address = webkit_uri_request_get_uri (request);
    const bool isByUser = webkit_navigation_action_is_user_gesture (action);

    if (webkit_navigation_action_is_redirect (action))
        target = isByUser && ! target.empty() ? address : target;
    else if (address == wish)
        target = std::exchange (wish, {});
    else if (ownPages.contains (askerOf (request)))
        target = isByUser ? address : target;                   // else it may be for a frame
    else if (isByUser || address == target)
        target.clear();
}

void WayOut::noteAnswer (WebKitURIRequest* request, const std::string& address, bool isFrame)
{
    if (isFrame && address == target)
        target.clear();                                         // it was not meant for the page
    else if (! isFrame && ownPages.contains (askerOf (request)))
        target = address;
}

bool WayOut::mayTakePlace (const std::string& address) const
{
    return ! visit.hasArrived() || ! page.hasStrangers || ! page.isOwn || address == target || ownPages.contains (address);
}
