#pragma once

// The page "程序化交易报备": the report that the user files with the compliance service, to fetch, change and send again.
// Message thread.

#include <memory>

#include "data/message/RiskControlData.h"
#include "widgets/buttons/CHvButton.h"

class TradeReport : public juce::Component
{
public:
    TradeReport();

    void paint (juce::Graphics&) override;
    void resized() override;

    static juce::String fileNameFromUrl (const juce::String& address);
    static std::function<bool (const juce::File&)> openReport;          // the system's program for it; tests set their own

private:
    void setReportReady (std::optional<bool> ready);                    // none: nobody knows
    void askForStatus();
    void viewReport();
    void uploadReport();
    void downloadReport (const juce::String& fileUrl);
    void finishDownload (const juce::File& downloaded, const juce::File& target, bool mayReplace);

    const bool isVisitor;
    bool isStateKnown = true;
    RiskControlData data;
    int viewing = 0;                                                    // number of the last click: one report for several
    const std::unique_ptr<CHvButton> viewButton, uploadButton;
    std::shared_ptr<void> alive = std::make_shared<char>();

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (TradeReport)
};
