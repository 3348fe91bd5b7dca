#include <gtest/gtest.h>

#include "harness/Window.h"
#include "sys/gui/Fonts.h"

namespace {

struct Look : juce::LookAndFeel_V4
{
    juce::Typeface::Ptr getTypefaceForFont (const juce::Font& font) override  { return sys::gui::typefaceFor (font); }
};

struct Fonts : testing::Test
{
    Fonts()            { juce::LookAndFeel::setDefaultLookAndFeel (&look); }
    ~Fonts() override  { juce::LookAndFeel::setDefaultLookAndFeel (nullptr); }
    Look look;
};

juce::Image draw (const juce::String& text, const juce::Font& font, int width = 600)
{
    juce::Image image (juce::Image::ARGB, width, 40, true);
    juce::Graphics g (image);
    g.fillAll (juce::Colours::black);
    g.setColour (juce::Colours::white);
    g.setFont (font);
    g.drawText (text, image.getBounds(), juce::Justification::centredLeft, false);
    return image;
}

int inkedPixels (const juce::Image& image)
{
    int count = 0;
    for (int y = 0; y < image.getHeight(); ++y)
        for (int x = 0; x < image.getWidth(); ++x)
            count += image.getPixelAt (x, y).getBrightness() > 0.3f;
    return count;
}

}

TEST_F (Fonts, EveryNameShowsChineseAndBoldIsHeavier)
{
    const auto text = juce::String::fromUTF8 ("平安银行 SZ000001 涨幅 3.52% 成交额 12.6亿");
    for (const float height : { 12.0f, 14.0f, 16.0f, 20.0f })
        for (const auto* name : { "微软雅黑", "Arial", "SimSun" })
        {
            const juce::Font font (juce::String::fromUTF8 (name), height, juce::Font::plain);
            const auto image = draw (text, font);
            test::keepPicture (image, "text-" + juce::String (height) + "-" + juce::String::fromUTF8 (name));
            EXPECT_GT (inkedPixels (image), 400) << name << height;
        }
    const juce::Font plain (juce::String::fromUTF8 ("微软雅黑"), 16.0f, juce::Font::plain);
    EXPECT_GT (inkedPixels (draw (text, plain.boldened())), inkedPixels (draw (text, plain)) * 11 / 10);
    EXPECT_NE (inkedPixels (draw (juce::String::fromUTF8 ("国"), plain)), inkedPixels (draw (juce::String::fromUTF8 ("一"), plain)));
}

// A strong horizontal stroke is what the hints are for: one row nearly white instead of two grey ones.
TEST_F (Fonts, SmallTextIsCrisp)
{
    const juce::Font font (juce::String::fromUTF8 ("微软雅黑"), 14.0f, juce::Font::plain);
    const auto image = draw (juce::String::fromUTF8 ("二"), font, 20);
    float brightest = 0;
    for (int y = 0; y < image.getHeight(); ++y)
        brightest = juce::jmax (brightest, image.getPixelAt (5, y).getBrightness());
    EXPECT_GT (brightest, 0.85f);
}

TEST_F (Fonts, LinesBreakBetweenChineseCharactersButNotBeforeAComma)
{
    const juce::Font font (juce::String::fromUTF8 ("微软雅黑"), 20.0f, juce::Font::plain);
    const auto one = font.getStringWidthFloat (juce::String::fromUTF8 ("股"));
    const auto wrap = [&] (const char* text, float width)
    {
        juce::AttributedString string;
        string.append (juce::String::fromUTF8 (text), font, juce::Colours::white);
        return sys::gui::wrapChinese (string, width).getText();
    };
    EXPECT_EQ (wrap ("股市有风险投资", one * 3.5f), juce::String::fromUTF8 ("股市有\n风险投\n资"));
    EXPECT_EQ (wrap ("股市有，风险", one * 3.5f), juce::String::fromUTF8 ("股市\n有，风\n险"));
    EXPECT_EQ (wrap ("股市\n有风险", one * 3.5f), juce::String::fromUTF8 ("股市\n有风险"));
}
