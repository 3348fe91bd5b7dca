#pragma once

// The K-line chart of a page: the price with formulas, other instruments and drawn lines over it, up to eight indicators below,
// cross-hair, menus, keys. Its small form, for other pages, has one indicator and no tools. Made by the page engine, type
// "KChart"; message thread.
//
// QN_KChart.cpp: make-up, messages, what is shown. QN_KChartInput.cpp: keys, mouse, cross-hair. QN_KChartFormulas.cpp:
// where formulas land, their dialogs, combinations. QN_KChartMenus.cpp: the context menus.

#include <memory>
#include <optional>
#include <vector>

#include "frame/FormulaDialogs.h"
#include "frame/page/BaseComponent.h"
#include "pages/kchart/bars/CK_FormulaTools.h"
#include "pages/kchart/bars/Title_Buttons.h"
#include "pages/kchart/chart/AreaOperator.h"
#include "pages/kchart/chart/ChartCursor.h"
#include "pages/kchart/chart/CQN_ReticleView.h"
#include "pages/kchart/chart/DragResize.h"
#include "pages/kchart/dialogs/MinuteDlgManager.h"
#include "pages/kchart/price/CK_MainBlock.h"
#include "quotelist/GroupMenu.h"
#include "widgets/buttons/CTabBarVariants.h"

struct FormulaCombination;

class QN_KChart : public BaseComponent,
                  public CFormulaBlock::CListener,
                  private CK_MainBlock::Listener,
                  private Title_Buttons::Listener,
                  private Title_Legend::Listener,
                  private CK_FormulaTools::Listener,
                  private juce::ComponentListener,
                  private juce::Timer
{
public:
    static constexpr size_t mostSubCharts = 8;

    QN_KChart (const juce::String& componentName, const juce::String& pageName);
    ~QN_KChart() override;

    // What is shown
    void setCode (const juce::String&);
    void switchPeriod (int period);
    void stepPeriod (bool forward);
    void setAdjustment (int mode);                              // CK_Data::ExRight
    void stepInstrument (int direction);                        // 1 the next one, -1 the one before
    CK_MainBlock& getPriceBlock()                               { return price; }

    // Formulas
    enum class Origin { strip, manager };
    void placeFormula (const juce::String& name, Origin);       // wherever one chosen by name belongs
    void addSubChart (const juce::String& formula);
    void setChartCount (int subCharts);
    juce::StringArray getShownFormulas() const;                 // indicators over the price, then those below
    const std::vector<std::unique_ptr<CFormulaBlock>>& getSubCharts() const   { return subCharts; }
    void saveCombination();
    void applyFormulas (const juce::StringArray& main, const juce::StringArray& below);

    // Cross-hair
    bool isCrossHairShown() const                               { return cursor.isShown(); }
    const CQN_ReticleView& getDataPanel() const                 { return values; }

    // Menus. Pane -1 is the price.
    juce::PopupMenu makeMenu (int pane);
    void onMenuResult (int id, int pane);

    void takeText (const juce::String& code) override           { setCode (code); }
    juce::String getCurrentCode() override                      { return price.getSeries().getCode(); }
    juce::String getSecondaryText() override                    { return price.getSeries().getName(); }
    int getExtraHeight() override                               { return tabBar != nullptr ? tabBar->getTabHeight() + 2 : 0; }
    void setPageProperties (const juce::var&) override;
    void loadArchive (const juce::var& entry) override;
    void saveArchive() override;
    juce::var getArchiveData() override;                        // the window, overlays and scale, for the way back
    void refreshData() override;
    bool onUserChanged() override;
    void handleMessage (const juce::Message&) override;

    bool keyPressed (const juce::KeyPress&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;
    void lookAndFeelChanged() override;
    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics& g) override         { area.paint (g); }
    void resized() override;

private:
    struct FormulaLink;

    // Make-up
    juce::Rectangle<int> getPaneArea() const;
    void layoutPanes();
    std::unique_ptr<CFormulaBlock> createSubChart (const juce::String& formula);
    void adoptSubChart (std::unique_ptr<CFormulaBlock>);
    void removeSubCharts (size_t keep = 0);
    void remakeStrip();                                         // what it offers has changed
    void formulasHaveChanged();                                 // other ones are shown, or below other panes
    void settingsChanged()                                      { startTimer (2000); }
    void timerCallback() override;
    void takeLinkage (const juce::var& message);
    void takeLeftWindow (const juce::var& state);
    void takeFormulas (const juce::var& formula);               // of a linkage: a name, a combination, or a list of names
    void reloadFormulas();
    void shareInstrument();                                     // with the panels that follow this one
    void openMinutes();
    void toggleMaximised();
    void refreshMyStockFlag();
    bool changeMyStock (bool add, const juce::String& group);
    void onMyStockChange (int change, int tag);

    // Where formulas are
    bool isMainSelected() const                                 { return price.isSelected(); }
    void select (CFormulaBlock* subChart);                      // null: the price
    CFormulaBlock* getSelectedBlock() const;                    // null: none
    CFormulaBlock* getMainIndicator() const;
    int subChartIndexAt (juce::Point<int>) const;
    void toggleSubChart (int index);                            // as large as possible, and back
    void changeFormula (CFormulaBlock&, const juce::String& name);
    void applyNames (const juce::StringArray& names, size_t firstPane = 0);
    void openManager();
    void editFormula (CFormulaBlock&);
    void showNotes (CFormulaBlock&);
    void openParameters (const juce::StringArray& names);
    void openStyleDialog();
    void formulaAction (int action);
    bool isCombinationShown (const FormulaCombination&) const;
    void showCombinationMenu();
    void openCombinationManager();
    void applyLimitColours();

    // Menus
    void addOverlayItems (juce::PopupMenu&) const;
    void addFormulaItems (juce::PopupMenu&) const;
    juce::StringArray formulasFor (int pane) const;
    void showMenu (juce::PopupMenu, int pane);

    // Cross-hair
    void showCrossHair (std::optional<juce::Point<float>> at = {});      // else on the latest bar
    void hideCrossHair();
    void placeValues();
    void crossHairMoved();
    void showHistoryMinute (int slot);
    LineToolbar* shownToolbar() const;
    int borderAt (juce::Point<int>) const;                      // of the indicator below it; -1: none

    void onSeriesChanged (int change);

    // Called by the children
    void formulaBlockRemoved (int kind) override;
    void formulaBlockChanged (CFormula_Data*) override;
    void indicatorsShown (bool should) override                 { legend.setMainValuesVisible (should); }
    void overlaysChanged() override                             { legend.setOverlayEntries (price.getOverlayLegend()); }
    void priceRangeChanged() override;
    void changeFormulaRequested (CFormulaBlock&) override;
    void onFormulaLabelClosed (int kind) override               { price.removeFormulaBlockOfKind (kind); }
    void getShownIndicators (juce::StringArray& out) override   { out = getShownFormulas(); }
    void indicatorClicked (const juce::String& name) override   { placeFormula (name, Origin::strip); }
    void combinationClicked (const juce::String& name) override;
    void onOverlayRequested() override                          { price.addOverlay ({}); }
    void onOverlayItemChosen (int n) override                   { price.removeOverlay (n); }
    void fillOverlayMenu (juce::PopupMenu& menu) override       { addOverlayItems (menu); }
    bool toggleMyStock (bool add) override;
    void onChartCountChosen (int index) override                { setChartCount (index); }
    int getChartCountIndex() override                           { return int (subCharts.size()); }
    void onExRightChosen (int mode) override                    { setAdjustment (mode); }
    int getExRightMode() override                               { return price.getSeries().getExRight(); }
    void onIndexChosen (const juce::String& code) override      { setCode (code); }
    void onDrawingRequested() override;
    void onParametersRequested() override;
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;
    void componentMovedOrResized (juce::Component&, bool moved, bool resized) override;

    CK_MainBlock price;                                         // first: all others read its series
    AreaOperator area { *this, price };
    CX_Coordinate timeAxis { price.getSeries() };
    Title_Legend legend;
    std::vector<std::unique_ptr<CFormulaBlock>> subCharts;
    ChartCursor cursor { *this, price, timeAxis, legend, subCharts };
    CQN_ReticleView values { price.getSeries() };
    MinuteDlgManager historyMinute;
    std::unique_ptr<Title_Buttons> buttons;
    std::unique_ptr<CTabBarWithBorderLine> periodBar;
    std::unique_ptr<CK_FormulaTools> strip;                     // of indicators
    DragResize border;

    bool lite = false, hasMainIndex = false, maximisable = false, restoring = false;
    const CFormulaBlock* maximised = nullptr;                   // only compared
    size_t laidOut = 0;                                         // sub-charts that have their places
    std::optional<std::pair<juce::Colour, juce::Colour>> limitColours;  // of limit-up and limit-down bars, when the user chose them
    GroupMenu groupMenu;
    juce::StringArray offeredFormulas;                          // by the last menu
    int seriesConnection = -1, myStockListener = 0;
    juce::String settingsUser;                                  // whose settings it shows

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (QN_KChart)
};
