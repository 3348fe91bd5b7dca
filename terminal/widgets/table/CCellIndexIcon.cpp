#include "widgets/table/CCellIndexIcon.h"

#include "widgets/looks/CImageMgr.h"

CCellIndexIcon::CCellIndexIcon()
{
    setInterceptsMouseClicks (false, false);
}

void CCellIndexIcon::setCellData (std::shared_ptr<CCellBase> data, int newRow, int columnIndex, bool repaintNow)
{
    BaseCellComponent::setCellData (std::move (data), newRow, columnIndex, repaintNow);
    if (cellData != nullptr)
        iconFlags = cellData->iconFlags;
}

void CCellIndexIcon::paint (juce::Graphics& g)
{
    static constexpr struct { int flag, imageId; } icons[] { { 4, 88 }, { 1, 86 }, { 2, 87 } };
    auto area = getLocalBounds().toFloat().reduced (5.0f, 0.0f);
    for (const auto& icon : icons)
    {
        std::vector<juce::Image> images;
        if ((iconFlags & icon.flag) == 0 || ! CImageMgr::getInstance()->getImages (icon.imageId, images)
            || images.empty())
            continue;
        g.drawImage (images[0], area.removeFromLeft ((float) images[0].getWidth()),
                     juce::RectanglePlacement::centred | juce::RectanglePlacement::doNotResize);
        area.removeFromLeft (3.0f);
    }
}
