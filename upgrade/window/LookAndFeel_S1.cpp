#include "window/LookAndFeel_S1.h"

#include "UpgradeLog.h"
#include "sys/Files.h"
#include "sys/gui/Fonts.h"

juce::Font yaHei (float height)
{
    return { "Microsoft YaHei", height, juce::Font::plain };
}

juce::Image loadPicture (const char* name)
{
    const juce::File file ((sys::programFile ("res") / name).string());
    if (! file.existsAsFile())
    {
        writeLog ("error: image missing! ---- " + std::string (name) + " crash.");
        return {};
    }
    const auto image = juce::ImageFileFormat::loadFrom (file);
    if (image.isNull())
        writeLog ("error: load image : " + std::string (name));
    return image;
}

namespace {

// Lines in a unit square; grey, white on red under the mouse.
class TitleButton final : public juce::Button
{
public:
    TitleButton (const char* name, juce::Path n, juce::Path t) : Button (name), normal (std::move (n)), toggled (std::move (t)) {}

    void paintButton (juce::Graphics& g, bool over, bool down) override
    {
        if (over || down)
            g.fillAll (juce::Colour (0xffff2d4b));
        const auto half = float (juce::jmin (getWidth(), getHeight())) / 2.0f;
        const auto size = juce::jmin (12.0f, half * (down ? 0.6f : 0.65f)) * 1.1f;
        const auto place = juce::Rectangle<float> (size, size).withCentre (getLocalBounds().toFloat().getCentre());
        const auto& shape = getToggleState() ? toggled : normal;
        g.setColour (over || down ? juce::Colours::white : juce::Colour (0xff999999));
        g.fillPath (shape, shape.getTransformToScaleToFit (place, true));
    }

private:
    const juce::Path normal, toggled;
};

}

LookAndFeel_S1::LookAndFeel_S1() : logo (loadPicture ("logo.png"))
{
    setColour (juce::CaretComponent::caretColourId, juce::Colour (0xff333333));
}

juce::Typeface::Ptr LookAndFeel_S1::getTypefaceForFont (const juce::Font& font)
{
    return sys::gui::typefaceFor (font);
}

void LookAndFeel_S1::drawDocumentWindowTitleBar (juce::DocumentWindow& window, juce::Graphics& g, int w, int h, int titleX, int titleW,
                                                 const juce::Image*, bool textOnLeft)
{
    g.fillAll (juce::Colour (0xffedf2f7));
    const auto font = yaHei (19.0f);
    const int iconH = int (font.getHeight()) + 2, iconW = logo.isValid() ? logo.getWidth() * iconH / logo.getHeight() + 6 : 0;
    const int textW = font.getStringWidth (window.getName()) + 3, wholeW = textW + iconW + 3;
    const int x = juce::jmax (titleX, juce::jmin (textOnLeft ? titleX : titleX + (titleW - wholeW) / 2, titleX + titleW - wholeW));

    if (logo.isValid())
        g.drawImageWithin (logo, x, (h - iconH) / 2, iconW, iconH, juce::RectanglePlacement::centred);

    g.setColour (juce::Colour (0xff333333).withMultipliedAlpha (window.isActiveWindow() ? 1.0f : 0.6f));
    g.setFont (font);
    g.drawText (window.getName(), x + (iconW > 0 ? iconW + 3 : 0), 0, juce::jmin (textW, w), h, juce::Justification::centredLeft, true);
}

juce::Button* LookAndFeel_S1::createDocumentWindowButton (int type)
{
    juce::Path shape, toggled;
    if (type == juce::DocumentWindow::closeButton)
    {
        shape.addLineSegment ({ 0.0f, 0.0f, 1.0f, 1.0f }, 0.15f);
        shape.addLineSegment ({ 1.0f, 0.0f, 0.0f, 1.0f }, 0.15f);
        return new TitleButton ("close", shape, shape);
    }
    if (type == juce::DocumentWindow::minimiseButton)
    {
        shape.addLineSegment ({ 0.0f, 0.5f, 1.0f, 0.5f }, 0.15f);
        return new TitleButton ("minimise", shape, shape);
    }
    const auto addWindow = [] (juce::Path& to, float x, float y, float w, float h)
    {
        to.addLineSegment ({ x, y, x + w, y }, 0.3f);
        to.addLineSegment ({ x + w, y, x + w, y + h }, 0.15f);
        to.addLineSegment ({ x + w, y + h, x, y + h }, 0.15f);
        to.addLineSegment ({ x, y + h, x, y }, 0.15f);
    };
    addWindow (shape, 0.0f, 0.0f, 1.0f, 0.8f);
    addWindow (toggled, 0.25f, 0.0f, 0.75f, 0.6f);
    addWindow (toggled, 0.0f, 0.3f, 0.75f, 0.6f);
    return new TitleButton ("maximise", shape, toggled);
}

void LookAndFeel_S1::positionDocumentWindowButtons (juce::DocumentWindow&, int barX, int barY, int barW, int barH,
                                                    juce::Button* minimise, juce::Button* maximise, juce::Button* close, bool onLeft)
{
    int x = onLeft ? barX : barX + barW - barH;
    for (auto* button : { close, maximise, minimise })
        if (button != nullptr)
        {
            button->setBounds (x, barY, barH, barH);
            x += onLeft ? barH : -barH;
        }
}

void LookAndFeel_S1::drawProgressBar (juce::Graphics& g, juce::ProgressBar& bar, int w, int h, double progress, const juce::String&)
{
    g.fillAll (juce::Colours::white);
    g.setColour (bar.findColour (juce::ProgressBar::backgroundColourId));
    g.fillRect (1, 1, w - 2, h - 2);
    if (progress >= 0.0 && progress < 1.0)
    {
        g.setColour (bar.findColour (juce::ProgressBar::foregroundColourId));
        g.fillRect (1, 1, int ((w - 2) * progress), h - 2);
    }
}
