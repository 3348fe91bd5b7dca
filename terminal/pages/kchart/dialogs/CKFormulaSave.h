#pragma once

// "管理指标": the user's combinations of formulas. He applies them, gives them a digit for Alt, renames and deletes them. What he
// changes is stored at once, the digits when the manager ends. Made by the chart for each opening; message thread.

#include <functional>
#include <memory>
#include <vector>

#include "data/kline/CustomFormulaMgr.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/looks/LoginLooks.h"
#include "widgets/looks/LookAndFeelBase.h"

class CKFormulaSave : public juce::Component,
                      private juce::TableListBoxModel
{
public:
    enum Column { nameColumn = 1, mainColumn, belowColumn, usedColumn, shortcutColumn };

    CKFormulaSave();
    ~CKFormulaSave() override;

    std::function<bool (const FormulaCombination&)> isShown;    // on the chart now
    std::function<void (const juce::StringArray& main, const juce::StringArray& below)> onApplyCombination;

    void loadRows();                                            // after isShown was set
    const std::vector<FormulaCombination>& getRows() const      { return rows; }

    enum class Rename { done, nameExists, failed };
    Rename renameSelected (const juce::String& name);
    bool deleteSelected();
    void setShortcut (int row, const juce::String& digit);      // empty: none
    void apply (int row);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    struct CHeaderLookAndFeel;

    void askForName();
    bool store (std::vector<FormulaCombination>);

    int getNumRows() override                                   { return int (rows.size()); }
    void paintRowBackground (juce::Graphics&, int row, int width, int height, bool selected) override;
    void paintCell (juce::Graphics&, int row, int column, int width, int height, bool selected) override;
    juce::Component* refreshComponentForCell (int row, int column, bool selected, juce::Component* existing) override;
    void cellClicked (int row, int column, const juce::MouseEvent&) override;

    std::vector<FormulaCombination> rows;
    int used = -1;                                              // row that the chart shows
    std::vector<juce::Image> marks;
    std::unique_ptr<CHeaderLookAndFeel> headerLook;
    juce::TableListBox table { {}, this };
    CHvButton renameButton { juce::String (L"重命名") }, deleteButton { juce::String (L"删除") };
};

// The digit of a combination, in its row.
class CellComboBox : public juce::Component
{
public:
    CellComboBox();
    ~CellComboBox() override;

    std::function<void (const juce::String& digit)> onShortcutChanged;
    void show (const std::vector<FormulaCombination>& rows, int row);           // digits of all rows are taken
    void resized() override                                     { box.setBounds (getLocalBounds().reduced (5, 4)); }

private:
    LoginLookAndFeel look;
    juce::ComboBox box;
};
