#include "WayOut.h"

#include <utility>

static constexpr const char* ownQuestion = "a question";

std::string askerOf (WebKitURIRequest* request)
{
    auto* headers = webkit_uri_request_get_http_headers (request);
    const auto* referer = headers != nullptr ? soup_message_headers_get_one (headers, "Referer") : nullptr;
    return referer != nullptr ? referer : "";
}

WayOut::WayOut (const sys::OwnPages& own, Page& p, const Visit& v) : ownPages (own), page (p), visit (v) {}

void WayOut::pageTells (const std::string& what)
{
    wish = what;
}

bool WayOut::takeQuestion()
{
    return std::exchange (wish, {}) == ownQuestion;
}

bool WayOut::isGuarded() const
{
    return visit.hasArrived() && page.hasStrangers && page.isOwn;
}

bool WayOut::mayTakePlace (WebKitNavigationAction* action)
{
    auto* request = webkit_navigation_action_get_request (action);
    const std::string address = webkit_uri_request_get_uri (request);
    bool isOwnStep = ! page.target.empty();

    if (! webkit_navigation_action_is_redirect (action))
    {
        isOwnStep = address == std::exchange (wish, {}) || ownPages.contains (askerOf (request))
                 || webkit_navigation_action_get_navigation_type (action) == WEBKIT_NAVIGATION_TYPE_BACK_FORWARD;
        page.target = isOwnStep ? address : page.target;                                // an advertisement that moves changes nothing
    }

    // A frame of others may lead to an own page, as after a payment, but not act there.
    const bool isVisit = ownPages.contains (address) && g_strcmp0 (webkit_uri_request_get_http_method (request), "POST") != 0;
    return isOwnStep || isVisit || ! isGuarded();
}
