#include "frame/PageServices.h"

#include "frame/page/CombineComponent.h"
#include "sys/Log.h"

static PageServices makeOwnServices()
{
    PageServices services;
    services.panels["CombineComponent"] = [] (auto& r) { return std::make_unique<CombineComponentEx> (r.name, r.title); };
    return services;
}

PageServices& pageServices()
{
    static PageServices services = makeOwnServices();
    return services;
}

void releasePageInstance (const juce::String& name)
{
    if (const auto& releases = pageServices().releases; releases.count (name) > 0)
        releases.at (name)();
}

void checkPageInstances (const juce::StringArray& order)
{
    for (auto& [name, release] : pageServices().releases)
        if (! order.contains (name))
            throw std::logic_error (("no place in the order of the end: " + name).toStdString());

    for (auto& name : order)
        if (pageServices().releases.count (name) == 0)
            sys::logError (("in the order of the end, but nobody's: " + name).toStdString());
}

void noteMissingService (const juce::String& what)
{
    static juce::StringArray told;

    if (told.contains (what))
        return;

    told.add (what);
    sys::logInfo (("not there yet: " + what).toStdString());
}
