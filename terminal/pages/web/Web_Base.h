#pragma once

// What every owner of a web page offers to it: the calls that a page makes, its address from a template, and what pages
// may know of the user. Panels and the web dialog replace the operations that they can do better. Message thread.

#include <juce_core/juce_core.h>

using PageAnswer = std::initializer_list<std::pair<const char*, juce::var>>;

class Web_Base
{
public:
    virtual ~Web_Base() = default;

    // "messageId=NAME@;ARGUMENT;…": false when it is no call, unknown, or lacks its arguments.
    virtual bool handleJsMessage (const juce::String& message);

    // Fills "#addr#", "#stock#", "#token#" and the other places. Empty: it needs a token and nobody is signed in, or it would
    // tell somebody else about the user.
    virtual juce::String buildUrl (const juce::String& addressTemplate, const juce::String& stockCode);

    // The same for an address that a page has chosen: a web page or one of the program's own, else empty.
    juce::String buildUrlFromPage (const juce::String& addressTemplate);

    virtual juce::String getClientInfo();               // JSON; empty before a user is there

    virtual void addMyStockGroup (const juce::StringArray& codes);
    virtual void deleteMyStockGroup (const juce::StringArray& codes);
    virtual void setStockLinkage (const juce::String&, const juce::StringArray&) {}
    virtual void updatePassword (const juce::String& password);
    virtual void updatePersonalInfo (const juce::String& nickname, const juce::String& photo, const juce::String& token);
    virtual void toTimePage (const juce::String&, const juce::StringArray&) {}
    virtual void toKPage (const juce::String&, const juce::StringArray&) {}
    virtual void toHistoryIncome (const juce::String&) {}
    virtual void toGraphWithStocks (const juce::String&, const juce::StringArray&) {}
    virtual void onClose() {}
    virtual void onOk() {}
    virtual void toPopupWindowModal (const juce::String&) {}
    virtual void onCommand (int) {}
    virtual void forbidKeyboardSearch() {}
    virtual void reloadUserInfo() {}
    virtual void createBuried (const juce::String&, const juce::String&) {}
    virtual void requestKData (const juce::String&, int /*period*/, int /*adjustment*/) {}
    virtual void requestFormulaData (const juce::String& /*formula*/, const juce::String& /*code*/) {}
    virtual void setClipboardData (const juce::String&) {}
    virtual void getClipboardData() {}
    virtual void onTabClick (const juce::String&, const juce::String&) {}
    virtual void sendToPage (PageAnswer) {}
};
