/*
 * Fetches a text for the current user and keeps it for display. request() turns the user's id into
 * a number and passes on the callback, which stores the answer and then tells the listener;
 * without a number nothing is sent.
 */
#include "data/message/CMarketingDataBase.h"

#include <charconv>
#include <optional>

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "mdlink/messages.h"

mdlink::ServiceCallback CMarketingDataBase::makeCallback()
{
    return bindReplyToMessageThread (aliveToken, [this] (std::string answer, std::string, mdlink::getter_indicator indicator)
    {
        if (indicator != mdlink::indicatorDone || answer.empty())
            return;
        // Stored before the listener is told, so that getContent() already returns the new text.
        content = std::move (answer);
        if (listener != nullptr)
            listener->marketingDataChanged();
    });
}

// None for a visitor, and for an id that is no number.
static std::optional<std::int64_t> userNumber()
{
    const auto* user = CUserMgr::getInstance()->getCurrentUser();
    std::int64_t number = 0;
    if (user == nullptr)
        return {};
    const auto* end = user->id.data() + user->id.size();
    const auto [last, error] = std::from_chars (user->id.data(), end, number);
    // The whole id must be digits: "12a" parses as 12 but stops before the end.
    return error == std::errc() && last == end ? std::optional (number) : std::nullopt;
}

void Secdata::request()
{
    if (const auto user = userNumber())
        yxhd::QNdata_getZhanJi (*user, makeCallback());
}

void SecAD::request()
{
    if (const auto user = userNumber())
        yxhd::QNdata_getADWithZhanJi (*user, makeCallback());
}
