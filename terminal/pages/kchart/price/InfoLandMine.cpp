#include "pages/kchart/price/InfoLandMine.h"

InfoLandMine::InfoLandMine (const CK_Data& data) : series (data)
{
    setInterceptsMouseClicks (false, true);
    source.changed = [this] { onDataChanged(); };
    startTimer (refreshPause);
}

void InfoLandMine::timerCallback()
{
    if (isShowing())
        source.refresh();
}

bool InfoLandMine::hasNews() const                              { return series.getPeriod() == dayPeriod && ! series.getObjInfo().isIndex(); }

void InfoLandMine::requestNews()
{
    if (hasNews())
        source.request (series.getCode());
    else
        source.clear();
    onDataChanged();
}

ShowNews* InfoLandMine::getMarker (std::int64_t day) const
{
    const auto found = markers.find (day);
    return found == markers.end() ? nullptr : found->second.get();
}

void InfoLandMine::onDataChanged()
{
    const int bars = hasNews() ? series.getVisibleBarCount() : 0, first = series.getFirstIndex();
    const auto& days = source.getDays();
    ChartScale scale;
    scale.setPane (getLocalBounds());
    scale.follow (series);

    decltype (markers) shown;
    for (int slot = 0; slot < bars; ++slot)
    {
        const auto time = series.getTime (first + slot);
        const auto day = days.find (time);
        if (day == days.end())
            continue;
        auto& marker = shown[time];
        if (const auto found = markers.find (time); found != markers.end() && found->second->isAbout (day->second))
            marker = std::move (found->second);
        else
            addAndMakeVisible (*(marker = std::make_unique<ShowNews> (day->second)));
        marker->setCentrePosition (int (scale.xOf (slot)), getHeight() / 2);
    }
    markers = std::move (shown);
}
