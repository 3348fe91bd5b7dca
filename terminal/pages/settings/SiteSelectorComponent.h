#pragma once

// The sites of one kind with their delays; one of them is marked, by the program or by a click. Message thread.

#include <memory>
#include <vector>

#include "data/account/SiteData.h"
#include "widgets/table/CCommonTable.h"

// Draws the rows: dot, name with a tag, address over port, delay, tick.
class SiteSelectorTable : public CCommonTable
{
public:
    SiteSelectorTable();

    std::function<void (int row, int columnId)> onClick;

    void mouseMove (const juce::MouseEvent&) override;
    void paintRowBackground (juce::Graphics&, int row, int width, int height, bool selected) override;
    void paintCell (juce::Graphics&, int row, int columnId, int width, int height, bool selected) override;
    void cellClicked (int row, int columnId, const juce::MouseEvent&) override;
    void returnKeyPressed (int row) override;
    bool keyPressed (const juce::KeyPress&) override;           // Space does what Return does

private:
    const juce::Image disconnected;
};

class SiteSelectorComponent : public juce::Component
{
public:
    explicit SiteSelectorComponent (int siteType);
    ~SiteSelectorComponent() override;

    void refreshRows();
    void onCellClicked (int row, int columnId);
    SiteSelectorTable& getTable()   { return table; }

    void resized() override         { table.setBounds (getLocalBounds()); }

private:
    const int siteType;
    int listenerId = -1;
    SiteSelectorTable table;
    std::vector<int> siteOfRow;     // sites without an address have no row
};
