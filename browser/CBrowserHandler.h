#pragma once

// One page of the engine and the line to the main program: takes its commands, reports what happens to the page, and sees
// to it that nothing leaves the page that should not. One for the program; everything runs on its only thread. Its line to the main
// program stands in CBrowserCommands.cpp.

#include <webkit2/webkit2.h>

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "BrowserOptions.h"
#include "ServiceCookies.h"
#include "ServiceFilter.h"
#include "Visit.h"
#include "WayOut.h"
#include "sys/OwnPages.h"
#include "sys/TextChannel.h"

class CBrowserHandler final
{
public:
    CBrowserHandler (const BrowserOptions&, const std::filesystem::path& programFolder);

    GtkWidget* getView() const                      { return GTK_WIDGET (view); }
    void announce (std::uint32_t window);           // the window stands: the main program may send commands
    void takeCommand (const std::string& text);

private:
    enum class Deed { window, letter, print, file, dialog, clipboard };
    struct Command;
    static const std::vector<Command>& commands();

    // To the main program
    void SendToParent (const std::string& text);
    void flushChannel();
    void readChannel();
    void refused (const std::string& what);
    void shareUserData();
    void SendFocusBack();
    void giveFocusBack (const std::string& key = {});

    // To the page
    void sendToPage (const std::vector<std::string>& call);
    void loadAddress (const std::string& address);
    void showErrorPage (const std::string& failed);
    void closePage();

    // From the engine
    void connectEngine();
    void prepareWebProcess();
    void loadChanged (WebKitLoadEvent);
    bool answerDialog (WebKitScriptDialog*);
    void closeDialog();
    void showPage();
    void setGround (bool white);
    void watchLoad (int limit);
    void loadTakesLong();
    bool loadFailed (const char* address, GError*);
    bool decidePolicy (WebKitPolicyDecision*, WebKitPolicyDecisionType);
    void passForm (const std::string& address);
    bool isAllowedAddress (const std::string& address);
    void askForPopup (const std::string& address);
    bool may (Deed);
    void meet (const std::string& address);
    bool keyPressed (GdkEventKey*);
    void offerLetter (char);
    void startDownload (WebKitDownload*);
    bool isStrangers (WebKitDownload*) const;
    void takeMessage (WebKitUserMessage*);
    void watchResponse();
    std::string getAddress() const;
    WebKitBackForwardListItem* getPlace() const;

    const std::filesystem::path browserFolder, cacheFolder, htmlFolder;
    const sys::OwnPages ownPages;
    const bool isWhite;
    WebKitWebContext* context = nullptr;
    WebKitWebView* view = nullptr;
    std::unique_ptr<ServiceCookies> cookies;
    std::unique_ptr<ServiceFilter> filter;
    std::unique_ptr<sys::TextChannel> channel;
    std::uint32_t window = 0;
    std::int32_t messageId;
    std::map<std::string, std::string> userData;    // the last text of each data command
    std::set<std::string> refusals;                 // told since the main program has loaded a page
    int userDataFile = -1;                          // in memory; only the processes of own pages look into it
    guint loadTimer = 0;
    bool isFlushing = false, isClosing = false;

    Page page;
    Visit visit;
    WayOut wayOut { ownPages, page, visit };
    bool hadStrangers = false;                      // since the web process was new
};
