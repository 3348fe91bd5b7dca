#pragma once

// In a page of the service the engine adds the user's sign-in also to what a frame of others asks of the service. Sockets and workers
// ask where no handler of requests sees them: the engine itself stops them.

#include <webkit2/webkit2.h>

#include <filesystem>
#include <string>

class ServiceFilter final
{
public:
    ServiceFilter (WebKitUserContentManager*, const std::string& service, const std::filesystem::path& folder);
    bool turn (bool on);                                        // false: it is needed, but could not be made

private:
    WebKitUserContentManager* const manager;
    WebKitUserContentFilter* filter = nullptr;
};
