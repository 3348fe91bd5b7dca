/*
 * Sends a "pcClick" event for a click when an event name or a path is there; a path of "a" and "b"
 * is sent as "a-b".
 */
#include "widgets/buttons/CButtonBury.h"

#include "analytics/Analytics.h"

void CButtonBury::buttonClicked (juce::Button*)
{
    if (eventName.isNotEmpty() || ! entrance.isEmpty())
        sys::analytics::track ("pcClick", { { "event_name", eventName.toStdString() },
                                            { "entrance", entrance.joinIntoString ("-").toStdString() } });
}

CBuryTextButton::CBuryTextButton (const juce::String& text, const juce::String& event, const juce::StringArray& path)
    : TextButton (text), CButtonBury (event, path)
{
    // Only this constructor listens, so a button made from its text alone reports nothing.
    addListener (this);
}
