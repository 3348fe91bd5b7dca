/*
 * Fetches the user's agreements, keeps them and sends the signature for them. The list and its
 * owner are static, so instances share them, while the callbacks belong to the instance that
 * asked. A successful signature updates the list in place, without another fetch.
 */
#include "pages/login/UserAgreementData.h"

#include <algorithm>

#include "data/account/CUserMgr.h"
#include "data/account/UserRequest.h"
#include "mdlink/account.h"

static std::vector<CustomerAgreement> known;
static std::string owner;                                       // user id

const std::vector<CustomerAgreement>& UserAgreementData::agreements()
{
    // After a change of user the old list must not be taken for the new user's. The owner is set
    // when a reply is parsed.
    if (owner != CUserMgr::getInstance()->getUserId())
        known.clear();
    return known;
}

bool UserAgreementData::isAllSigned()
{
    const auto& all = agreements();
    return std::all_of (all.begin(), all.end(), [] (auto& one) { return one.selectStatus; });
}

bool UserAgreementData::fetch()
{
    return askForUser (alive, zp_agreement::getAgreement, [this] (const juce::var& reply, auto)
    {
        const bool ok = parseAgreements (reply);
        if (const auto tell = onLoaded)
            tell (ok);
    });
}

bool UserAgreementData::parseAgreements (const juce::var& reply)
{
    if (reply.isVoid())                                         // nothing came: what is known stays
        return false;
    // From here on the old list is gone: a reply without an array leaves it empty and returns
    // false.
    known.clear();
    owner = CUserMgr::getInstance()->getUserId();
    const auto list = reply["data"]["customerAgreementVOList"];
    if (! list.isArray())
        return false;
    // The title also serves as the caption in the list; any status but 0 counts as signed.
    for (const auto& one : *list.getArray())
        known.push_back ({ one["agreementTitle"].toString(), one["agreementTitle"].toString(), one["effectiveDate"].toString(),
                           one["agreementMainText"].toString(), int (one["selectStatus"]) != 0 });
    return true;
}

bool UserAgreementData::sign()
{
    return askForUser (alive, zp_agreement::signAgreement, [this] (const juce::var& reply, auto)
    {
        // A void reply reads as code 0 with an empty message, so it counts as a failure and the
        // receiver supplies its own text.
        const bool ok = int (reply["code"]) == 10000;
        if (ok)
            for (auto& one : known)
                one.selectStatus = true;
        if (const auto tell = onSigned)
            tell (ok, reply["msg"].toString());
    });
}
