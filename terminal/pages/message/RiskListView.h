/*
 * Declares a list component that is the model of its own table. It keeps a copy of the notices,
 * and setRows, showLoading and showFailure switch between the table and the display that stands in
 * for it.
 */
#pragma once

// The list of notices, with what it shows while they are fetched and when there are none. Message thread.

#include <memory>

#include "data/message/MesssageCenterData.h"
#include "pages/message/ListViewHeadLookAndFeel.h"
#include "widgets/dialogs/Loading_Component.h"
#include "widgets/dialogs/emptyData_Component.h"
#include "widgets/table/CRecordCell.h"
#include "widgets/tips/TipComponent.h"

class RiskListView : public juce::Component,
                     private juce::TableListBoxModel
{
public:
    RiskListView();
    ~RiskListView() override;

    void setRows (const std::vector<MessageNotice>&);
    void showLoading();
    void showFailure();                             // nobody knows whether there are any

    void paint (juce::Graphics& g) override         { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    enum Column { number = 1, date, kind, detail };

    // Takes ownership of the state and lays it over the table; a state shown before is destroyed.
    void showInstead (std::unique_ptr<emptyData_Component>);
    int getNumRows() override                       { return int (rows.size()); }
    void paintRowBackground (juce::Graphics&, int row, int width, int height, bool) override;
    void paintCell (juce::Graphics&, int, int, int, int, bool) override {}
    juce::Component* refreshComponentForCell (int row, int column, bool, juce::Component*) override;
    void cellMouse (juce::Component& cell, int row, int column, CRecordCell::EMouseEvent);

    std::vector<MessageNotice> rows;
    ListViewHeadLookAndFeel headLookAndFeel;
    juce::TableListBox table { {}, this };
    // At most one of this and loading exists at a time: setRows drops both before it may show a
    // state, and showLoading drops this one first.
    std::unique_ptr<emptyData_Component> emptyState;
    std::unique_ptr<Loading_Component> loading;
    TipComponentExx tip { {} };
    int hoverRow = -1;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RiskListView)
};
