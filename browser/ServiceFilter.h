#pragma once

// What the engine itself stops, before it is sent. In a page of the service it adds the user's sign-in also to what a frame of others
// asks of the service, and sockets and workers ask where no handler of requests sees them. And only the engine knows whether an address
// is for the page or for a frame.

#include <webkit2/webkit2.h>

#include <filesystem>
#include <string>

class ServiceFilter final
{
public:
    ServiceFilter (WebKitUserContentManager*, const std::string& service, const std::filesystem::path& folder);
    bool keepService (bool on)                                  { return turn (filter, on); }         // false: needed, but could not be made
    bool keepPage (bool on)                                     { return turn (pageKeeper, on); }     // nothing takes its place; frames go on

private:
    bool turn (WebKitUserContentFilter*, bool on);

    WebKitUserContentManager* const manager;
    WebKitUserContentFilter *filter = nullptr, *pageKeeper = nullptr;
};
