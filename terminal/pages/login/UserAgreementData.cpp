#include "pages/login/UserAgreementData.h"

#include <algorithm>

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "mdlink/account.h"

static std::vector<CustomerAgreement> known;
static std::string owner;                                       // user id

const std::vector<CustomerAgreement>& UserAgreementData::agreements()
{
    if (owner != CUserMgr::getInstance()->getUserId())
        known.clear();
    return known;
}

bool UserAgreementData::isAllSigned()
{
    const auto& all = agreements();
    return std::all_of (all.begin(), all.end(), [] (auto& one) { return one.selectStatus; });
}

// An answer for somebody who has signed out meanwhile is nobody's any more.
template <class Operation>
static bool ask (Operation operation, std::weak_ptr<void> alive, std::function<void (const std::string&)> take)
{
    auto* users = CUserMgr::getInstance();
    if (users->getCurrentUser() == nullptr)
        return false;
    const auto userId = users->getUserId();
    operation (userId, users->getUserName().toStdString(), users->getToken(), bindReplyToMessageThread (alive,
        [userId, take] (const std::string& text, const std::string&, mdlink::getter_indicator)
        {
            if (CUserMgr::getInstance()->getUserId() == userId)
                take (text);
        }));
    return true;
}

bool UserAgreementData::fetch()
{
    return ask (zp_agreement::getAgreement, alive, [this] (const std::string& text)
    {
        const bool ok = parseAgreements (text);
        if (const auto tell = onLoaded)
            tell (ok);
    });
}

bool UserAgreementData::parseAgreements (const std::string& text)
{
    if (text.empty())
        return false;
    known.clear();
    owner = CUserMgr::getInstance()->getUserId();
    const auto list = juce::JSON::parse (juce::String::fromUTF8 (text.c_str()))["data"]["customerAgreementVOList"];
    if (! list.isArray())
        return false;
    for (const auto& one : *list.getArray())
        known.push_back ({ one["agreementTitle"].toString(), one["agreementTitle"].toString(), one["effectiveDate"].toString(),
                           one["agreementMainText"].toString(), int (one["selectStatus"]) != 0 });
    return true;
}

bool UserAgreementData::sign()
{
    return ask (zp_agreement::signAgreement, alive, [this] (const std::string& text)
    {
        const auto reply = juce::JSON::parse (juce::String::fromUTF8 (text.c_str()));
        const bool ok = int (reply["code"]) == 10000;
        if (ok)
            for (auto& one : known)
                one.selectStatus = true;
        if (const auto tell = onSigned)
            tell (ok, reply["msg"].toString());
    });
}
