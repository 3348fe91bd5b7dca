#pragma once

// The service's state: JSON documents in a folder, read when first asked for and written a second after they changed.
// The owner locks.

#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

namespace mdlink::services {

using json = nlohmann::ordered_json;

json parseJson (const std::string& text);           // discarded: no JSON, or nested deeper than anything of ours

class Documents
{
public:
    ~Documents ();

    // "" = memory only; so it is too when another process has the folder, then with what stands there.
    void open (const std::string& folder);
    void close ();
    const std::string& getFolder () const           { return folder; }
    bool isWritable () const                        { return lock >= 0; }

    json& get (const std::string& name, const std::function<json()>& first);   // name: parts joined by "/", from outside too

    struct File { std::string path, text; };
    std::vector<File> takeChanged ();               // to be written without the owner's lock
    static void write (const std::vector<File>&);

private:
    struct Document { json content; std::string kept; };

    std::string pathOf (const std::string& name) const;

    std::string folder;
    int lock = -1;
    std::map<std::string, Document> documents;
};

// A file of the service, readable by its user only; folders are made.
bool writePrivate (const std::string& path, const std::string& text);

}
