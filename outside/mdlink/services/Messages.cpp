// Message center, message options, compliance reports and their files.

#include "mdlink/messages.h"

#include <algorithm>
#include <filesystem>

#include "mdlink/mdlink.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/services/Service.h"
#include "sys/Files.h"

using namespace mdlink::services;

static json done ()                          { return { { "success", true }, { "msg", "" } }; }
static json refusedWith (const char* text)   { return { { "success", false }, { "msg", text } }; }
constexpr auto signInFirst = "请先登录";

namespace zp_xxzx {

// The listener is kept under this topic, user and mac; finishReview pushes to the same topic, and
// unsubSE has to name the same three to end it.
void subSSE (In userId, In mac, const Event& event)
{
    Service::get().subscribe ("zp_xxzx", userId, mac, replyTo (event));
}

void unsubSE (In userId, In mac, const Event&)  { Service::get().unsubscribe ("zp_xxzx", userId, mac); }

void requestXxzxData (In userId, In userName, In token, In kind, In keyword, const Reply& reply)
{
    // The function captures the arguments by reference, here and in the calls below, so it has to
    // run before `ask` returns.
    Service::get().ask ("zp_xxzx::requestXxzxData", { userId, userName, token, kind, keyword }, reply, [&] (Service& s)
    {
        json list = json::array();
        if (const auto user = s.user (userId))
        {
            const auto& notices = (*user.data)["notices"];
            // New notices are at the end, so going backwards lists the newest first. An empty kind
            // takes every notice, and so does an empty keyword, because find then returns 0. A
            // user who is not found gets an empty list, not a refusal.
            for (auto notice = notices.rbegin(); notice != notices.rend(); ++notice)
                if ((kind.empty() || (*notice)["kind"] == kind)
                    && (*notice)["content"].get<std::string>().find (keyword) != std::string::npos)
                    list.push_back (*notice);
        }
        return json { { "data", list } };
    });
}

void clearData (In userId, In userName, In token, const Reply& reply)
{
    Service::get().ask ("zp_xxzx::clearData", { userId, userName, token }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        // Unlike the query above, this refuses when the user is not found. The notices become an
        // empty array and not null, so that later loops and additions still find a list.
        if (! user)
            return refusedWith (signInFirst);
        (*user.data)["notices"] = json::array();
        return done();
    });
}

// Once a run for each user, until he has uploaded a report.
void requestChangeRemind (In userId, In userName, In token, const Reply& reply)
{
    Service::get().ask ("zp_xxzx::requestChangeRemind", { userId, userName, token }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        // The order counts: insert comes last, so a user is noted as reminded only when he really
        // gets the reminder. Its `second` is false from the second time on, and the answer is then
        // null.
        if (! user || ! (*user.data)["report"].is_null() || ! s.reminded.insert (userId).second)
            return json { { "data", nullptr } };
        return json { { "data", { { "content", "请上传最新的变更报告" }, { "companyName", "演示券商" },
                                  { "dateStr", mdlink::market::dateText (s.now()) } } } };
    });
}

}

namespace xxzx {

void setMsgOption (mdlink::In token, const Options& options, const mdlink::Reply& reply)
{
    Service::get().ask ("xxzx::setMsgOption", { token }, reply, [&] (Service& s)
    {
        const auto user = s.signedIn();
        if (! user)
            return refused (4, signInFirst);
        // Replaces the whole list, so an option that the caller leaves out is gone. The user comes
        // from signedIn() here, not from an id that was passed.
        auto& kept = (*user.data)["options"] = json::array();
        for (const auto& [id, name, on] : options)
            kept.push_back ({ id, name, on });
        return json { { "code", 0 } };
    });
}

Options getMsgOption (mdlink::In token)
{
    Options options;
    Service::get().tell ("xxzx::getMsgOption", { token }, [&] (Service& s)
    {
        // Without a signed-in user the result stays empty. The positions 0, 1 and 2 are id, name
        // and number, as setMsgOption and firstData store them.
        if (const auto user = s.signedIn())
            for (const auto& option : (*user.data)["options"])
                options.emplace_back (option[0], option[1], option[2]);
    });
    return options;
}

}

//==============================================================================
namespace hgfk {

namespace {

// The review is nothing but this delay, used by isReviewed for the status and by the timer in
// uploadFileReport for the message. Both must go by the same number, or the message and the status
// disagree.
constexpr int reviewSeconds = 30;
// Names under .invalid never resolve, so the address is just a key that QNdata_download looks up
// in `downloads`. Its last part becomes the name of the saved file.
const std::string host = "https://reports.invalid/", modelName = "report.xls";

// Readable by every table program: the table of a web page.
constexpr auto modelReport = R"(<html><head><meta charset="utf-8"></head><body><table border="1">
<tr><th>报告项目</th><th>内容</th></tr>
<tr><td>账户名称</td><td></td></tr>
<tr><td>变更事项</td><td></td></tr>
<tr><td>变更日期</td><td></td></tr>
</table></body></html>
)";

// One path for each user, relative to the service's folder: a new report takes the place of the
// last one. Upload and download both get the path from here.
std::string reportFile (const std::string& userId)  { return "user/" + sys::pathPart (userId) + "/report"; }

// No report counts as reviewed. One uploaded at second 1000 is still open at 1029 and done at
// 1030.
bool isReviewed (Service& s, const json& report)
{
    return report.is_null() || s.now() - report["time"].get<std::int64_t>() >= reviewSeconds;
}

// Runs from the timer, long after the upload was answered, and therefore looks the user up again
// by id. The notice stays in his list, while the push reaches those who subscribed through subSSE;
// "data:" is the field name of a server-sent event.
void finishReview (const std::string& userId)
{
    auto& service = Service::get();
    service.addNotice ([&] { return service.user (userId); }, "3", "变更报告已审核通过");
    service.push ("zp_xxzx", userId,
                  "data:" + json { { "type", "riskNotice" }, { "dk", "" }, { "content", "变更报告已审核通过" } }.dump());
}

}

void queryRiskRule (In userId, In userName, In token, const Reply& reply)
{
    Service::get().ask ("hgfk::queryRiskRule", { userId, userName, token }, reply, [] (Service&)
    {
        const auto rule = [] (const char* name, const char* shanghai, const char* shenzhen)
        {
            return json { { "ruleName", name },
                          { "riskRuleList", json::array ({ { { "exchName", "上海证券交易所" }, { "ruleDesc", shanghai } },
                                                                                 { { "exchName", "深圳证券交易所" }, { "ruleDesc", shenzhen } } }) } };
        };
        return json { { "success", true }, { "data", json::array ({
            rule ("异常交易", "频繁申报和撤销申报，影响证券交易价格或误导其他投资者的，属于异常交易行为。", "大额申报、连续申报或密集申报，影响证券交易价格的，属于异常交易行为。"),
            rule ("账户管理", "投资者应当使用本人实名开立的证券账户进行交易。", "投资者不得将本人的证券账户提供给他人使用。") }) } };
    });
}

void uploadFileReport (const std::pair<std::string, std::string>& file,
                       const std::vector<std::pair<std::string, std::string>>& fields, In userName, In token,
                       const Reply& reply)
{
    // The user id comes as one of the form fields. If it is there twice the last one counts, and
    // if it is missing the id stays empty.
    std::string userId;
    for (const auto& [name, value] : fields)
        if (name == "userId")
            userId = value;
    Service::get().ask ("hgfk::uploadFileReport", { file.second, userId, userName, token }, reply, [&] (Service& s)
    {
        // Wrapped in Answer because a refusal carries a failure code beside its JSON, and all
        // returns of the function must have one type.
        const auto refuse = [] (const char* text) { return Answer (refusedWith (text).dump(), mdlink::indicatorFailed); };
        // With an error code the check does not throw: a missing path, a folder or a failure all
        // end in the same refusal.
        std::error_code error;
        if (! std::filesystem::is_regular_file (file.second, error))
            return refuse ("文件不存在");
        const auto content = sys::readFile (file.second);
        if (! content)
            return refuse ("文件无法读取");
        const auto user = s.user (userId);
        if (! user)
            return refuse (signInFirst);
        // Of the path only the file name is stored, since getDownloadAddress appends it to the
        // host. The time beside it starts the review.
        s.keepFile (reportFile (userId), content);
        (*user.data)["report"] = { { "name", std::filesystem::path (file.second).filename().string() },
                                   { "time", s.now() } };
        // The id is copied into both functions, because the local one is gone when the timer
        // fires.
        s.afterwards ([&s, userId] { s.after (reviewSeconds, [userId] { finishReview (userId); }); });
        return Answer (done());
    });
}

void getUploadReportStatus (In userId, In userName, In token, const Reply& reply)
{
    Service::get().ask ("hgfk::getUploadReportStatus", { userId, userName, token }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        return json { { "success", true }, { "data", ! user || isReviewed (s, (*user.data)["report"]) } };
    });
}

void getDownloadAddress (In userId, In userName, In token, const Reply& reply)
{
    Service::get().ask ("hgfk::getDownloadAddress", { userId, userName, token }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        // The user's own report is offered only if there is one and the service keeps files;
        // otherwise it is the model report. An empty path in `downloads` stands for that built-in
        // text.
        const bool uploaded = user && ! (*user.data)["report"].is_null() && s.keepsFiles();
        const auto address = host + (uploaded ? (*user.data)["report"]["name"].get<std::string>() : modelName);
        s.downloads[address] = uploaded ? s.folder() + "/" + reportFile (userId) : "";
        return json { { "success", true }, { "data", address } };
    });
}

}

namespace mdlink {

// Only what getDownloadAddress offered is served; the name comes from the address and must stay in the folder.
void QNdata_download (In address, In folder, const Reply& reply, bool)
{
    Service::get().ask ("QNdata_download", { address, folder }, reply, [&] (Service& s)
    {
        // The name is what follows the last slash and comes before a "?", so an address ending in
        // /report.xls?x=1 gives report.xls. The lookup below takes the whole address, which must
        // be exactly the one that was offered.
        const auto path = address.substr (0, address.find ('?'));
        const auto name = path.substr (path.rfind ('/') + 1);
        const auto source = s.downloads.find (address);
        if (name.empty() || name == "." || name == ".." || source == s.downloads.end())
            return failed;
        // The model report is put into an optional so that both branches have the same type; a
        // file that cannot be read leaves it empty, and then nothing is written.
        const auto content = source->second.empty() ? std::optional<std::string> (hgfk::modelReport)
                                                    : sys::readFile (source->second);
        return content && sys::replaceFile (std::filesystem::path (folder) / name, *content) ? Answer ("") : failed;
    });
}

}

namespace yxhd {

void QNdata_getADWithZhanJi (std::int64_t userId, const mdlink::Reply& reply)
{
    // The link is the configured base with a fixed path behind it; the user id has no part in it.
    const auto base = std::get<0> (mdlink::readCfg ("servers", "baseWeb"));
    Service::get().ask ("yxhd::QNdata_getADWithZhanJi", { std::to_string (userId) }, reply, [&] (Service&)
    {
        return json { { "data", { { "isKtqx", false }, { "pcLink", base + "/pIntroduce" } } } };
    });
}

}
