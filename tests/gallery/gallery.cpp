// gallery FOLDER: paints all sheets, dark and light, into PNG files. `ninja sheets` does it.

#include <iostream>

#include "Sheet.h"
#include "harness/MessageLoop.h"
#include "harness/ProgramFolder.h"
#include "harness/Theme.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static const struct { const char* name; int width; void (*fill) (Sheet&); } sheets[] =
{
    { "buttons", 1000, fillButtons },
    { "tabs", 1000, fillTabBars },
    { "dialogs", 1300, fillDialogs },
    { "menus", 1000, fillMenus },
    { "pictures", 1400, fillPictures },
    { "colours", 1400, fillColours },
    { "tables", 1100, fillTables },
    { "dates", 1100, fillDates },
    { "curves", 1100, fillCurves },
};

void Sheet::heading (const juce::String& text)
{
    y += rowHeight + (rowHeight > 0 ? margin : 0);
    texts.push_back ({ text, { margin, y, getWidth() - 2 * margin, 24 }, true });
    x = margin;
    y += 30;
    rowHeight = 0;
}

void Sheet::place (const juce::String& state, std::unique_ptr<juce::Component> widget)
{
    const int captionWidth = textWidth (makeYaHeiFont (13.0f), state) + 4;
    const int width = juce::jmax (widget->getWidth(), captionWidth);
    if (x + width > getWidth() - margin && x > margin)
    {
        x = margin;
        y += rowHeight + 8;
        rowHeight = 0;
    }
    const int frame = colour.isTransparent() ? 0 : 6;
    if (frame > 0)
        patches.push_back ({ juce::Rectangle<int> (x, y, widget->getWidth(), widget->getHeight()).expanded (frame), colour });
    widget->setTopLeftPosition (x, y);
    const int height = widget->getHeight() + frame;
    texts.push_back ({ state, { x, y + height + 1, width, captionHeight }, false });
    rowHeight = juce::jmax (rowHeight, height + captionHeight + frame);
    x += width + margin;
    addAndMakeVisible (*widget);
    widgets.push_back (std::move (widget));
    setSize (getWidth(), y + rowHeight + margin);
}

void Sheet::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    for (const auto& patch : patches)
    {
        g.setColour (patch.colour);
        g.fillRect (patch.area);
    }
    for (const auto& text : texts)
    {
        g.setFont (makeYaHeiFont (text.isHeading ? 19.0f : 13.0f));
        g.setColour (text.isHeading ? findColour (colours::minuteTitle) : juce::Colour (0xff808080));
        g.drawText (text.text, text.area, juce::Justification::centredLeft, false);
    }
}

int main (int argc, char** argv)
{
    const auto target = juce::File::getCurrentWorkingDirectory().getChildFile (argc > 1 ? argv[1] : "gallery");
    target.createDirectory();
    const test::OwnProgramFolder folder;
    const juce::ScopedJuceInitialiser_GUI gui;
    for (int theme = 0; theme < 2; ++theme)
    {
        const test::Theme look (theme);
        for (const auto& sheet : sheets)
        {
            Sheet page (sheet.width);
            sheet.fill (page);
            test::runLoop (20);
            const auto file = target.getChildFile (juce::String (sheet.name) + (theme == 0 ? "-dark" : "-light") + ".png");
            file.deleteFile();
            juce::FileOutputStream out (file);
            juce::PNGImageFormat().writeImageToStream (page.createComponentSnapshot (page.getLocalBounds()), out);
            std::cout << file.getFullPathName() << "\n";
        }
    }
}
