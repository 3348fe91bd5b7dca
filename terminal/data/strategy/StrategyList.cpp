#include "data/strategy/StrategyList.h"

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "data/mystock/MyStockInterFaceBase.h"
#include "data/strategy/StrategySseMgr.h"
#include "settings/ReadJson.h"

StrategyList::StrategyList (const char* type) : noticeType (type) {}

StrategyList::~StrategyList()
{
    alive.reset();

    if (listenerId >= 0)
        StrategySseMgr::getInstance()->removeListener (listenerId);
}

int StrategyList::checkName (const juce::String& name, bool exists)
{
    return name.isEmpty()                     ? nameEmpty
         : name.length() > maxNameLength      ? nameTooLong
         : exists                             ? nameTaken
         : ! isValidGroupNameText (name)      ? nameHasBadCharacter
                                              : done;
}

std::optional<StrategyUser> StrategyList::listUser()
{
    return CUserMgr::getInstance()->isVisitor() ? std::nullopt : strategyUser();
}

void StrategyList::followUser (const std::string& id)
{
    if (std::exchange (owner, id) == id)
        return;

    ++session;
    unansweredChanges = 0;
    loaded = outdated = false;
    takeList ({});
    onChanged.call (strategiesLoaded, done, {});
}

//==============================================================================
void StrategyList::requestStrategyList()
{
    const auto user = listUser();
    followUser (user ? user->id : std::string());

    if (! user)
        return;

    listen();
    outdated = false;
    const auto take = [this, id = user->id, number = ++requests, before = changes] (const std::string& answer)
    {
        takeListAnswer (answer, id, number, before);
    };
    juce::Timer::callAfterDelay (answerLimit, [this, take, number = requests, token = std::weak_ptr<void> (alive)]
    {
        if (! token.expired() && number == requests && number != newestAnswer)
            take ({});
    });
    askForList (*user, bindReplyToMessageThread (alive, [take] (const std::string& answer, auto&&, mdlink::getter_indicator status)
    {
        take (status == mdlink::indicatorFailed ? std::string() : answer);
    }));
}

void StrategyList::takeListAnswer (const std::string& text, const std::string& user, int request, int changesBefore)
{
    if (user != owner || request < newestAnswer)
        return;

    newestAnswer = request;
    const StrategyAnswer answer (text);

    if (! answer.isAccepted())
    {
        if (! std::exchange (retrying, true))
            juce::Timer::callAfterDelay (retryPause, [this, token = std::weak_ptr<void> (alive)]
            {
                if (token.expired())
                    return;

                retrying = false;
                requestStrategyList();
            });
        return;
    }

    if (unansweredChanges > 0)                                  // it may not know yet what the user did
    {
        outdated = true;
        return;
    }

    if (changesBefore != changes)
        return requestStrategyList();

    const auto* list = answer.data.getArray();
    loaded = true;
    takeList (list != nullptr ? *list : juce::Array<juce::var>());
    onChanged.call (strategiesLoaded, done, {});

    if (outdated)
        requestStrategyList();
}

//==============================================================================
bool StrategyList::sendChange (Change change)
{
    const auto user = listUser();

    if (! user || (! owner.empty() && owner != user->id))       // somebody else has signed in, and the list has not followed yet
    {
        change.undo();
        onChanged.call (change.operation, failed, failureText (change.operation));
        return false;
    }

    owner = user->id;
    ++unansweredChanges;
    const auto sent = std::make_shared<Sent> (std::move (change), session, ++changes);

    // A service that keeps silent leaves the user believing what he sees.
    juce::Timer::callAfterDelay (answerLimit, [this, sent, token = std::weak_ptr<void> (alive)]
    {
        if (! token.expired() && ! sent->settled)
            takeChangeAnswer (*sent, {});
    });

    sent->send (*user, CUserMgr::getInstance()->getMacAddress(), bindReplyToMessageThread (alive, [this, sent]
        (const std::string& answer, auto&&, mdlink::getter_indicator status)
    {
        takeChangeAnswer (*sent, status == mdlink::indicatorFailed ? std::string() : answer);
    }));
    onEdited.call();
    return true;
}

void StrategyList::takeChangeAnswer (Sent& sent, const std::string& text)
{
    if (sent.session != session)
        return;

    if (std::exchange (sent.settled, true))                     // undone already: the service knows what became of it
        return requestStrategyList();

    --unansweredChanges;
    settleChange (sent, text);

    if (outdated && unansweredChanges == 0)
        requestStrategyList();
}

void StrategyList::settleChange (Sent& sent, const std::string& text)
{
    const StrategyAnswer answer (text);

    if (answer.isAccepted())
    {
        if (sent.accept (answer.data) == Accepted::listNeeded)
            requestStrategyList();

        return onChanged.call (sent.operation, done, {});
    }

    sent.undo();

    if (! answer.isReadable || sent.number != changes)          // unknown, or later changes stand on this one
        requestStrategyList();

    auto message = ! answer.isReadable          ? juce::String (L"操作结果未知，请以列表状态为准！")
                 : answer.message.isNotEmpty()  ? answer.message
                                                : failureText (sent.operation);

    if (sent.addToFailure)
        message << sent.addToFailure();

    onChanged.call (sent.operation, failed, message);
}

//==============================================================================
void StrategyList::listen()
{
    if (listenerId < 0)
        listenerId = StrategySseMgr::getInstance()->addListener ([this] (const std::string& notice)
        {
            callOwner (alive, [this, notice] { takeNotice (notice); });
        });
}

// The user changed the list on another computer.
void StrategyList::takeNotice (const std::string& text)
{
    const auto notice = parseJson (juce::String::fromUTF8 (text.c_str()));
    const auto device = notice["dk"].toString();

    if (notice["type"].toString().equalsIgnoreCase (noticeType) && device.isNotEmpty()
        && ! device.equalsIgnoreCase (juce::String (CUserMgr::getInstance()->getMacAddress())))
    {
        if (requests == newestAnswer)
            requestStrategyList();
        else
            outdated = true;                                    // many changes elsewhere are one question here
    }
}
