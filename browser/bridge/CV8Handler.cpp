#include "bridge/CV8Handler.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <sstream>

#include "bridge/ArchiveFile.h"
#include "bridge/PageFiles.h"
#include "sys/Files.h"
#include "sys/Open.h"
#include "sys/OwnPages.h"

namespace fs = std::filesystem;

static constexpr const char* messageKey = "qn_MessageInfo";

std::string V8ValueToText (const ScriptValue& value)
{
    if (auto* flag = std::get_if<bool> (&value))
        return *flag ? "1" : "0";

    if (auto* whole = std::get_if<std::int32_t> (&value))
        return std::to_string (*whole);

    if (auto* number = std::get_if<double> (&value))
    {
        std::string text (size_t (std::snprintf (nullptr, 0, "%.4f", *number)), ' ');
        std::snprintf (text.data(), text.size() + 1, "%.4f", *number);
        return text;
    }

    if (auto* text = std::get_if<std::string> (&value))
        return *text;

    std::string joined;

    if (auto* list = std::get_if<std::vector<std::string>> (&value))
        for (auto& text : *list)
            joined += (&text == list->data() ? "" : "@") + text;

    return joined;
}

//==============================================================================
// Functions that the main program answers, by number of arguments

static constexpr std::pair<int, const char*> forwardedFunctions[] {
    { 0, "toBlockSelector reload reloadUserInfo onClose closeLiveWindow onMaximized toMarketingPage toPageWithCPCJ "
         "toPageWithRDJJ forbidKeyboardSearch closeCurrentPage toDecision toPageWithMonitor toPageWithSZZZ toPageWithCLZZ "
         "toPageWithSZJJ toPageWithCLJP toPageWithLHJJ toPageWithSZZB toPageWithCLTXY toPageWithXLY toPageWithYJSD "
         "toPageWithManagerTrade toPageWithNews toNewsStockPool toAddMonitorWnd toJieTaoWnd toFundRanks toJueCeXF "
         "toSiRenDZ openMsgSwitch openAddBrokerDlg openAddBrokerPages toPageWithYJBG getClipboardData getLDHuiCeData "
         "toPageWithWGJY toPageWithZeShiMy toPageWithZNXZS openIMWnd openCreateGroup toPageCreateWheel toPageWithZPLDDZ "
         "getZPLDHuiCeData" },
    { 1, "commonFunction setStateWithBack setActivityBuryData onCommand addMyStockGroup deleteMyStockGroup unReadMessage "
         "unReadNotice updatePassword toTimePage toTimeWithFormula toKPage toKWithFormula toF10Page toHistoryIncome "
         "toLHRanks toLiveRoom toUserCenter toGrowthClass toExpertAnalysis toPageWithCLJX toPageWithQuantify "
         "toPageWithQuantifyPlat toRegister toLogin toQQHelper toTopAdviser setBrowserTitle setStyleWithUserCenter "
         "setWelfareTag registerQuotation cancelQuotation toBrowserWithOS qnBuried toPageWithCLGT toPageWith9D "
         "toPageWithYJSDDian toPageWithTSZBDian toPageWithCLXG setClipboardData toPageWithCLLD toPageWithZeShi "
         "toPageWithLDDZ saveAs openZPCreateGroup toPageZPCreateWheel toPageWithMyETF" },
    { 2, "newIMMessage newMessageWithIM toPageWithCLZH scrmUserInfo downloadFile setBrowserSize toPageWithDZQuantify "
         "toPageWithDZCLXG setStockLinkage cleanUnReadNotification toMessageCenter toPage toTimePage2 toKPage2 "
         "toGraphWithStocks toGraphWithPeriods toSearchHistoryWnd toStockPool toJYHunter SSO_WeChat createBuried endBuried "
         "updateBuried sensorBuried clickBuried requestKData requestFormulaData onTabClick toWheelRecordPage toPageWithETF "
         "openFilterResult toPageWithLDALL log" },
    { 3, "toJYHunterWithStock updatePersonalInfo toPageWithURL toPopupWindow toLiveWindow setLiveStatus createSensorBuried "
         "requestKDataEx toPageWithLHB toPageCustomWheelRecord toPageZPCustomWheelRecord" },
    { 4, "updateUserLevel" },
    { 6, "toPageWithQTrade toPopupWindow2 toPopupWindowModal" } };

//==============================================================================
// Functions answered here

static ScriptValue orNothing (const std::optional<std::string>& text)   { return text ? ScriptValue (*text) : ScriptValue(); }
static ScriptValue orNothing (const std::optional<fs::path>& file)      { return file ? ScriptValue (file->string()) : ScriptValue(); }

using Texts = std::vector<std::string>;

struct CV8Handler::LocalFunction
{
    template <typename Field>
    LocalFunction (const char* getter, Field CV8Handler::* field)
        : name (getter), arguments (0), run ([field] (CV8Handler& h, const Texts&) -> ScriptValue { return h.*field; }) {}

    template <typename Function>
    LocalFunction (const char* functionName, int count, Function function)
        : name (functionName), arguments (count), run ([function] (CV8Handler& h, const Texts& a) -> ScriptValue
          {
              if constexpr (std::is_void_v<decltype (function (h, a))>)
                  return function (h, a), ScriptValue();
              else
                  return function (h, a);
          }) {}

    const char* name;
    int arguments;
    std::function<ScriptValue (CV8Handler&, const Texts&)> run;
};

const std::vector<CV8Handler::LocalFunction>& CV8Handler::localFunctions()
{
    using H = CV8Handler;
    using A = Texts;

    static const std::vector<LocalFunction> functions {
        { "getProductName", &H::productName }, { "getAppVersion", &H::appVersion }, { "getUserInfo", &H::userInfo },
        { "getLoginDetail", &H::loginDetail }, { "getMyStocks", &H::myStocks }, { "getUserId", &H::userId },
        { "getToken", &H::token }, { "getDeviceId", &H::deviceId }, { "getChannel", &H::channel },
        { "getDistinctId", &H::distinctId }, { "getUserEvent", &H::userEvent }, { "getBrokerInfo", &H::brokerInfo },
        { "getAccountInfo", &H::accountInfo }, { "isLogin", &H::signedIn }, { "getClassHomeName", &H::classHomeName },
        { "getClassHomeFuncId", &H::classHomeFuncId }, { "getClassHomeStartTime", &H::classHomeStartTime },
        { "getClassHomeEndTime", &H::classHomeEndTime }, { "getUserProperty", &H::userProperty },
        { "inMyStock", 1, [] (H& h, const A& a)               { return ! a[0].empty() && h.myStocks.find (a[0]) != std::string::npos; } },

        { "saveBrowserInfoWithUser", 2, [] (H& h, const A& a) { h.keepText (a[0], messageKey, a[1]); } },
        { "getBrowserInfoWithUser", 1, [] (H& h, const A& a)  { return h.texts.get (a[0], messageKey); } },
        { "addTextWithKey", 3, [] (H& h, const A& a)          { h.keepText (a[0], a[1], a[2]); } },
        { "getTextWithKey", 2, [] (H& h, const A& a)          { return h.texts.get (a[0], a[1]); } },

        { "replaceSQLiteTPW", 2, [] (H& h, const A& a)        { h.table.replace (a[0], a[1]); } },
        { "insertSQLiteTPW", 2, [] (H& h, const A& a)         { h.table.insert (a[0], a[1]); } },
        { "updateSQLiteTPW", 2, [] (H& h, const A& a)         { h.table.update (a[0], a[1]); } },
        { "selectSQLiteTPW", 1, [] (H& h, const A& a)         { return orNothing (h.table.select (a[0])); } },
        { "deleteSQLiteTPW", 1, [] (H& h, const A& a)         { h.table.remove (a[0]); } },

        { "getFullPath", 1, [] (H& h, const A& a)             { return orNothing (h.findFile (h.folders.browser, a[0])); } },
        { "getDownloadPath", 0, [] (H& h, const A&)           { return (h.folders.browser / "download").string(); } },
        { "isFileExist", 1, [] (H& h, const A& a)             { return h.isFileExist (a[0]); } },
        { "readPathFile", 1, [] (H& h, const A& a)            { return h.readPathFile (a[0]); } },
        { "writePathFile", 2, [] (H& h, const A& a)           { if (! a[1].empty()) h.createFile (a[0], a[1], true); } },
        { "createFile", 3, [] (H& h, const A& a)              { h.createFile (a[0], a[1], a[2] == "1"); } },
        { "createDir", 2, [] (H& h, const A& a)               { h.createDir (a[0], a[1]); } },
        { "createExcel", 2, [] (H& h, const A& a)             { h.createExcel (a[0], a[1]); } },
        { "addTextFileWithKey", 3, [] (H& h, const A& a)      { h.addTextFileWithKey (a[0], a[1], a[2]); } },
        { "getTextFileWithKey", 2, [] (H& h, const A& a)      { return h.getTextFileWithKey (a[0], a[1]); } },

        { "openPathFile", 1, [] (H& h, const A& a)            { return h.openFile (h.folders.browser, a[0]); } },
        { "openDownloadFile", 1, [] (H& h, const A& a)        { return h.openFile (h.folders.browser / "download", a[0]); } },
        { "locateFile", 1, [] (H& h, const A& a)              { if (const auto file = h.findFile (h.folders.browser, a[0])) sys::showInFolder (*file); } },
        { "execBrowser", 1, [] (H& h, const A& a)             { if (! sys::openAddress (a[0])) h.refuse ("an address that cannot be opened"); } } };
    return functions;
}

const std::vector<BridgeFunction>& CV8Handler::getFunctions()
{
    static const auto functions = []
    {
        std::vector<BridgeFunction> all;

        for (auto& function : localFunctions())
            all.push_back ({ function.name, function.arguments });

        for (auto& [count, names] : forwardedFunctions)
        {
            std::istringstream words (names);

            for (std::string name; words >> name;)
                all.push_back ({ name, count });
        }

        return all;
    }();
    return functions;
}

//==============================================================================

CV8Handler::CV8Handler (Folders places, std::function<void (const std::string&)> refused)
    : folders (std::move (places)), onRefused (std::move (refused)),
      texts (folders.cache / "lx_storage.bin"), table (folders.browser / "SQLite")
{
}

std::optional<ScriptValue> CV8Handler::execute (const std::string& name, const ScriptValues& arguments)
{
    const auto& functions = localFunctions();
    const auto function = std::find_if (functions.begin(), functions.end(), [&] (auto& f) { return f.name == name; });

    if (function == functions.end())
        return {};

    if (function->arguments > 0 && size_t (function->arguments) != arguments.size())
        return ScriptValue();

    Texts given;

    for (auto& argument : arguments)
        given.push_back (V8ValueToText (argument));

    return function->run (*this, given);
}

void CV8Handler::takeData (const std::string& command)
{
    const auto end = command.find ('=');
    const auto key = command.substr (0, end), value = end == command.npos ? std::string() : command.substr (end + 1);

    if (key == "qnUserInfo")
        return ParseUserInfo (value);

    if (! value.empty())
        for (auto& [name, field] : { std::pair { "qnClientData", &myStocks }, { "qnUserEvent", &userEvent }, { "qnSetBrokerInfo", &brokerInfo } })
            if (key == name)
                *field = value;
}

void CV8Handler::ParseUserInfo (const std::string& text)
{
    if (text.empty())
        return;

    userInfo = text;
    const auto all = nlohmann::json::parse (text, nullptr, false);

    if (! all.is_object())
        return;

    const auto find = [&] (const char* part, const char* name) -> const nlohmann::json*
    {
        const auto owner = *part == 0 ? &all : all.contains (part) && all[part].is_object() ? &all[part] : nullptr;
        return owner != nullptr && owner->contains (name) ? &(*owner)[name] : nullptr;
    };

    static constexpr struct { const char* part; const char* name; std::string CV8Handler::* field; } members[] {
        { "product", "productName", &CV8Handler::productName }, { "product", "version", &CV8Handler::appVersion },
        { "product", "macAddr", &CV8Handler::deviceId }, { "user", "userId", &CV8Handler::userId },
        { "user", "token", &CV8Handler::token }, { "user", "distinctId", &CV8Handler::distinctId },
        { "", "account", &CV8Handler::accountInfo }, { "login_detail", "detail", &CV8Handler::loginDetail },
        { "LiveInfo", "ClassHomeName", &CV8Handler::classHomeName }, { "LiveInfo", "ClassHomeFuncId", &CV8Handler::classHomeFuncId },
        { "LiveInfo", "ClassHomeStartTime", &CV8Handler::classHomeStartTime },
        { "LiveInfo", "ClassHomeEndTime", &CV8Handler::classHomeEndTime }, { "LiveInfo", "UserProperty", &CV8Handler::userProperty } };

    for (auto& member : members)
        if (auto* value = find (member.part, member.name))
            this->*member.field = value->is_string() ? value->get<std::string>() : value->dump();     // the accounts are a list

    if (auto* value = find ("user", "isVisitor"))
        signedIn = *value != true;

    if (auto* value = find ("product", "channel"))
        channel = value->is_number() ? value->get<std::int32_t>() : value->is_string() ? std::atoi (value->get<std::string>().c_str()) : 0;
}

//==============================================================================
// Files

void CV8Handler::refuse (const std::string& what)
{
    if (onRefused)
        onRefused (what);
}

void CV8Handler::keepText (const std::string& user, const std::string& key, const std::string& text)
{
    if (! texts.put (user, key, text))
        refuse ("a text that cannot be kept");
}

std::optional<fs::path> CV8Handler::findFile (const fs::path& folder, const std::string& name, bool toWrite)
{
    auto file = fileIn (folder, name);

    if (! file || (toWrite && isProgramsOwn (*file, folders.browser)))
    {
        refuse ("a file outside the pages' folder");
        return {};
    }

    return file;
}

ScriptValue CV8Handler::isFileExist (const std::string& name)
{
    std::error_code error;
    const auto file = name.empty() ? std::nullopt : findFile (folders.browser, name);
    return file ? ScriptValue (fs::exists (*file, error)) : ScriptValue();
}

void CV8Handler::addTextFileWithKey (const std::string& name, const std::string& key, const std::string& text)
{
    if (const auto file = name.empty() || key.empty() ? std::nullopt : findFile (folders.browser, name, true))
        putInArchive (*file, key, text);
}

ScriptValue CV8Handler::getTextFileWithKey (const std::string& name, const std::string& key)
{
    const auto file = name.empty() || key.empty() ? std::nullopt : findFile (folders.browser, name);
    return file ? ScriptValue (getFromArchive (*file, key)) : ScriptValue();
}

ScriptValue CV8Handler::readPathFile (const std::string& name)
{
    const auto file = name.empty() ? std::nullopt : findFile (folders.browser, name);
    const auto content = file ? sys::readFile (*file) : std::nullopt;
    return content ? ScriptValue (*content) : ScriptValue();
}

static bool endsWithSeparator (const std::string& name)
{
    return name.ends_with ('/') || name.ends_with ('\\');
}

void CV8Handler::createFile (const std::string& name, const std::string& data, bool append)
{
    if (! name.empty() && ! endsWithSeparator (name))
        if (const auto file = findFile (folders.browser, name, true))
            writeFile (*file, data, append);
}

void CV8Handler::createDir (const std::string& folder, const std::string& name)
{
    const auto place = folder.empty() ? std::nullopt : findFile (folders.browser, folder, true);

    if (! place)
        return;

    sys::makeFolder (*place);
    std::error_code error;

    if (const auto file = name.empty() ? std::nullopt : findFile (*place, name, true); file && ! fs::exists (*file, error))
        writeFile (*file, {}, false);
}

void CV8Handler::createExcel (const std::string& path, const std::string& content)
{
    if (path.find_first_of ("/\\") == path.npos || endsWithSeparator (path))
        return;

    const auto file = fileIn ("/", path);
    const auto programFolder = folders.browser.parent_path();

    if (! file || ! isTableFile (*file) || (sys::isInside (*file, programFolder) && ! sys::isInside (*file, folders.browser / "download")))
        return refuse ("a table outside the user's folders");

    std::error_code error;

    if (fs::is_directory (file->parent_path(), error))
        sys::replaceFile (*file, content);
}

ScriptValue CV8Handler::openFile (const fs::path& folder, const std::string& name)
{
    const auto file = findFile (folder, name);
    return std::int32_t (file && sys::openDocument (*file) ? 1 : -1);
}
