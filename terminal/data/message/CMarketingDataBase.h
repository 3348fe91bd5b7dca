#pragma once

// Texts that the service wants to be shown: the record of a stock pool, and the advertisement that leads to it. Owned by whoever
// shows them; message thread.

#include <memory>

#include "mdlink/types.h"

class CMarketingDataBase
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void marketingDataChanged() = 0;
    };

    virtual ~CMarketingDataBase() = default;
    virtual void request() {}

    void setListener (Listener* l)                  { listener = l; }
    const std::string& getContent() const           { return content; }

protected:
    mdlink::ServiceCallback makeCallback();         // an answer without content, or after our end, changes nothing

private:
    std::string content;
    Listener* listener = nullptr;
    std::shared_ptr<void> aliveToken = std::make_shared<int>();
};

struct Secdata final : CMarketingDataBase   { void request() override; };
struct SecAD final : CMarketingDataBase     { void request() override; };
