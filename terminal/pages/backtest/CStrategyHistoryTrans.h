#pragma once

// The closed trades of a back-test, ten a page. It asks its owner for every page, and sorts nothing itself. Message thread.

#include <functional>
#include <memory>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/dialogs/emptyData_Component.h"

class CPageNumberBarEx;

class CStrategyHistoryTrans final : public juce::Component,
                                    private juce::TableListBoxModel
{
public:
    using Rows = std::vector<juce::StringArray>;                // a text for each column

    CStrategyHistoryTrans();
    ~CStrategyHistoryTrans() override;

    std::function<void (int page, const juce::String& sortKey, bool ascending)> onPageRequest;

    void setHistoryData (const Rows&, int total, int page);
    void showFailure();                                         // in place of the rows: they belong to another page

    void paint (juce::Graphics&) override;
    void resized() override;

    static inline const juce::Colour ground { 0xff111418 };
    static void paintGrid (juce::Graphics&, int width, int height);
    static juce::Justification justificationOf (int columnId);

private:
    int getNumRows() override                                   { return int (rows.size()); }
    void paintRowBackground (juce::Graphics&, int row, int width, int height, bool selected) override;
    void paintCell (juce::Graphics&, int row, int columnId, int width, int height, bool selected) override;
    void sortOrderChanged (int columnId, bool ascending) override;

    std::unique_ptr<juce::LookAndFeel> look;
    juce::TableListBox table;
    std::unique_ptr<CPageNumberBarEx> pageBar;                  // comes with the first rows
    Network_Error failure;
    Rows rows;
    juce::String sortKey { "buyTime" };
    bool ascending = true;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CStrategyHistoryTrans)
};
