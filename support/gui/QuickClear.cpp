// Before a window is painted the framework clears its picture, pixel by pixel: an eighth of the time that a scrolled list takes. The
// linker gives it a function that does the same row by row.

#include <algorithm>

#include <juce_graphics/juce_graphics.h>

#define IMAGE_CLEAR "_ZN4juce5Image5clearERKNS_9RectangleIiEENS_6ColourE"

void clearByPixels (juce::Image*, const juce::Rectangle<int>&, juce::Colour) asm ("__real_" IMAGE_CLEAR);
void clearByRows (juce::Image*, const juce::Rectangle<int>&, juce::Colour) asm ("__wrap_" IMAGE_CLEAR);

void clearByRows (juce::Image* image, const juce::Rectangle<int>& wanted, juce::Colour colour)
{
    const auto area = wanted.getIntersection (image->getBounds());
    if (image->getFormat() != juce::Image::ARGB || area.isEmpty())
        return clearByPixels (image, wanted, colour);
    const juce::Image::BitmapData pixels (*image, area.getX(), area.getY(), area.getWidth(), area.getHeight(), juce::Image::BitmapData::writeOnly);
    for (int y = 0; y < area.getHeight(); ++y)
        std::fill_n (reinterpret_cast<juce::uint32*> (pixels.getLinePointer (y)), area.getWidth(), colour.getPixelARGB().getNativeARGB());
}
