#pragma once

// The cookies of the service's pages, in a private file that all browser programs share: what a page signs in or out holds in the
// others and after a restart, as long as the same user comes. Cookies of others stay in memory. One for the program; its only thread.

#include <webkit2/webkit2.h>

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "bridge/TextStore.h"

class ServiceCookies final
{
public:
    // Cookies without an end date live as long as the run of the terminal that `run` names.
    ServiceCookies (WebKitWebsiteDataManager*, const std::string& service, const std::filesystem::path& file, const std::string& run);

    void enter (const std::string& user);                       // before the first page
    void share (std::function<void()> done);                    // what the pages here and those of other programs have changed

private:
    using Cookies = std::map<std::string, std::string>;         // by name, domain and path: all of the cookie as text

    void ask();
    void takeAnswer (GList* all, std::function<void()> done);
    void emptyAll (GList* sites);
    void begin();
    std::optional<Cookies> read() const;                        // none: they are another user's
    Cookies merge (const Cookies& current);
    void takeOver (const Cookies& current, const Cookies& shared, std::function<void()> done);
    void change (SoupCookie*, bool isThere, const std::shared_ptr<void>& untilDone);

    WebKitWebsiteDataManager* const data;
    WebKitCookieManager* const manager;
    const std::filesystem::path file;
    const std::string run;
    std::string user;
    std::unique_ptr<SharedFileLock> emptying;                   // what the user before has left; the other programs wait
    std::string host;                                           // empty: the service's pages are files and have none
    Cookies known;                                              // what engine and file had in common last
    std::vector<std::function<void()>> waiting;                 // for the next question to the engine
    bool isAsking = false;
};
