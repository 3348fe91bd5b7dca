// Before a window is painted the framework clears its picture, pixel by pixel: a sixth of the time that a scrolled list takes. The
// linker lets it call this instead, which does the same row by row.

#include <algorithm>

#include <juce_graphics/juce_graphics.h>

#define CLEAR _ZN4juce5Image5clearERKNS_9RectangleIiEENS_6ColourE
#define JOIN2(a, b) a##b
#define JOIN(a, b) JOIN2 (a, b)

extern "C" void JOIN (__real_, CLEAR) (juce::Image*, const juce::Rectangle<int>&, juce::Colour);

extern "C" void JOIN (__wrap_, CLEAR) (juce::Image* image, const juce::Rectangle<int>& wanted, juce::Colour colour)
{
    const auto area = wanted.getIntersection (image->getBounds());
    if (image->getFormat() != juce::Image::ARGB || area.isEmpty())
        return JOIN (__real_, CLEAR) (image, wanted, colour);
    const juce::Image::BitmapData pixels (*image, area.getX(), area.getY(), area.getWidth(), area.getHeight(), juce::Image::BitmapData::writeOnly);
    for (int y = 0; y < area.getHeight(); ++y)
        std::fill_n (reinterpret_cast<juce::uint32*> (pixels.getLinePointer (y)), area.getWidth(), colour.getPixelARGB().getNativeARGB());
}
