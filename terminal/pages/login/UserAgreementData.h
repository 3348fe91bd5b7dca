#pragma once

// The agreements between the user and the service: which there are, which are signed. Message thread.

#include <functional>
#include <memory>
#include <vector>

#include <juce_core/juce_core.h>

struct CustomerAgreement
{
    juce::String caption, agreementTitle, effectiveDate, agreementMainText;
    bool selectStatus = false;                                  // signed, or ticked by the user
};

class UserAgreementData
{
public:
    std::function<void (bool ok)> onLoaded;
    std::function<void (bool ok, const juce::String& msg)> onSigned;

    bool fetch();                                               // false: nobody is signed in, nothing was asked
    bool sign();                                                // all of them

    // As last fetched, by whomever in this program, for the user who is signed in now.
    static const std::vector<CustomerAgreement>& agreements();
    static bool isAllSigned();                                  // also where there is nothing to sign

private:
    static bool parseAgreements (const juce::var& reply);

    std::shared_ptr<void> alive = std::make_shared<char>();
};
