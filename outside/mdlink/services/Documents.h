#pragma once

// The service's state: JSON documents in a folder, read when first asked for. The keeper writes them; its state is locked.

#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <string>

#include "mdlink/services/Keeper.h"

namespace mdlink::services {

using json = nlohmann::ordered_json;

json parseJson (const std::string& text);           // discarded: no JSON, or nested deeper than anything of ours

// Whether a value is of the pattern's kind. An object has the pattern's members; "name?" may be missing, "*" stands for all names.
// [a] is a list of any length, [a, b] one of just these. All numbers are whole.
bool fits (const json& value, const json& pattern);

class Documents
{
public:
    explicit Documents (Keeper& k) : keeper (k) {}
    ~Documents ()                                   { close(); }

    // "" = memory only; so it is too when another process has the folder, then with what stands there.
    void open (const std::string& folder);
    void close ();
    const std::string& getFolder () const           { return folder; }
    bool isWritable () const                        { return lock >= 0; }

    // name: parts joined by "/", from outside too. A file that cannot be read stays as it is: std::runtime_error says why. One that
    // does not fit the pattern is put aside, and the document begins anew.
    json& get (const std::string& name, const json& pattern, const std::function<json()>& first);

private:
    struct Document;

    std::string pathOf (const std::string& name) const;
    std::shared_ptr<Document> read (const std::string& name, const json& pattern, const std::function<json()>& first) const;

    Keeper& keeper;
    std::string folder;
    int lock = -1;
    std::map<std::string, std::shared_ptr<Document>> documents;
};

}
