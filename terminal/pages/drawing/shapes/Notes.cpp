// Marks for rise and fall, and the text in a speech bubble.

#include "pages/drawing/shapes/Tool.h"

// `up` flips the heights only: 1 puts the tip 12 pixels above the point and the foot 6 below, -1
// the other way round.
static void addMark (Sketch& s, Figure& f, float up)
{
    const auto p = s.at (0);
    f.shape.startNewSubPath (p.x - 3.0f, p.y);
    for (const auto& [x, y] : { Point (-6, 0), Point (0, -12), Point (6, 0), Point (3, 0), Point (3, 6), Point (-3, 6) })
        f.shape.lineTo (p.x + x, p.y + y * up);
    f.shape.closeSubPath();
}

void draw::riseMark (Sketch& s, Figure& f)      { addMark (s, f, 1.0f); }

void draw::fallMark (Sketch& s, Figure& f)
{
    addMark (s, f, -1.0f);
    f.fill = juce::Colours::green;                              // whatever the line's colour
}

//======================================================================================================================

// Lines end where the text does, or at 400 pixels, in the middle of a word too.
NoteText::NoteText (const juce::Font& font, const juce::String& text)
{
    constexpr int mostCharacters = 511;
    constexpr float fullLine = 400.0f, margin = 10.0f;

    if (text.isEmpty())
        return;

    float current = 0, widest = 0;
    int count = 0;

    for (auto p = text.getCharPointer(); ! p.isEmpty() && count < mostCharacters; ++count)
    {
        const auto character = p.getAndAdvance();
        const bool isBreak = character == '\n' || character == '\r';

        // The width is tested before the next character is added, so a line may pass 400 by part
        // of one character. A break opens the new line and stays in it; drawNote trims it off.
        if (lines.empty() || isBreak || current >= fullLine)
            lines.push_back ({});
        lines.back() += juce::String::charToString (character);
        current = isBreak ? 0.0f : font.getStringWidthFloat (lines.back());
        widest = std::max (widest, current);
    }

    // The margin of 10 pays for the 5 pixels that drawNote takes off each side of the box.
    width = widest + margin;
    height = font.getHeight() * 1.1f * float (lines.size()) + margin;
}

void drawNote (Sketch& s, Figure& f, const Line_Data& data)
{
    if (s.count() < 2)
        return;

    const NoteText content (s.font, data.Text);
    const auto a = s.at (0), b = s.at (1);
    const float w = content.width, h = content.height;
    // y grows downwards, so here the pointer comes from below and the box rises from b.
    const bool isBelow = a.y > b.y;
    juce::Rectangle<float> box;
    std::vector<Point> corners;

    // The pointer stands on the box's edge when it comes from above or below, else on the side that it comes from.
    if (std::abs (b.x - a.x) < w / 2.0f)
    {
        const float far = isBelow ? b.y - h : b.y + h;
        box = { b.x - w / 2.0f, isBelow ? far : b.y, w, h };
        // The corners run round the box from one side of the pointer's foot to the other, leaving
        // a gap of 12 pixels around b.x that the path closes through a.
        corners = { { b.x - 6, b.y }, { box.getX(), b.y }, { box.getX(), far }, { box.getRight(), far }, { box.getRight(), b.y }, { b.x + 6, b.y } };
    }
    else
    {
        // The box extends away from a. Its near edge lies 6 pixels past b, so the pointer's foot
        // on the side is centred on b: with b.y = 100 and a below, it spans 94 to 106.
        const float near = isBelow ? b.y + 6 : b.y - 6, far = isBelow ? near - h : near + h, side = a.x > b.x ? b.x - w : b.x + w;
        // The side and the far edge may lie either way from b, and a rectangle needs its left and
        // top.
        box = { std::min (b.x, side), std::min (near, far), w, h };
        corners = { { b.x, near }, { side, near }, { side, far }, { b.x, far }, { b.x, isBelow ? b.y - 6 : b.y + 6 } };
    }

    f.shape.startNewSubPath (a);
    for (const auto& corner : corners)
        f.shape.lineTo (corner);
    f.shape.closeSubPath();
    f.fill = juce::Colour (data.backgroundColor);
    f.outlined = true;

    auto rows = box.reduced (5.0f);
    // The row height must match the factor 1.1 in NoteText, or the text no longer fits the box
    // measured there.
    for (const auto& line : content.lines)
        f.write (line.trimCharactersAtStart ("\r\n"), rows.removeFromTop (s.font.getHeight() * 1.1f));
}
