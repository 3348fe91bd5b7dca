#include "widgets/curve/ChartLine.h"

#include <algorithm>
#include <cmath>

#include <emmintrin.h>

#include "widgets/curve/PaintTarget.h"

namespace {

constexpr int stripWidth = 16;                       // columns computed at a time: most lines cross few rows of them
constexpr float visible = 0.004f;                    // share of a pixel below which nobody sees it

bool isPoint (const juce::Point<float>& p)           { return p.y > noChartPoint; }

void strokeAsPath (juce::Graphics& g, const std::vector<juce::Point<float>>& points, juce::Colour colour, float thickness)
{
    juce::Path path;
    for (size_t i = 0; i < points.size(); ++i)
        if (isPoint (points[i]))
            i > 0 && isPoint (points[i - 1]) ? path.lineTo (points[i]) : path.startNewSubPath (points[i]);
    g.setColour (colour);
    g.strokePath (path, juce::PathStrokeType (thickness));
}

// Four pixels side by side, each by its share of the colour.
void blendFour (juce::uint8* pixels, __m128 shares, juce::PixelARGB colour)
{
    const __m128i zero = _mm_setzero_si128(), source = _mm_unpacklo_epi8 (_mm_set1_epi32 (int (colour.getNativeARGB())), zero);
    const __m128i part = _mm_cvtps_epi32 (_mm_mul_ps (_mm_min_ps (shares, _mm_set1_ps (1.0f)), _mm_set1_ps (255.0f)));
    const __m128i four = _mm_packs_epi32 (part, part), pairs = _mm_unpacklo_epi16 (four, four);
    const __m128i alpha = _mm_set1_epi16 (short (colour.getAlpha() + 1));
    const auto mix = [&] (__m128i below, __m128i a)
    {
        const __m128i rest = _mm_sub_epi16 (_mm_set1_epi16 (256), _mm_srli_epi16 (_mm_mullo_epi16 (a, alpha), 8));
        const __m128i full = _mm_add_epi16 (a, _mm_srli_epi16 (a, 7));           // 255 counts as the whole
        return _mm_srli_epi16 (_mm_add_epi16 (_mm_mullo_epi16 (below, rest), _mm_mullo_epi16 (source, full)), 8);
    };
    const __m128i below = _mm_loadu_si128 (reinterpret_cast<const __m128i*> (pixels));
    _mm_storeu_si128 (reinterpret_cast<__m128i*> (pixels), _mm_packus_epi16 (mix (_mm_unpacklo_epi8 (below, zero), _mm_unpacklo_epi32 (pairs, pairs)),
                                                                             mix (_mm_unpackhi_epi8 (below, zero), _mm_unpackhi_epi32 (pairs, pairs))));
}

// How much of each pixel of a strip the line covers, 0 to 1.
class Cover
{
public:
    Cover (int left, juce::Range<int> r, float lineReach)
        : x (left), rows (r), reach (lineReach), touched (r.getEnd(), r.getStart()), distances (size_t (r.getLength() * stripWidth), far) {}

    // For every pixel the nearest segment counts: where two of them meet, none covers it twice.
    void add (juce::Point<float> a, juce::Point<float> b)
    {
        const auto d = b - a;
        const float length = d.x * d.x + d.y * d.y, k = length > 0 ? 1.0f / length : 0.0f;
        const auto firstPixel = [this] (float v) { return int (v - reach + 0.5f); };       // whose middle is within reach
        const auto pastPixel = [this] (float v) { return int (v + reach + 0.5f); };
        const int from = std::max (0, firstPixel (a.x) - x), to = std::min (stripWidth, pastPixel (b.x) - x);
        const int top = std::max (rows.getStart(), firstPixel (std::min (a.y, b.y)));
        const int bottom = std::min (rows.getEnd(), pastPixel (std::max (a.y, b.y)));
        if (from >= to || top >= bottom)
            return;
        touched = { std::min (touched.first, top), std::max (touched.second, bottom) };

        const __m128 zero = _mm_setzero_ps(), one = _mm_set1_ps (1.0f), part = _mm_set1_ps (k), dx = _mm_set1_ps (d.x), dy = _mm_set1_ps (d.y), start = _mm_set1_ps (a.y);
        for (int column = from & ~3; column < to; column += 4)          // always the same fours: what was just stored is there at once
        {
            const float q = float (x + column) + 0.5f - a.x;
            const __m128 px = _mm_setr_ps (q, q + 1, q + 2, q + 3), alongX = _mm_mul_ps (px, dx);
            float* four = distances.data() + (top - rows.getStart()) * stripWidth + column;
            __m128 middle = _mm_set1_ps (float (top) + 0.5f);
            for (int y = top; y < bottom; ++y, four += stripWidth, middle = _mm_add_ps (middle, one))
            {
                const __m128 py = _mm_sub_ps (middle, start);
                const __m128 along = _mm_mul_ps (_mm_add_ps (alongX, _mm_mul_ps (py, dy)), part);
                const __m128 t = _mm_min_ps (_mm_max_ps (along, zero), one);
                const __m128 ex = _mm_sub_ps (px, _mm_mul_ps (t, dx)), ey = _mm_sub_ps (py, _mm_mul_ps (t, dy));
                _mm_storeu_ps (four, _mm_min_ps (_mm_loadu_ps (four), _mm_add_ps (_mm_mul_ps (ex, ex), _mm_mul_ps (ey, ey))));
            }
        }
    }

    template <class Pixel> void blendInto (juce::Image::BitmapData& pixels, const juce::RectangleList<int>& clip, juce::PixelARGB colour)
    {
        for (const auto& area : clip)
        {
            const int left = std::max (x, area.getX()), right = std::min (x + stripWidth, area.getRight());
            for (int y = std::max (touched.first, area.getY()); y < std::min (touched.second, area.getBottom()); ++y)
            {
                const float* row = distances.data() + (y - rows.getStart()) * stripWidth;
                for (int four = 0; four < stripWidth; four += 4)
                {
                    const __m128 squares = _mm_loadu_ps (row + four);
                    if (_mm_movemask_ps (_mm_cmplt_ps (squares, _mm_set1_ps (reach * reach))) == 0)
                        continue;
                    const __m128 shares = _mm_max_ps (_mm_sub_ps (_mm_set1_ps (reach), _mm_sqrt_ps (squares)), _mm_setzero_ps());
                    if (_mm_movemask_ps (_mm_cmpgt_ps (shares, _mm_set1_ps (visible))) == 0)
                        continue;
                    if (std::is_same_v<Pixel, juce::PixelARGB> && x + four >= left && x + four + 4 <= right)
                    {
                        blendFour (pixels.getPixelPointer (x + four, y), shares, colour);
                        continue;
                    }
                    float each[4];
                    _mm_storeu_ps (each, shares);
                    for (int column = std::max (left, x + four); column < std::min (right, x + four + 4); ++column)
                        if (const float share = each[column - x - four]; share > visible)
                            reinterpret_cast<Pixel*> (pixels.getPixelPointer (column, y))->blend (colour, juce::uint32 (std::min (share, 1.0f) * 255.0f + 0.5f));
                }
            }
        }
    }

    void clear (int left)
    {
        if (touched.second > touched.first)
            std::fill (distances.begin() + (touched.first - rows.getStart()) * stripWidth, distances.begin() + (touched.second - rows.getStart()) * stripWidth, far);
        touched = { rows.getEnd(), rows.getStart() };
        x = left;
    }

private:
    static constexpr float far = 1e9f;

    int x;
    const juce::Range<int> rows;
    const float reach;                               // so far from its middle does the line touch pixels
    std::pair<int, int> touched;
    std::vector<float> distances;                    // squares, from the middles of the pixels to the nearest segment
};

}

void drawChartLine (juce::Graphics& g, const std::vector<juce::Point<float>>& points, juce::Colour colour, float thickness)
{
    const auto target = PaintTarget::of (g);
    if (! target || (target->image.getFormat() != juce::Image::ARGB && target->image.getFormat() != juce::Image::RGB))
        return strokeAsPath (g, points, colour, thickness);
    const auto area = target->clip.getBounds().getIntersection (target->image.getBounds());
    if (area.isEmpty())
        return;

    auto image = target->image;
    juce::Image::BitmapData pixels (image, juce::Image::BitmapData::readWrite);
    const auto origin = target->origin.toFloat();
    const float reach = thickness * 0.5f + 0.5f;
    const auto xOf = [&] (size_t i) { return points[i].x + origin.x; };

    // The first segment that reaches into a strip stays where it is: points come from left to right.
    Cover cover (area.getX(), area.getVerticalRange(), reach);
    size_t first = 0;
    for (int left = area.getX(); left < area.getRight(); left += stripWidth)
    {
        cover.clear (left);
        while (first + 1 < points.size() && xOf (first + 1) + reach < float (left))
            ++first;
        for (size_t i = first; i < points.size() && xOf (i) - reach < float (left + stripWidth); ++i)
        {
            if (! isPoint (points[i]))
                continue;
            const bool goesOn = i + 1 < points.size() && isPoint (points[i + 1]);
            if (goesOn || i == 0 || ! isPoint (points[i - 1]))   // a point alone is a dot
                cover.add (points[i] + origin, points[goesOn ? i + 1 : i] + origin);
        }
        if (target->image.getFormat() == juce::Image::ARGB)
            cover.blendInto<juce::PixelARGB> (pixels, target->clip, colour.getPixelARGB());
        else
            cover.blendInto<juce::PixelRGB> (pixels, target->clip, colour.getPixelARGB());
    }
}
