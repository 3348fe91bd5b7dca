/*
 * Registers the list and the detail page of saved strategies as factories that build a component
 * on demand, and ties their data to the request for strategies and to the releases.
 */
#include "pages/builder/mine/install.h"

#include "frame/PageServices.h"
#include "frame/page/BaseScrollPage.h"
#include "pages/builder/mine/MyStrategyComponent.h"
#include "pages/builder/mine/StrategyDeletion.h"
#include "pages/builder/mine/XGStrategyDetailComoponent.h"

namespace {

struct StrategyPage final : BaseScrollPage<XGStrategyDetailComoponent>
{
    using BaseScrollPage::BaseScrollPage;
    // The content is offered the key first; the viewport gets it if the content declines.
    bool keyPressed (const juce::KeyPress& key) override        { return getContent()->keyPressed (key) || getViewport().keyPressed (key); }
};

}

void installMyStrategies()
{
    auto& services = pageServices();
    services.panels["myStrategyList"] = [] (auto& r) { return std::make_unique<MyStrategyComponent> (r.name, r.title); };
    services.panels["MyStrategyDetail"] = [] (auto& r) { return std::make_unique<StrategyPage> (r.name, r.title); };

    // What they earn is asked for with their list, at the sign-in: mostly it is there before the page is.
    services.requestStrategies = [request = services.requestStrategies]
    {
        // The data object is created before the request is made. request holds the handler
        // installed earlier, so the new one wraps it.
        MyStrategyData::getInstance();
        callService ("strategies", request);
    };
    tellStrategyFailures();
    services.releases["MyStrategyList"] = &MyStrategyData::releaseInstance;
}
