#pragma once

// One list that the strategy service keeps for the signed-in user: what his selection strategies and his trades have in common.
// A change shows in the list at once and is then sent; what the service refuses, or never answers, is undone, and whoever
// listens is told. Each change keeps what it takes to undo it. The list belongs to one user: another one's sign-in empties it.
// Message thread.

#include <functional>
#include <memory>
#include <string>

#include "data/CallbackList.h"
#include "data/strategy/StrategyAnswer.h"
#include "mdlink/types.h"

enum eType_Operator { strategyAdded = 0, strategyDeleted = 1, strategyChanged = 2, strategiesLoaded = 3,
                      strategyStarted = 9, strategyStopped = 10 };

class StrategyList
{
public:
    enum Result { done = 0, noSuchStrategy = 1, nameTaken = 2, limitReached = 5, nameEmpty = 6, nameHasBadCharacter = 7,
                  nameTooLong = 8, failed = 10 };
    static constexpr size_t maxStrategies = 100;
    static constexpr int maxNameLength = 20;

    // What happened, `done` or `failed`, and for a failure the text to show. A list that was loaded or emptied says so too.
    CallbackList<eType_Operator, unsigned, const juce::String&> onChanged;

    CallbackList<> onEdited;            // the user's change is in the list, and on its way to the service

    void requestStrategyList();
    bool isLoaded() const               { return loaded; }      // false: nobody knows yet what the user has

    static inline int answerLimit = 15000, retryPause = 5000;   // milliseconds

protected:
    explicit StrategyList (const char* noticeType);
    virtual ~StrategyList();

    virtual void askForList (const StrategyUser&, const mdlink::ServiceCallback&) = 0;
    virtual void takeList (const juce::Array<juce::var>&) = 0;
    virtual juce::String failureText (eType_Operator) const = 0;        // when the service refuses without one

    // What an accepted change leaves open: the list may have become another one meanwhile.
    enum class Accepted { known, listNeeded };

    struct Change
    {
        eType_Operator operation;
        std::function<void (const StrategyUser&, const std::string& mac, const mdlink::ServiceCallback&)> send;
        std::function<Accepted (const juce::var& data)> accept;
        std::function<void()> undo;
        std::function<juce::String()> addToFailure;                     // may be empty
    };
    bool sendChange (Change);                                           // false: a visitor's is taken back

    std::weak_ptr<void> life() const    { return alive; }

    static int checkName (const juce::String&, bool exists);

private:
    struct Sent : Change
    {
        Sent (Change c, int s, int n) : Change (std::move (c)), session (s), number (n) {}
        const int session, number;
        bool settled = false;
    };

    static std::optional<StrategyUser> listUser();
    void followUser (const std::string& id);
    void takeListAnswer (const std::string& answer, const std::string& user, int request, int changesBefore);
    void takeChangeAnswer (Sent&, const std::string& answer);
    void settleChange (Sent&, const std::string& answer);
    void takeNotice (const std::string&);
    void listen();

    const juce::String noticeType;
    std::string owner;                                          // empty: a visitor, or nobody yet
    int session = 0;                                            // counts the owners
    bool loaded = false, retrying = false;
    bool outdated = false;                                      // asked for again as soon as what is on its way has been answered
    int requests = 0, newestAnswer = 0, changes = 0, unansweredChanges = 0, listenerId = -1;

    std::shared_ptr<void> alive = std::make_shared<int>();

    JUCE_DECLARE_NON_COPYABLE (StrategyList)
};
