#pragma once

// The cookies of the service's pages, in a private file that all browser programs share: a sign-in made in one page holds in the
// others and after a restart. Cookies of others stay in memory. One for the program; its only thread.

#include <webkit2/webkit2.h>

#include <filesystem>
#include <functional>
#include <map>
#include <string>

class ServiceCookies final
{
public:
    // Cookies without an end date live as long as the run of the terminal that `run` names.
    ServiceCookies (WebKitWebsiteDataManager*, const std::string& service, const std::filesystem::path& file, const std::string& run);

    void takeOver (const std::function<void()>& done);          // what the other programs have changed; before a page loads

private:
    using Cookies = std::map<std::string, std::string>;         // by name, domain and path: all of the cookie as text

    Cookies read() const;
    void save();
    void merge (const Cookies& current);

    WebKitCookieManager* const manager;
    const std::filesystem::path file;
    const std::string run;
    std::string host;                                           // empty: the service's pages are files and have none
    Cookies known;                                              // what engine and file had in common last
    int takeOvers = 0;
};
