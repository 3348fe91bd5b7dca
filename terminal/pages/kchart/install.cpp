#include "pages/kchart/install.h"

#include "frame/PageServices.h"
#include "pages/kchart/CChipGraph.h"
#include "pages/kchart/FormulaColours.h"

void installKChart()
{
    useThemeForFormulas();
    pageServices().panels["ChipGraph"] = [] (auto& r) { return std::make_unique<CChipGraph> (r.name, r.title); };
}
