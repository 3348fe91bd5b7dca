#pragma once

// The agreements one beside the other: to tick and sign, or to read again. Message thread.

#include <map>
#include <memory>

#include "frame/PageServices.h"
#include "pages/login/ClickableListComponent.h"
#include "pages/login/LongText.h"
#include "pages/login/UserAgreementData.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/buttons/Ticked.h"
#include "widgets/looks/LookAndFeelBase.h"

// One agreement: title, date, text.
class AgreementContentComponent : public juce::Component
{
public:
    AgreementContentComponent();

    void setAgreement (const CustomerAgreement&);

    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress& key) override        { return text.keyPressed (key); }

private:
    CustomerAgreement agreement;
    LongText text { juce::Colour (0xff333333), juce::Colour (0xffd8dfe6) };

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (AgreementContentComponent)
};

class UserAgreementComponent : public juce::Component
{
public:
    enum Mode { toSign = 1, toRead = 2 };
    explicit UserAgreementComponent (Mode);

    std::function<void (bool ok)> onAgreementsLoaded;
    static inline int longestWait = 20000;      // for the service's word on a signature: then it may be given again

    void requestAgreements();
    bool isAllSigned() const                    { return UserAgreementData::isAllSigned(); }

    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;           // what the controls leave scrolls the text

private:
    bool isOpen() const                         { return getParentComponent() != nullptr; }
    void populate();
    void onListItemClicked (int index);
    void onReadTicked();
    void updateSignButton();
    bool allTicked() const;
    void onActionClicked();
    void onDataSigned (bool ok, const juce::String& msg);

    const Mode mode;
    UserAgreementData data;
    ClickableListComponent list;
    juce::Viewport listViewport;
    std::map<int, std::unique_ptr<AgreementContentComponent>> views;        // by place in the list, made when first read
    TickBox readBox;
    const std::unique_ptr<CHvButton> actionButton;
    std::vector<CustomerAgreement> shown;                                   // with the user's ticks
    int current = 0, signature = 0;                                         // number of the one under way
    bool isSigning = false;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (UserAgreementComponent)
};

int showAgreementDialog (UserAgreementComponent::Mode, UserAgreementComponent&);        // 1: signed
int showAgreementViewer();
std::unique_ptr<AgreementService> makeAgreements();                                     // asks after each sign-in
