#include "widgets/looks/CLookAndFeelMgr.h"

#include "settings/ReadJson.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/FrameworkTexts.h"
#include "widgets/looks/LookAndFeel_S1.h"
#include "widgets/looks/LookAndFeel_S2.h"

JUCE_IMPLEMENT_SINGLETON (CLookAndFeelMgr)

static const char* const styleFile = "UserCustom/systemStyle.json";
static const juce::Identifier styleKey ("systemStyle");

static juce::var readJson (const char* name)
{
    const auto path = sys::programFile (name);
    const auto text = sys::readFile (path);
    if (! text)
        return {};
    const auto json = parseJson (juce::String::fromUTF8 (text->data(), int (text->size())));
    if (! json.isObject())
        sys::setAside (path);
    return json;
}

CLookAndFeelMgr::CLookAndFeelMgr()
{
    useChineseFrameworkTexts();
    looks.add (new LookAndFeel_S1());
    looks.add (new LookAndFeel_S2());
    if (const auto colours = readJson ("FormulaColorSet.json"); colours.getDynamicObject() != nullptr)
        formulaColours = colours.getDynamicObject()->getProperties();
    const int chosen = readJson (styleFile).getProperty (styleKey, 0);
    applyStyle (juce::isPositiveAndBelow (chosen, looks.size()) ? chosen : 0);
}

CLookAndFeelMgr::~CLookAndFeelMgr()
{
    auto* style = new juce::DynamicObject();
    style->setProperty (styleKey, styleIndex);
    const auto path = sys::programFile (styleFile);
    std::error_code ignored;
    sys::fs::create_directories (path.parent_path(), ignored);
    if (! sys::replaceFile (path, juce::JSON::toString (juce::var (style)).toStdString()))
        sys::logError ("theme not saved: " + path.string());

    juce::LookAndFeel::setDefaultLookAndFeel (nullptr);
    clearSingletonInstance();
}

void CLookAndFeelMgr::applyStyle (int index)
{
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
    if (styleIndex > 0)
        if (const auto* row = formulaColours[juce::String::toHexString (rgb & 0xffffff).paddedLeft ('0', 6).toUpperCase()].getArray())
            if (styleIndex <= row->size())
                return opaque (row->getReference (styleIndex - 1).toString().getHexValue32());
    return opaque (rgb);
}
