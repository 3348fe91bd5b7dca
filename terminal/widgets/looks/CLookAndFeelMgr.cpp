/*
 * Creates both themes, reads the chosen one from the style file and puts it in force together with
 * its picture folder. Until destruction it also translates formula colours from the dark theme to
 * the current one. The destructor stores the index if the file holds another, then withdraws the
 * default look.
 */
#include "widgets/looks/CLookAndFeelMgr.h"

#include "settings/JsonFile.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/FrameworkTexts.h"
#include "widgets/looks/LookAndFeel_S1.h"
#include "widgets/looks/LookAndFeel_S2.h"

static const char* const styleFile = "UserCustom/systemStyle.json";
static const juce::Identifier styleKey ("systemStyle");

CLookAndFeelMgr::CLookAndFeelMgr()
{
    useChineseFrameworkTexts();
    // The order fixes the style index: getDarkLook and the stored number rely on dark being 0.
    looks.add (new LookAndFeel_S1());
    looks.add (new LookAndFeel_S2());
    if (const auto colours = readJsonObject (sys::programFile ("FormulaColorSet.json")); colours.isObject())
        formulaColours = colours.getDynamicObject()->getProperties();
    const int chosen = readJsonObject (sys::programFile (styleFile)).getProperty (styleKey, 0);
    applyStyle (juce::isPositiveAndBelow (chosen, looks.size()) ? chosen : 0);
}

CLookAndFeelMgr::~CLookAndFeelMgr()
{
    const auto path = sys::programFile (styleFile);
    const auto style = readJsonObject (path);
    // A missing key reads as -1, which matches no style, so it is added. Without a readable file
    // nothing is written.
    if (style.isObject() && int (style.getProperty (styleKey, -1)) != styleIndex)
    {
        style.getDynamicObject()->setProperty (styleKey, styleIndex);
        writeJsonObject (path, style);
    }

    // The framework must let go of the look before the array deletes it.
    juce::LookAndFeel::setDefaultLookAndFeel (nullptr);
}

void CLookAndFeelMgr::applyStyle (int index)
{
    // Set first, because getCurrentImageFolder reads it.
    styleIndex = index;
    CImageMgr::getInstance()->loadImageTable (getCurrentImageFolder());
    juce::LookAndFeel::setDefaultLookAndFeel (looks[index]);
}

juce::String CLookAndFeelMgr::getCurrentImageFolder() const
{
    auto* look = dynamic_cast<LookAndFeelBase*> (looks[styleIndex]);
    return look != nullptr ? look->getImagePath() : juce::String();
}

juce::Colour CLookAndFeelMgr::mapFormulaColour (int rgb) const
{
    const auto opaque = [] (int value) { return juce::Colour (0xff000000u | juce::uint32 (value & 0xffffff)); };
    // The light theme, 1, reads entry 0 of a row. Keys are six upper-case digits: 0xff00 is looked
    // up as "00FF00". A colour without a row stays as it is.
    if (styleIndex > 0)
        if (const auto* row = formulaColours[juce::String::toHexString (rgb & 0xffffff).paddedLeft ('0', 6).toUpperCase()].getArray())
            if (styleIndex <= row->size())
                return opaque (row->getReference (styleIndex - 1).toString().getHexValue32());
    return opaque (rgb);
}
