#pragma once

// Fetches what the market library needs before the day begins. One for the program; message thread.

#include <memory>

#include "settings/SingleInstance.h"

class PreMarket_Data final : public SingleInstance<PreMarket_Data>
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void onPremarketLoaded() = 0;
        virtual void onPremarketFailed() = 0;
    };

    void setListener (Listener* newListener)    { listener = newListener; }
    void clearListener()                        { listener = nullptr; }

    void start();                               // an answer to an earlier start counts no more

private:
    friend class SingleInstance<PreMarket_Data>;
    PreMarket_Data() = default;
    void finish (bool ok);

    Listener* listener = nullptr;
    std::shared_ptr<void> current;              // the request under way
};
