#pragma once

// Page "BlockList": the list of one block, such as all sectors. A click elsewhere may choose one of its rows.

#include "frame/Commands.h"
#include "frame/Messages.h"
#include "quotelist/CQuotationWithHistory.h"

class CBlockListComponent final : public CQuotationWithHistory
{
public:
    using CQuotationWithHistory::CQuotationWithHistory;

    void handleMessage (const juce::Message& message) override
    {
        CQuotationWithHistory::handleMessage (message);
        juce::var command;
        if (! getMessageData (command) || int (command["FunctionNo"]) != commands::showIndexMembers)
            return;

        const auto chosen = command["BlockPath"].toString();
        if (chosen.isEmpty())
            return;
        selection.code = chosen;
        selectCode (chosen);
        postLinkageMessage (getComponentName(), chosen);
    }
};
