#include "frame/PageServices.h"

#include "sys/Log.h"

PageServices& pageServices()
{
    static PageServices services;
    return services;
}

void noteMissingService (const juce::String& what)
{
    static juce::StringArray told;

    if (told.contains (what))
        return;

    told.add (what);
    sys::logInfo (("not there yet: " + what).toStdString());
}
