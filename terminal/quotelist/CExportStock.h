#pragma once

// Export of a quotation list in three steps: file, columns, progress. Lives as long as its dialog; message thread.

#include "quotelist/ExportText.h"
#include "widgets/buttons/CHvButton.h"

class CExportStock;

class CSelectState : public juce::Component      // one step. The wizard owns it; a move to another step deletes it
{
public:
    virtual void prevStep (CExportStock&) {}
    virtual void nextStep (CExportStock&) {}
};

class CExportStock final : public juce::Component
{
public:
    explicit CExportStock (CQuotationViewBase& source);

    void setPage (std::unique_ptr<CSelectState>);
    CHvButton& getPreviousButton()               { return previousButton; }
    CHvButton& getNextButton()                   { return nextButton; }

    void setFilePath (const juce::String& path)  { filePath = path; }
    void setColumns (const juce::StringArray& keys)              { columns = keys; }
    int getTableType() const                     { return source.getTableType(); }

    void startExport (std::function<void (bool ok, juce::String error)> done);

    void paint (juce::Graphics& g) override      { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    CQuotationViewBase& source;
    std::unique_ptr<CSelectState> page;
    CHvButton nextButton, previousButton, cancelButton;
    juce::String filePath;
    juce::StringArray columns;
    std::shared_ptr<BlockSortDataMgr> fetched = std::make_shared<BlockSortDataMgr>();
};

void showExportStockDialog (CQuotationViewBase*, const juce::String& title);     // returns when it is closed
