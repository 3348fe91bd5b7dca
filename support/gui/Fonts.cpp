#include "sys/gui/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "sys/Files.h"

namespace sys::gui {

// Draws upright text with the font's own hints: at 12 to 16 pixels the framework's plain outlines blur every horizontal
// stroke. Widths, and all that is turned or stretched, stay with the plain face.
class CrispTypeface final : public juce::Typeface
{
public:
    CrispTypeface (Ptr plainFace, const juce::File& file) : Typeface (plainFace->getName(), plainFace->getStyle()), plain (plainFace)
    {
        if (FT_Init_FreeType (&library) != 0 || FT_New_Face (library, file.getFullPathName().toRawUTF8(), 0, &face) != 0)
            face = nullptr;
    }

    ~CrispTypeface() override
    {
        if (library != nullptr)
            FT_Done_FreeType (library);                 // takes its faces along
    }

    bool isReadable() const                             { return face != nullptr; }
    float getAscent() const override                    { return plain->getAscent(); }
    float getDescent() const override                   { return plain->getDescent(); }
    float getHeightToPointsFactor() const override      { return plain->getHeightToPointsFactor(); }
    float getStringWidth (const juce::String& text) override   { return plain->getStringWidth (text); }
    bool getOutlineForGlyph (int glyph, juce::Path& path) override   { return plain->getOutlineForGlyph (glyph, path); }

    void getGlyphPositions (const juce::String& text, juce::Array<int>& glyphs, juce::Array<float>& offsets) override
    {
        plain->getGlyphPositions (text, glyphs, offsets);
    }

    juce::EdgeTable* getEdgeTableForGlyph (int glyph, const juce::AffineTransform& transform, float height) override
    {
        juce::Path path;
        if (transform != juce::AffineTransform::scale (height) || ! hintedOutline (glyph, height, path))
            return plain->getEdgeTableForGlyph (glyph, transform, height);
        return path.isEmpty() ? nullptr
                              : new juce::EdgeTable (path.getBounds().getSmallestIntegerContainer().expanded (1, 0), path, {});
    }

private:
    // Glyph numbers of the framework's faces are character codes.
    bool hintedOutline (int character, float height, juce::Path& path)
    {
        if (face == nullptr || FT_Get_Char_Index (face, FT_ULong (character)) == 0)
            return false;
        const auto pixels = height * float (face->units_per_EM) / float (face->ascender - face->descender);
        if (FT_Set_Char_Size (face, 0, juce::roundToInt (pixels * 64.0f), 72, 72) != 0
            || FT_Load_Char (face, FT_ULong (character), FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0
            || face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
            return false;

        struct Pen
        {
            static juce::Point<float> at (const FT_Vector* v)   { return { float (v->x) / 64.0f, float (v->y) / -64.0f }; }
            static juce::Path& path (void* p)                   { return *static_cast<juce::Path*> (p); }
        };
        const FT_Outline_Funcs pen {
            [] (const FT_Vector* to, void* p) { Pen::path (p).closeSubPath(); Pen::path (p).startNewSubPath (Pen::at (to)); return 0; },
            [] (const FT_Vector* to, void* p) { Pen::path (p).lineTo (Pen::at (to)); return 0; },
            [] (const FT_Vector* a, const FT_Vector* to, void* p) { Pen::path (p).quadraticTo (Pen::at (a), Pen::at (to)); return 0; },
            [] (const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* p)
                { Pen::path (p).cubicTo (Pen::at (a), Pen::at (b), Pen::at (to)); return 0; },
            0, 0 };
        if (FT_Outline_Decompose (&face->glyph->outline, &pen, &path) != 0)
            return false;
        path.closeSubPath();
        return true;
    }

    Ptr plain;
    FT_Library library = nullptr;
    FT_Face face = nullptr;
};

static juce::Typeface::Ptr load (const char* family, const char* style, const char* file)
{
    const juce::File folder (programFile ("res/fonts").string());
    if (folder.isDirectory())                           // else the framework opens every font of the system
        setenv ("JUCE_FONT_PATH", folder.getFullPathName().toRawUTF8(), 1);
    juce::Typeface::Ptr plain = juce::Typeface::createSystemTypefaceFor (juce::Font (family, style, 14.0f));
    auto* face = new CrispTypeface (plain, folder.getChildFile (file));
    if (! face->isReadable())                           // the framework would look for its letters without end
    {
        std::fprintf (stderr, "%s cannot be read: please install the program again.\n", folder.getChildFile (file).getFullPathName().toRawUTF8());
        std::_Exit (1);
    }
    return face;
}

juce::Typeface::Ptr typefaceFor (const juce::Font& font)
{
    // Held until the framework ends: a face may not outlive it.
    struct Faces : juce::DeletedAtShutdown
    {
        ~Faces() override  { current() = nullptr; }
        static Faces*& current()  { static Faces* faces = nullptr; return faces; }

        juce::Typeface::Ptr regular = load ("Noto Sans CJK SC", "Regular", "regular.otf"),
                            bold = load ("Noto Sans CJK SC", "Bold", "bold.otf"), mono;
    };
    auto*& faces = Faces::current();
    if (faces == nullptr)
        faces = new Faces;

    const auto& name = font.getTypefaceName();
    if (name == "SimSun" || name == juce::Font::getDefaultMonospacedFontName())     // the code editor counts on equal widths
    {
        if (faces->mono == nullptr)
            faces->mono = load ("Noto Sans Mono CJK SC", "Regular", "mono.otf");
        return faces->mono;
    }
    return font.isBold() ? faces->bold : faces->regular;
}

static bool isChinese (juce::juce_wchar c)      { return c >= 0x2e80; }

static bool mayBreakBetween (juce::juce_wchar before, juce::juce_wchar after)
{
    static const auto neverFirst = juce::String::fromUTF8 ("，。、；：？！）】》”’％,.;:?!)]}%");
    static const auto neverLast = juce::String::fromUTF8 ("（【《“‘([{");
    if (neverFirst.containsChar (after) || neverLast.containsChar (before) || after == ' ')
        return false;
    return before == ' ' || isChinese (before) || isChinese (after);
}

juce::AttributedString wrapChinese (const juce::AttributedString& text, float width)
{
    juce::AttributedString wrapped (text);
    wrapped.clear();

    const auto characters = text.getText().toUTF32();
    const int length = text.getText().length();
    juce::Array<int> breaks;                            // a line feed goes before these characters
    int lineStart = 0, lastChance = 0, attribute = 0;
    float used = 0, usedAtChance = 0;
    for (int i = 0; i < length; ++i)
    {
        const auto c = characters[i];
        if (c == '\n')
        {
            lineStart = lastChance = i + 1;
            used = 0;
            continue;
        }
        while (attribute + 1 < text.getNumAttributes() && text.getAttribute (attribute).range.getEnd() <= i)
            ++attribute;
        if (i > lineStart && mayBreakBetween (characters[i - 1], c))
        {
            lastChance = i;
            usedAtChance = used;
        }
        const auto advance = text.getAttribute (attribute).font.getStringWidthFloat (juce::String::charToString (c));
        if (used + advance > width && c != ' ' && lastChance > lineStart)
        {
            breaks.add (lastChance);
            lineStart = lastChance;
            used -= usedAtChance;
        }
        used += advance;
    }

    int next = 0;
    for (int i = 0; i < text.getNumAttributes(); ++i)
    {
        const auto& part = text.getAttribute (i);
        juce::String lines;
        int from = part.range.getStart();
        for (; next < breaks.size() && breaks[next] < part.range.getEnd(); from = breaks[next++])
            lines << text.getText().substring (from, breaks[next]) << "\n";
        wrapped.append (lines + text.getText().substring (from, part.range.getEnd()), part.font, part.colour);
    }
    return wrapped;
}

}
