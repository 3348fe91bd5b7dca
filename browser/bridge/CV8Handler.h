#pragma once

// What stands behind `qnClient`, the object that pages of the program call: what the main program told about the user,
// the pages' own stores, files and the system's programs. What it does not answer itself goes to the main program.
// Lives in the web process, on its one thread.

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "bridge/KeyValueTable.h"
#include "bridge/TextStore.h"

// A value of a script. The first kind is everything that has no text: undefined, null, objects, functions.
using ScriptValue = std::variant<std::monostate, bool, std::int32_t, double, std::string, std::vector<std::string>>;
using ScriptValues = std::vector<ScriptValue>;

std::string V8ValueToText (const ScriptValue&);

struct BridgeFunction { std::string name; int arguments; };

class CV8Handler final
{
public:
    struct Folders { std::filesystem::path browser, cache; };

    CV8Handler (Folders, std::function<void (const std::string&)> onRefused);

    static const std::vector<BridgeFunction>& getFunctions();       // all that pages find in `qnClient`

    // None: the call goes to the main program.
    std::optional<ScriptValue> execute (const std::string& name, const ScriptValues& arguments);

    void takeData (const std::string& command);                     // "qnUserInfo=…" and its kin
    void ParseUserInfo (const std::string& text);

private:
    struct LocalFunction;
    static const std::vector<LocalFunction>& localFunctions();

    std::optional<std::filesystem::path> findFile (const std::filesystem::path& folder, const std::string& name, bool toWrite = false);
    void refuse (const std::string& what);
    void keepText (const std::string& user, const std::string& key, const std::string& text);
    ScriptValue isFileExist (const std::string& name);
    ScriptValue readPathFile (const std::string& name);
    void addTextFileWithKey (const std::string& name, const std::string& key, const std::string& text);
    ScriptValue getTextFileWithKey (const std::string& name, const std::string& key);
    void createFile (const std::string& name, const std::string& data, bool append);
    void createDir (const std::string& folder, const std::string& name);
    void createExcel (const std::string& path, const std::string& content);
    ScriptValue openFile (const std::filesystem::path& folder, const std::string& name);

    const Folders folders;
    const std::function<void (const std::string&)> onRefused;

    std::string userInfo, loginDetail, myStocks, userId, token, distinctId, userEvent, productName, appVersion, deviceId,
                brokerInfo, accountInfo, classHomeName, classHomeFuncId, classHomeStartTime, classHomeEndTime, userProperty;
    bool signedIn = false;
    std::int32_t channel = 0;
    TextStore texts;
    KeyValueTable table;
};
