#include "pages/drawing/layer/LinePicture.h"

#include "widgets/curve/PaintTarget.h"

void LinePicture::make (juce::Rectangle<int> bounds, const std::function<void (juce::Graphics&)>& paintLines)
{
    picture = juce::Image (juce::Image::ARGB, bounds.getWidth(), bounds.getHeight(), true, juce::SoftwareImageType());
    {
        juce::Graphics own (picture);
        paintLines (own);
    }

    runs.clear();
    const juce::Image::BitmapData pixels (picture, juce::Image::BitmapData::readOnly);

    for (int y = 0; y < picture.getHeight(); ++y)
    {
        const auto* row = reinterpret_cast<const juce::uint32*> (pixels.getLinePointer (y));
        for (int x = 0; x < picture.getWidth(); ++x)
            if (row[x] != 0)
            {
                const int start = x;
                while (x < picture.getWidth() && row[x] != 0)
                    ++x;
                runs.push_back ({ start, y, x - start });
            }
    }
}

template <class Pixel, class Runs>
static void blend (const juce::Image& picture, const Runs& runs, PaintTarget& target)
{
    const juce::Image::BitmapData from (picture, juce::Image::BitmapData::readOnly);
    juce::Image::BitmapData to (target.image, juce::Image::BitmapData::readWrite);

    for (const auto& area : target.clip)
    {
        const auto clip = area.getIntersection (target.image.getBounds()) - target.origin;

        for (const auto& run : runs)
            if (run.y >= clip.getY() && run.y < clip.getBottom())
                for (int x = std::max (run.x, clip.getX()); x < std::min (run.x + run.length, clip.getRight()); ++x)
                    reinterpret_cast<Pixel*> (to.getPixelPointer (x + target.origin.x, run.y + target.origin.y))
                        ->blend (*reinterpret_cast<const juce::PixelARGB*> (from.getPixelPointer (x, run.y)));
    }
}

void LinePicture::paint (juce::Graphics& g, juce::Rectangle<int> bounds, const std::function<void (juce::Graphics&)>& paintLines)
{
    auto target = PaintTarget::of (g);
    const auto format = target ? target->image.getFormat() : juce::Image::UnknownFormat;

    if (state == changed || bounds.isEmpty() || (format != juce::Image::ARGB && format != juce::Image::RGB))
    {
        state = paintedOnce;
        return paintLines (g);
    }

    if (state != kept || picture.getBounds() != bounds)
        make (bounds, paintLines);

    state = kept;
    format == juce::Image::ARGB ? blend<juce::PixelARGB> (picture, runs, *target) : blend<juce::PixelRGB> (picture, runs, *target);
}
