#include "pages/backtest/CStrategyHisTableHeadLookAndFeel.h"

#include "pages/backtest/CStrategyHistoryTrans.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

static juce::Image firstImage (pictures::Id id)
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (id, images);
    return images.empty() ? juce::Image() : images.front();
}

CStrategyHisTableHeadLookAndFeel::CStrategyHisTableHeadLookAndFeel()
    : sortedUp (firstImage (pictures::arrowUseDown)), sortedDown (firstImage (pictures::arrowUseUp)), sortable (firstImage (pictures::arrowUnuseDown))
{
}

void CStrategyHisTableHeadLookAndFeel::drawTableHeaderBackground (juce::Graphics& g, juce::TableHeaderComponent&)
{
    g.fillAll (CStrategyHistoryTrans::ground);
}

void CStrategyHisTableHeadLookAndFeel::drawTableHeaderColumn (juce::Graphics& g, juce::TableHeaderComponent& header, const juce::String& name,
                                                              int columnId, int width, int height, bool, bool, int flags)
{
    using Header = juce::TableHeaderComponent;
    CStrategyHistoryTrans::paintGrid (g, width, height);
    auto area = juce::Rectangle<int> (width, height).reduced (4, 0);

    if ((flags & (Header::sortable | Header::sortedForwards | Header::sortedBackwards)) != 0)
    {
        const auto& arrow = (flags & Header::sortedForwards) != 0 ? sortedUp : (flags & Header::sortedBackwards) != 0 ? sortedDown : sortable;
        g.drawImageAt (arrow, width - 15, (height - arrow.getHeight()) / 2);
        area.removeFromRight (15);
    }

    g.setColour (header.findColour (Header::textColourId));
    g.setFont (makeYaHeiFont (18.0f));
    g.drawFittedText (name, area, CStrategyHistoryTrans::justificationOf (columnId), 1);
}
