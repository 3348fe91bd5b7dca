/*
 * Serves a component's painting from an ARGB image of it. The invalidate calls only gather stale
 * areas; the next paint from the picture draws those anew into the image, clears the list and puts
 * the image on the window, by copying rows of bytes where both pixel layouts agree and by drawing
 * the image otherwise.
 */
#include "widgets/curve/KeptPicture.h"

#include <cstring>

#include "widgets/curve/PaintTarget.h"

bool KeptPicture::invalidateAll()
{
    stale = owner.getLocalBounds();
    return true;
}

bool KeptPicture::invalidate (const juce::Rectangle<int>& area)
{
    stale.add (area);
    return true;
}

// As the picture stands in the window's memory already; false: the window needs it drawn.
static bool copyInto (juce::Graphics& g, const juce::Image& image)
{
    const auto target = PaintTarget::of (g);
    if (! target || target->image.getFormat() != image.getFormat())
        return false;
    auto window = target->image;
    const juce::Image::BitmapData from (image, juce::Image::BitmapData::readOnly);
    juce::Image::BitmapData to (window, juce::Image::BitmapData::readWrite);
    if (from.pixelStride != to.pixelStride)
        return false;

    const auto place = (image.getBounds() + target->origin).getIntersection (window.getBounds());
    for (const auto& one : target->clip)
    {
        const auto area = one.getIntersection (place);
        for (int y = area.getY(); y < area.getBottom(); ++y)
            std::memcpy (to.getPixelPointer (area.getX(), y), from.getPixelPointer (area.getX() - target->origin.x, y - target->origin.y),
                         size_t (area.getWidth() * from.pixelStride));
    }
    return true;
}

void KeptPicture::paint (juce::Graphics& g)
{
    // The picture is kept at one image pixel for each unit and at full opacity, so other cases
    // paint the component itself. The stale list stays as it is for a later paint from the
    // picture.
    if (g.getInternalContext().getPhysicalPixelScaleFactor() != 1.0f || owner.getAlpha() < 1.0f)
    {
        owner.paintEntireComponent (g, true);
        return;
    }
    if (image.isNull() || image.getBounds() != owner.getLocalBounds())
    {
        // The new image is not cleared, so all of it has to be marked stale before it is shown.
        image = juce::Image (juce::Image::ARGB, juce::jmax (1, owner.getWidth()), juce::jmax (1, owner.getHeight()), false);
        stale = owner.getLocalBounds();
    }
    if (! stale.isEmpty())
    {
        juce::Graphics part (image);
        if (part.reduceClipRegion (stale))
            owner.paintEntireComponent (part, true);
        stale.clear();
    }
    if (! copyInto (g, image))
    {
        g.setOpacity (1.0f);
        g.drawImageAt (image, 0, 0);
    }
}
