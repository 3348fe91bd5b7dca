#include "pages/drawing/layer/LinePicture.h"

void LinePicture::paint (juce::Graphics& g, juce::Rectangle<int> bounds, const std::function<void (juce::Graphics&)>& paintLines)
{
    if (bounds.isEmpty())
        return;

    if (g.getInternalContext().getPhysicalPixelScaleFactor() != 1.0f)
        return paintLines (g);                                  // it would be blurred

    if (! isReady)
    {
        if (picture.getBounds() == bounds)
            for (const auto& part : used)
                picture.clear (part);
        else
            picture = juce::Image (juce::Image::ARGB, bounds.getWidth(), bounds.getHeight(), true);

        {
            juce::Graphics own (picture);
            paintLines (own);
        }
        findUsed();
        isReady = true;
    }

    const auto clip = g.getClipBounds();
    g.setOpacity (1.0f);
    for (const auto& part : used)
        if (part.intersects (clip))
            g.drawImageAt (picture.getClippedImage (part), part.getX(), part.getY());
}

// Strips of a few rows: lines that run slantwise leave most of them empty but for a short piece.
void LinePicture::findUsed()
{
    constexpr int width = 32, height = 16;
    used.clear();
    const juce::Image::BitmapData pixels (picture, juce::Image::BitmapData::readOnly);

    for (int y = 0; y < picture.getHeight(); y += height)
    {
        const int bottom = std::min (y + height, picture.getHeight());
        for (int x = 0; x < picture.getWidth(); x += width)
        {
            const int right = std::min (x + width, picture.getWidth());
            bool isUsed = false;
            for (int row = y; row < bottom && ! isUsed; ++row)
            {
                juce::uint32 any = 0;
                const auto* pixel = reinterpret_cast<const juce::uint32*> (pixels.getLinePointer (row));
                for (int column = x; column < right; ++column)
                    any |= pixel[column];
                isUsed = any != 0;
            }
            if (! isUsed)
                continue;
            if (! used.empty() && used.back().getY() == y && used.back().getRight() == x)
                used.back().setRight (right);
            else
                used.push_back ({ x, y, right - x, bottom - y });
        }
    }
}
