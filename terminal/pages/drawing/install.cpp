#include "pages/drawing/install.h"

#include "data/drawing/LineOptionMgr.h"
#include "frame/PageServices.h"
#include "pages/drawing/layer/CLine_Manager.h"
#include "pages/drawing/toolbar/CDrawLineTools.h"

void installDrawing()
{
    auto& services = pageServices();
    services.chartLines.makeLineLayer = [] (LineChart& chart) { return std::make_unique<CLine_Manager> (chart); };
    services.chartLines.getLineToolbar = [] { return CDrawLineTools::getInstance(); };
    services.releases["CDrawLineTools"] = []
    {
        CDrawLineTools::releaseInstance();                      // its pen remembers its style
        LineOptionMgr::releaseInstance();
    };
}
