/*
 * Draws lines of text by copying letters that were painted once into small images. draw() lays the
 * line out, finds the pixels behind the Graphics and asks find() for each visible letter; find()
 * paints a missing one and keeps its bytes by colour, character and place within a pixel. Where
 * the pixels can't be used, the framework draws the line itself.
 */
#include "widgets/table/KeptLetters.h"

#include <cmath>

#include "widgets/curve/PaintTarget.h"

static constexpr size_t mostLetters = 4000;

const KeptLetters::Letter& KeptLetters::find (const juce::PositionedGlyph& glyph, int step, juce::Colour colour)
{
    // Clearing ends the references handed out before, so a caller must be done with one letter
    // before it asks for the next, as draw() is.
    if (letters.size() >= mostLetters)
        letters.clear();
    // The colour fills the upper 32 bits; character times 8 plus step fits below, so "A" at step 3
    // gives 65 * 8 + 3 = 523 there.
    const auto [place, isNew] = letters.try_emplace ((juce::uint64 (colour.getARGB()) << 32) + juce::uint64 (glyph.getCharacter()) * steps + juce::uint64 (step));
    auto& letter = place->second;
    if (! isNew)
        return letter;

    // For a font 18 high the image is 36 by 36, with the letter's left edge near x 9 and its
    // baseline at y 27, which leaves room for ink outside its own box.
    const int size = int (makeFont().getHeight() * 2), margin = size / 4, base = size - margin;
    juce::Image image (juce::Image::ARGB, size, size, true);
    {
        juce::Graphics g (image);
        g.setColour (colour);
        glyph.draw (g, juce::AffineTransform::translation (float (margin) + (float (step) + 0.5f) / steps - glyph.getLeft(), float (base) - glyph.getBaselineY()));
    }
    const juce::Image::BitmapData pixels (image, juce::Image::BitmapData::readOnly);
    const auto at = [&] (int x, int y) { return reinterpret_cast<const juce::PixelARGB*> (pixels.getPixelPointer (x, y)); };
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            if (at (x, y)->getAlpha() > 0)
                letter.ink = letter.ink.getUnion ({ x, y, 1, 1 });
    for (int y = letter.ink.getY(); y < letter.ink.getBottom(); ++y)
        for (int x = letter.ink.getX(); x < letter.ink.getRight(); ++x)
        {
            const auto* four = pixels.getPixelPointer (x, y);
            letter.added.insert (letter.added.end(), four, four + 4);
            // The alpha is repeated for all four bytes, so draw() can blend byte by byte.
            letter.covered.insert (letter.covered.end(), 4, at (x, y)->getAlpha());
        }
    letter.ink.translate (-margin, -base);
    return letter;
}

void KeptLetters::draw (juce::Graphics& g, const juce::String& text, juce::Rectangle<int> area, int justification)
{
    const auto place = area.toFloat();
    const juce::ScopeGuard clear { [this] { line.clear(); } };
    line.addCurtailedLineOfText (makeFont(), text, 0.0f, 0.0f, place.getWidth(), true);
    line.justifyGlyphs (0, line.getNumGlyphs(), place.getX(), place.getY(), place.getWidth(), place.getHeight(), justification);
    const auto target = PaintTarget::of (g);
    if (! target || target->image.getFormat() != juce::Image::ARGB)
        return line.draw (g);

    auto image = target->image;
    juce::Image::BitmapData pixels (image, juce::Image::BitmapData::readWrite);
    for (const auto& glyph : line)
    {
        if (glyph.isWhitespace())
            continue;
        // A left edge at 12.4 gives column 12 and step 3. Unlike a cast, floor() keeps the
        // fraction positive left of 0: -0.25 gives column -1 and step 6.
        const float left = glyph.getLeft() + float (target->origin.x), column = std::floor (left);
        const auto& letter = find (glyph, int ((left - column) * steps), target->colour);
        const auto ink = letter.ink.translated (int (column), juce::roundToInt (glyph.getBaselineY() + float (target->origin.y)));
        for (const auto& clip : target->clip)
        {
            const auto seen = clip.getIntersection (ink);
            for (int y = seen.getY(); y < seen.getBottom(); ++y)
            {
                auto* __restrict to = pixels.getPixelPointer (seen.getX(), y);
                const auto from = size_t ((y - ink.getY()) * ink.getWidth() + seen.getX() - ink.getX()) * 4;
                const auto* __restrict added = letter.added.data() + from;
                const auto* __restrict covered = letter.covered.data() + from;
                // The added bytes already contain their alpha: white at alpha 128 over 100 gives
                // 128 + (100 * 128 >> 8) = 178. An added byte is no larger than its alpha, so the
                // sum stays within 255.
                for (int i = 0, count = seen.getWidth() * 4; i < count; ++i)
                    to[i] = juce::uint8 (added[i] + ((to[i] * (256 - covered[i])) >> 8));
            }
        }
    }
}
