/*
 * Computes the chip distribution of the chart's series up to one target bar and reports the status
 * to the attached panel. After setSource, update checks that chips apply, fetches capital and
 * ex-right days again when needed, and calculates. The getters use the same target bar, so price,
 * date and chips belong together once update has run. The series is not owned, hence dropSource
 * before it ends.
 */
#include "data/kline/CChipCalc.h"

#include <algorithm>
#include <map>

#include "mdlink/instruments.h"
#include "mdlink/kline.h"

CChipCalc* CChipCalc::getInstance()
{
    static CChipCalc one;
    return &one;
}

void CChipCalc::setSource (const CK_Data* series)
{
    source = series;
    chips.clear();                                   // nothing of the old stock stays
}

void CChipCalc::dropSource (const CK_Data* series)
{
    if (source != series)
        return;
    // Clears before the callback, so a panel that reads the chips there already finds none.
    setSource (nullptr);
    if (callback)
        callback (ChipStatus::available);            // with no bins: an empty panel
}

bool CChipCalc::attach (const void* panel, std::function<void (ChipStatus)> function)
{
    listener = panel;
    callback = std::move (function);
    // Starts as available, and isApplicable leaves it so without a series. The panel then gets
    // false but no call.
    ChipStatus why {};
    const bool applicable = isApplicable (&why);
    if (why != ChipStatus::available)
        callback (why);
    return applicable;
}

void CChipCalc::detach (const void* panel)
{
    if (listener != panel)
        return;
    listener = nullptr;
    callback = nullptr;
}

bool CChipCalc::isApplicable (ChipStatus* why) const
{
    constexpr int hour = 4;
    if (source == nullptr)
        return false;
    // The index test comes first: an index reports otherInstrument whatever its period.
    const auto status = source->getObjInfo().isIndex() ? ChipStatus::otherInstrument
                      : source->getPeriod() < hour ? ChipStatus::otherPeriod : ChipStatus::available;
    if (why != nullptr)
        *why = status;
    return status == ChipStatus::available;
}

void CChipCalc::update()
{
    auto status = ChipStatus::available;
    if (source == nullptr)
        return;
    if (isApplicable (&status))
    {
        const auto shown = source->getCode().toStdString();
        // The code is compared as well as the event, since two stocks can share the same newest
        // ex-right time.
        if (const auto event = newestExRight (shown); shown != code || event != lastExRight)
        {
            lastExRight = event;
            std::map<std::string, std::int64_t> table;
            mdlink::QNdata_getStockCapital (shown, table);
            capital = CapitalTable (table);
            exRights.clear();
            mdlink::helper::get_exright_stock (shown, exRights);
            code = table.empty() ? std::string() : shown;        // asked again until there is one
        }
        calculate();
    }
    else
        chips.clear();
    // Called for unsuitable series too, after the chips were cleared, so that the panel learns the
    // reason.
    if (callback)
        callback (status);
}

void CChipCalc::calculate()
{
    const int target = targetIndex(), end = target + 1;
    if (target < 0)
        return chips.clear();
    if (target < ChipDistribution::window && ! source->isAtLatest())
        return chips.clearChips();

    // Stays an empty function when the series is in neither adjusted mode.
    ChipDistribution::Adjust adjust;
    if (source->getExRight() == CK_Data::forwardAdjusted)
        adjust = [this] (double price, std::int64_t time) { return mdlink::helper::to_formaer_kline (exRights, price, time); };
    else if (source->getExRight() == CK_Data::backwardAdjusted)
        adjust = [this] (double price, std::int64_t time) { return mdlink::helper::to_latter_kline (exRights, price, time); };
    // The end is excluded. If the window were 100 bars, target 249 would use bars 150 to 249; near
    // the start std::max cuts the range at bar 0.
    chips.calculate (*source->getBars().share(), std::max (0, end - ChipDistribution::window), end, capital, adjust);
}

//==============================================================================
int CChipCalc::targetIndex() const
{
    if (source == nullptr)
        return -1;
    const int newest = source->getBarCount() - 1, mark = source->getMarkOffset();
    // The mark counts from the first visible bar: 100 plus 20 is bar 120, cut to the newest when
    // the cross-hair stands beyond it. Without bars the newest is -1, which callers take as none.
    return mark < 0 ? newest : std::min (newest, source->getFirstIndex() + mark);
}

double CChipCalc::targetClose() const
{
    const int target = targetIndex();
    return target < 0 ? 0.0 : source->getBars().at (FormulaBars::close, target);
}

juce::String CChipCalc::targetDateText() const
{
    constexpr int day = 5;
    const int target = targetIndex();
    if (target < 0)
        return {};
    // Series times are in seconds, juce::Time takes milliseconds.
    const juce::Time time (source->getTime (target) * 1000);
    return time.formatted (juce::String (source->getPeriod() < day ? L"%Y年%m月%d日 %H:%M" : L"%Y年%m月%d日"));
}

double CChipCalc::profitPercentAt (double price) const
{
    // The share is a fraction, so 0.25 becomes 25.
    return chips.profitShareAt (price == -1 ? targetClose() : price) * 100;
}

void CChipCalc::getAxisRange (double& top, double& bottom) const
{
    if (source != nullptr)
        source->getValueRange (top, bottom);
}
