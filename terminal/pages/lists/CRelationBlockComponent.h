#pragma once

// The sectors of the stock that the page shows, and beside them the stocks of the chosen sector.

#include "pages/lists/CRelationQuoteView.h"

class CRelationBlockComponent : public BaseComponent
{
public:
    CRelationBlockComponent (const juce::String& componentName, const juce::String& title);

    void setPageProperties (const juce::var&) override;
    void handleMessage (const juce::Message&) override;
    void refreshData() override                  { loadRelatedSectors (currentCode); }
    void takeText (const juce::String& code) override;
    juce::String getCurrentCode() override       { return currentCode; }
    void paint (juce::Graphics& g) override      { g.fillAll (findColour (colours::tableLine)); }        // between the two lists
    void resized() override;

private:
    void loadRelatedSectors (const juce::String& code, const juce::String& sectorToKeep = {});

    juce::String currentCode;
    CRelationQuoteView sectorView;

protected:
    CQuotationViewBase stockView;
};
