#include "pages/kchart/install.h"

#include "frame/PageServices.h"
#include "pages/kchart/chart/Lite_KChart.h"
#include "pages/kchart/chart/QN_KChart.h"
#include "pages/kchart/chips/CChipGraph.h"
#include "pages/kchart/indicator/FormulaColours.h"

void installKChart()
{
    useThemeForFormulas();
    auto& panels = pageServices().panels;
    panels["ChipGraph"] = [] (auto& r) { return std::make_unique<CChipGraph> (r.name, r.title); };
    panels["KChart"] = [] (auto& r) { return std::make_unique<QN_KChart> (r.name, r.title); };
    panels["LiteKChart"] = [] (auto& r) { return std::make_unique<Lite_KChart> (r.name, r.title); };
}
