// Context menus of the K-line chart.

#include "frame/Messages.h"
#include "pages/kchart/chart/QN_KChart.h"
#include "settings/Constants.h"
#include "widgets/buttons/MenuItem.h"

enum MenuId
{
    minutes = 1, candleStyle = 11, chooseOverlay = 15, moreIndicators = 19, adjustment = 300, chartCount = 400, period = 500, formula = 600,
    action = 700, scaleMode = 1200, addToGroup = 1300, removeFromGroup = 1400, removeOverlay = 1600
};

static juce::StringArray texts (std::initializer_list<const wchar_t*> all)
{
    juce::StringArray list;
    for (const auto* text : all)
        list.add (text);
    return list;
}

// Of equal things: one is ticked.
static void addChoice (juce::PopupMenu& menu, const juce::String& title, int firstId, const juce::StringArray& texts, int current,
                       const std::function<juce::String (int)>& shortcutOf = {}, const juce::String& shortcut = {})
{
    juce::PopupMenu choice;
    for (int i = 0; i < texts.size(); ++i)
        addMenuItem (choice, firstId + i, texts[i], shortcutOf ? shortcutOf (i) : juce::String(), i == current);
    addSubMenu (menu, title, choice, shortcut);
}

void QN_KChart::addOverlayItems (juce::PopupMenu& menu) const
{
    const auto& overlays = price.getOverlayLegend();
    if (overlays.empty())
        return;
    if (overlays.size() == 1)
        return addMenuItem (menu, removeOverlay, L"删除叠加品种");
    juce::PopupMenu each;
    addMenuItem (each, removeOverlay, L"删除全部品种");
    for (int i = 0; i < int (overlays.size()); ++i)
        addMenuItem (each, removeOverlay + i + 1, overlays[size_t (i)].name);
    menu.addSubMenu (L"删除叠加品种", each);
}

void QN_KChart::addFormulaItems (juce::PopupMenu& menu) const
{
    const auto* block = getSelectedBlock();
    if (block == nullptr || block->getData() == nullptr)
        return;
    const auto& shown = *block->getData()->getFormula();
    addMenuItem (menu, action, L"指标用法注释");
    if (! shown.isIndicator())
    {
        addMenuItem (menu, action + 1, L"修改指标参数");
        addMenuItem (menu, action + 2, L"修改指标公式");
    }
    addMenuItem (menu, shown.isCommon() ? action + 3 : action + 4, shown.isCommon() ? L"取消常用" : L"设为常用");
}

// Those that the user has marked as common, then others of the same place.
juce::StringArray QN_KChart::formulasFor (int pane) const
{
    const bool forPrice = pane < 0;
    const int most = forPrice ? 4 : 15;
    auto& store = *CFormulaMgr::getInstance();
    juce::StringArray names;
    const auto take = [&] (const CFormulaMgr::Formulas& formulas)
    {
        for (const auto& one : formulas)
            if (names.size() < most && one->getKind() == CFormula::indicator && one->isMainChart() == forPrice)
                names.addIfNotAlreadyThere (juce::String::fromUTF8 (one->getName().c_str()));
    };
    CFormulaMgr::Formulas formulas;
    store.getFormulaList (formulas);
    take (formulas);
    formulas.clear();
    store.getAllFormulas (formulas);
    take (formulas);
    return names;
}

juce::PopupMenu QN_KChart::makeMenu (int pane)
{
    juce::PopupMenu menu;
    const auto& series = price.getSeries();
    const juce::StringArray code (getCurrentCode());

    const auto addFormulas = [&] (const wchar_t* current, const wchar_t* others)
    {
        if (getSelectedBlock() != nullptr)
        {
            juce::PopupMenu actions;
            addFormulaItems (actions);
            menu.addSubMenu (current, actions);
        }
        juce::PopupMenu choice;
        offeredFormulas = formulasFor (pane);
        for (int i = 0; i < offeredFormulas.size(); ++i)
            addMenuItem (choice, formula + i, offeredFormulas[i]);
        choice.addSeparator();
        addMenuItem (choice, moreIndicators, L"更多指标...");
        menu.addSubMenu (others, choice);
    };

    // On a line of a formula it is about that formula only.
    if (const auto* block = getSelectedBlock(); ! lite && block != nullptr && block->getViewState() && (pane < 0) == isMainSelected())
    {
        addFormulaItems (menu);
        return menu;
    }

    if (! lite)
    {
        addMenuItem (menu, minutes, L"分时走势", "Enter,F5");
        menu.addSeparator();
    }
    groupMenu.clear();
    if (code[0].isNotEmpty())
    {
        groupMenu.addTo (menu, L"加入自选", {}, addToGroup, code, false);
        groupMenu.addTo (menu, L"删除自选", {}, removeFromGroup, code, true);
    }
    if (! lite)
    {
        juce::PopupMenu overlay;
        addMenuItem (overlay, chooseOverlay, L"叠加指定品种");
        addOverlayItems (overlay);
        menu.addSubMenu (L"叠加品种", overlay);
    }
    if (! series.getObjInfo().isIndex())
    {
        menu.addSeparator();
        addChoice (menu, L"除复权", adjustment, texts ({ L"除权", L"前复权", L"后复权" }), series.getExRight(),
                   [] (int i) { return "Ctrl+" + juce::String ("NVB").substring (i, i + 1); });
    }
    if (! lite)
    {
        menu.addSeparator();
        addChoice (menu, L"图形组合", chartCount, texts ({ L"一图", L"二图", L"三图", L"四图", L"五图", L"六图", L"七图", L"八图", L"九图" }), int (subCharts.size()), [] (int i) { return "Alt+" + juce::String (i + 1); });
    }
    menu.addSeparator();
    addChoice (menu, L"周期选择", period, juce::StringArray (PERIOD_NAMES.data(), int (PERIOD_NAMES.size())), series.getPeriod(), {}, "F8");
    menu.addSeparator();
    addChoice (menu, L"坐标选择", scaleMode, texts ({ L"数值坐标", L"百分比坐标", L"对数坐标" }), price.getScaleMode() - ChartScale::linear);
    if (lite)
        return menu;

    menu.addSeparator();
    if (pane < 0)
    {
        addMenuItem (menu, candleStyle, L"K线风格");
        menu.addSeparator();
        addFormulas (L"当前主图指标", L"切换主图指标");
    }
    else
        addFormulas (L"当前副图指标", L"切换副图指标");
    return menu;
}

void QN_KChart::showMenu (juce::PopupMenu menu, int pane)
{
    menu.showMenuAsync (juce::PopupMenu::Options().withStandardItemHeight (24), [chart = SafePointer<QN_KChart> (this), pane] (int id)
    {
        if (chart == nullptr)
            return;
        if (id == 0)
            chart->area.cancel();
        else
            chart->onMenuResult (id, pane);
    });
}

void QN_KChart::onMenuResult (int id, int pane)
{
    switch (id)
    {
        case minutes:                  return openMinutes();
        case candleStyle:              return openStyleDialog();
        case chooseOverlay:            return price.addOverlay ({});
        case moreIndicators:           return openManager();
        case AreaOperator::zoom:       return area.zoomToSelection();
        case AreaOperator::statistics:
            hideCrossHair();                                    // the bars are marked otherwise now
            cursor.hideLabels();
            return area.showStatistics();
        default: break;
    }
    const int n = id % 100;
    switch (id - n)
    {
        case adjustment: setAdjustment (n); break;
        case chartCount: setChartCount (n); break;
        case period:     switchPeriod (n); break;
        case action:     formulaAction (n); break;
        case scaleMode:  price.setScaleMode (ChartScale::linear + n); break;
        case addToGroup: changeMyStock (true, groupMenu.groupOf (id)); break;
        case removeFromGroup: changeMyStock (false, groupMenu.groupOf (id)); break;
        case removeOverlay:   price.removeOverlay (n); break;
        case formula:
            if (n >= offeredFormulas.size())
                break;
            if (pane < 0)
                price.setMainFormula (offeredFormulas[n]);
            else if (pane < int (subCharts.size()))
                changeFormula (*subCharts[size_t (pane)], offeredFormulas[n]);
            if (strip != nullptr)
                strip->showTabOf (offeredFormulas[n]);
            break;
        default: break;
    }
}
