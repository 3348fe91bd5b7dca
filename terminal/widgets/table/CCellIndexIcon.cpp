/*
 * Copies the icon flags out of the cell's data and paints one picture for each flag set, from left
 * to right.
 */
#include "widgets/table/CCellIndexIcon.h"

#include "widgets/looks/CImageMgr.h"

CCellIndexIcon::CCellIndexIcon()
{
    setInterceptsMouseClicks (false, false);
}

void CCellIndexIcon::setCellData (std::shared_ptr<CCellBase> data, int newRow, int columnIndex, bool repaintNow)
{
    // The base call takes over the pointer, so the data must be read from cellData afterwards.
    BaseCellComponent::setCellData (std::move (data), newRow, columnIndex, repaintNow);
    if (cellData != nullptr)
        iconFlags = cellData->iconFlags;
}

void CCellIndexIcon::paint (juce::Graphics& g)
{
    // The order here is the order on screen: flags of 5 show the picture of 4 first, then that of
    // 1.
    static constexpr struct { int flag; pictures::Id picture; } icons[] {
        { 4, pictures::hotFire }, { 1, pictures::hotFlag }, { 2, pictures::hotLightning } };
    auto area = getLocalBounds().toFloat().reduced (5.0f, 0.0f);
    for (const auto& icon : icons)
    {
        std::vector<juce::Image> images;
        // A picture that can't be had takes no room, and the next one moves up.
        if ((iconFlags & icon.flag) == 0 || ! CImageMgr::getInstance()->getImages (icon.picture, images)
            || images.empty())
            continue;
        g.drawImage (images[0], area.removeFromLeft ((float) images[0].getWidth()),
                     juce::RectanglePlacement::centred | juce::RectanglePlacement::doNotResize);
        // With pictures 16 wide, the first starts at 5 and the second at 24.
        area.removeFromLeft (3.0f);
    }
}
