/*
 * Registers the factory that makes a MinuteView from a record's name and title.
 */
#include "pages/minute/install.h"

#include "frame/PageServices.h"
#include "pages/minute/MinuteView.h"

void installMinuteChart()
{
    pageServices().panels["MinuteView"] = [] (auto& r) { return std::make_unique<MinuteView> (r.name, r.title); };
}
