#include <regex>

#include <gtest/gtest.h>

#include "BuildFolders.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "settings/JsonFile.h"
#include "widgets/buttons/CHvButtonVariants.h"
#include "widgets/buttons/MenuItem.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/LookAndFeel_S3.h"

using juce::Colour;

static void writeStyle (const char* text)
{
    sys::finishWriting();
    sys::replaceFile (sys::programFile ("UserCustom/systemStyle.json"), text);
}

TEST (Themes, TheUsersChoiceHolds)
{
    const struct { const char* file; int style; const char* name; } cases[] = {
        { R"({"systemStyle": 1})", 1, "white" }, { R"({"systemStyle": 0})", 0, "black" }, { "{}", 0, "black" },
        { "no json", 0, "black" },               { R"({"systemStyle": 7})", 0, "black" }, { R"({"systemStyle": -1})", 0, "black" } };
    for (const auto& c : cases)
    {
        writeStyle (c.file);
        const auto* themes = CLookAndFeelMgr::getInstance();
        EXPECT_EQ (themes->getStyleIndex(), c.style) << c.file;
        EXPECT_EQ (themes->getStyleName(), c.name) << c.file;
        EXPECT_EQ (themes->getCurrentImageFolder().endsWith ("/res/white"), c.style == 1) << c.file;
        CLookAndFeelMgr::deleteInstance();
        EXPECT_EQ (readJsonObject (sys::programFile ("UserCustom/systemStyle.json"))["systemStyle"], juce::var (c.style));
    }
    CImageMgr::deleteInstance();
    const sys::fs::directory_iterator files (sys::programFile ("UserCustom"));
    EXPECT_GT (std::distance (begin (files), end (files)), 1);      // what could not be read is still there
}

TEST (Themes, FormulaColoursChangeWithTheLightTheme)
{
    {
        const test::Theme light (1);                                // the program's own: each can be read on white
        for (int rgb : { 0xff0000, 0x00ff00, 0x0000ff, 0xffffff, 0x808080, 0xffff00, 0x00ffff, 0xff00ff })
            EXPECT_LT (CLookAndFeelMgr::getInstance()->mapFormulaColour (rgb).getPerceivedBrightness(), 0.75f) << rgb;
    }
    sys::fs::remove (sys::programFile ("FormulaColorSet.json"));    // a link of this test's folder
    sys::replaceFile (sys::programFile ("FormulaColorSet.json"), R"({"00FF00": ["008000", "1"], "0000FF": [], "FF0000": "red"})");
    const std::pair<int, Colour> light[] = { { 0x00ff00, Colour (0xff008000) }, { 0x0000ff, Colour (0xff0000ff) },
                                             { 0xff0000, Colour (0xffff0000) }, { 0x123456, Colour (0xff123456) } };
    for (int theme : { 0, 1 })
    {
        const test::Theme look (theme);
        for (const auto& [rgb, expected] : light)
            EXPECT_EQ (CLookAndFeelMgr::getInstance()->mapFormulaColour (rgb), theme == 0 ? Colour (0xff000000u | juce::uint32 (rgb)) : expected);
    }
    sys::fs::remove (sys::programFile ("FormulaColorSet.json"));
}

TEST (Themes, BothLooksAndTheWebDialogsHaveTheirColours)
{
    const LookAndFeel_S3 web;
    const struct { int id; juce::uint32 dark, light, web; } cases[] = {
        { colours::menu,                            0xff252b34, 0xfff0f0f0, 0xff069dff },
        { colours::tableHeader,                     0xff111418, 0xffffffff, 0xff17191e },
        { colours::titleBar,                        0xffedf2f7, 0xffe6e6e6, 0xffcc0000 },
        { juce::ScrollBar::thumbColourId,           0xff4d556d, 0x66cacaca, 0x21cccccc },
        { juce::TooltipWindow::outlineColourId,     0x19000000, 0x7f000000, 0x4c000000 } };
    for (int theme : { 0, 1 })
    {
        const test::Theme look (theme);
        for (const auto& c : cases)
        {
            EXPECT_EQ (juce::LookAndFeel::getDefaultLookAndFeel().findColour (c.id).getARGB(), theme == 0 ? c.dark : c.light);
            EXPECT_EQ (web.findColour (c.id).getARGB(), c.web);
        }
    }
}

TEST (Buttons, ShowTheirStateByColour)
{
    const test::Theme theme (0);
    const struct { bool enabled, on; juce::Button::ButtonState state; juce::uint32 colour, ex; } cases[] = {
        { true,  false, juce::Button::buttonNormal, 0xff2289e7, 0xff2289e7 },
        { true,  false, juce::Button::buttonOver,   0xff1b6db8, 0xff1b6db8 },
        { true,  false, juce::Button::buttonDown,   0xff1b6db8, 0xff1861a5 },
        { true,  true,  juce::Button::buttonNormal, 0xff1861a5, 0xff1861a5 },
        { false, false, juce::Button::buttonNormal, 0xff999999, 0xffcccccc } };
    for (const auto& c : cases)
    {
        CHvButton button;
        CHvButtonEx ex ({});
        for (auto* b : { &button, static_cast<CHvButton*> (&ex) })
        {
            b->setSize (60, 30);
            b->setEnabled (c.enabled);
            b->setToggleState (c.on, juce::dontSendNotification);
            b->setState (c.state);
            EXPECT_EQ (test::picture (*b).getPixelAt (30, 15).getARGB(), b == &ex ? c.ex : c.colour);
        }
    }
    EXPECT_EQ (CHvButton (juce::String (L"行情"), CHvButton::vertical).getPreferredHeight(), 57);
}

TEST (Looks, TitleBarsTooltipsAndHeadersKeepTheirRules)
{
    const test::Theme theme (0);
    auto& look = juce::LookAndFeel::getDefaultLookAndFeel();
    juce::DocumentWindow window ("x", juce::Colours::white, juce::DocumentWindow::allButtons, false);
    window.setTitleBarHeight (30);
    const std::pair<int, juce::uint32> borders[] = { { 699, 0xff3b7eee }, { 700, 0xffffffff }, { 701, 0xff3b7eee } };
    for (const auto& [width, colour] : borders)
    {
        window.setSize (width, 200);
        EXPECT_EQ (test::picture (window).getPixelAt (0, 100).getARGB(), colour) << width;
    }
    EXPECT_EQ (window.getCloseButton()->getWidth(), 30);
    EXPECT_EQ (window.getMaximiseButton()->getRight(), window.getCloseButton()->getX());
    EXPECT_EQ (window.getMinimiseButton()->getRight(), window.getMaximiseButton()->getX());

    const juce::Rectangle<int> screen (0, 0, 1000, 800);
    EXPECT_GT (look.getTooltipBounds ("tip", { 500, 100 }, screen).getY(), 100);
    EXPECT_LT (look.getTooltipBounds ("tip", { 500, 700 }, screen).getBottom(), 700);
    EXPECT_EQ (look.getTooltipBounds ("tip", { 500, 100 }, screen).getX(), 500);
    EXPECT_TRUE (screen.contains (look.getTooltipBounds ("tip", { 999, 100 }, screen)));
}

TEST (Looks, ReturnOpensTheChoicesBehindARowOfAMenu)
{
    const test::Theme theme (0);
    juce::PopupMenu menu, more;
    more.addItem (7, "choice");
    menu.addItem (1, "row");
    addSubMenu (menu, "more", more, {});
    for (const auto& [steps, expected] : { std::pair (1, 1), { 2, 7 } })
    {
        int chosen = -1;
        menu.showMenuAsync ({}, [&] (int id) { chosen = id; });
        juce::Component* window = nullptr;
        ASSERT_TRUE (test::waitFor ([&] { return (window = juce::Component::getCurrentlyModalComponent()) != nullptr; }));
        for (int i = 0; i < steps; ++i)
            test::press (*window, juce::KeyPress (juce::KeyPress::downKey));
        for (int i = 0; i < steps; ++i)
            test::press (*juce::Component::getCurrentlyModalComponent(), juce::KeyPress (juce::KeyPress::returnKey));
        EXPECT_TRUE (test::waitFor ([&] { return chosen != -1; }));
        EXPECT_EQ (chosen, expected);
        juce::PopupMenu::dismissAllActiveMenus();
    }
}

TEST (Looks, TheFrameworksOwnTextsAreChinese)
{
    const test::Theme theme (0);
    juce::PopupMenu menu;
    juce::TextEditor().addPopupMenuItems (menu, nullptr);
    int texts = 0;
    for (juce::PopupMenu::MenuItemIterator items (menu); items.next();)
        if (const auto& text = items.getItem().text; text.isNotEmpty())
        {
            ++texts;
            EXPECT_FALSE (text.containsAnyOf ("abcdefghijklmnopqrstuvwxyz")) << text;
        }
    EXPECT_GE (texts, 7);
    EXPECT_EQ (juce::translate ("Overwrite"), juce::String (L"替换"));
}

//======================================================================================================================
// What the program's sources ask for exists: a name that is missing would only show as an empty place.
struct Sources
{
    template <class See> static void each (const char* pattern, See see)
    {
        const std::regex regex (pattern);
        for (const auto& entry : sys::fs::recursive_directory_iterator (TESTS_FOLDER "/../terminal"))
        {
            const auto type = entry.path().extension();
            if (type != ".cpp" && type != ".h")
                continue;
            const auto text = *sys::readFile (entry.path());
            for (std::sregex_iterator found (text.begin(), text.end(), regex), end; found != end; ++found)
                see ((*found)[1].str(), entry.path().filename().string());
        }
    }
};

TEST (Looks, EveryColourThatIsAskedForIsSet)
{
    const std::map<std::string, int> ids {
#define COLOUR(name, id, base, dark, light) { #name, int (id) }, { #id, int (id) },
#include "widgets/looks/ColourTable.inc"
#undef COLOUR
    };
    for (int theme : { 0, 1 })
    {
        const test::Theme look (theme);
        int count = 0;
        Sources::each (R"(findColour \((?:colours::(\w+)|int \((0x[0-9a-f]{8})\)))", [&] (const std::string& name, const std::string& file)
        {
            ++count;
            const auto id = ids.find (name);
            EXPECT_TRUE (name.empty() || (id != ids.end() && juce::LookAndFeel::getDefaultLookAndFeel().isColourSpecified (id->second)))
                << name << " in " << file;
        });
        EXPECT_GT (count, 20);
    }
}

TEST (Looks, EveryPictureThatIsAskedForExists)
{
    for (int theme : { 0, 1 })
    {
        const test::Theme look (theme);
        for (const auto& set : pictures::sets)
        {
            std::vector<juce::Image> images;
            ASSERT_TRUE (CImageMgr::getInstance()->getImages (set.id, images)) << set.id;
            for (const auto& image : images)
                EXPECT_TRUE (image.isValid()) << set.files[0];
        }
        for (int number = 1; number <= 31; ++number)
            EXPECT_TRUE (getBuiltinImage (theme, pictures::Builtin::Id (number)).isValid()) << number;
    }
    EXPECT_FALSE (getBuiltinImage (0, pictures::Builtin::Id (32)).isValid());
    EXPECT_FALSE (getBuiltinImage (2, pictures::Builtin::zoomIn).isValid());

    Sources::each (R"re(loadPicture \("([^"]+)"\))re", [] (const std::string& name, const std::string& file)
    {
        EXPECT_TRUE (loadPicture (name).isValid()) << name << " in " << file;
    });
}

TEST (Pictures, StripsAreCutAndListsFilledToThree)
{
    const test::Theme theme (0);
    std::vector<juce::Image> images { juce::Image (juce::Image::ARGB, 1, 1, true) };
    EXPECT_FALSE (CImageMgr::getInstance()->getImages (pictures::Id (12345), images));
    EXPECT_TRUE (images.empty());

    ASSERT_TRUE (CImageMgr::getInstance()->getImages (pictures::zixuan, images));
    EXPECT_EQ (images.size(), 4u);
    EXPECT_EQ (images[3].getBounds(), juce::Rectangle<int> (20, 20));

    ASSERT_TRUE (CImageMgr::getInstance()->getImages (pictures::logo, images));
    EXPECT_EQ (images.size(), 3u);
    EXPECT_EQ (images[0].getPixelData(), images[2].getPixelData());
    EXPECT_TRUE (loadHeadPortrait ("default").isValid());
    EXPECT_FALSE (loadHeadPortrait ("../logo").isValid());
}

TEST (Pictures, MenusAreSharpOnFineDisplays)
{
    auto& desktop = juce::Desktop::getInstance();
    const struct { float scale; int menu, icon; } cases[] = { { 1.5f, 114, 16 }, { 2.0f, 152, 16 }, { 1.25f, 76, 16 }, { 1.0f, 76, 16 } };
    for (const auto& c : cases)
    {
        desktop.setGlobalScaleFactor (c.scale);
        const test::Theme theme (0);
        EXPECT_DOUBLE_EQ (getUiScale(), c.scale);
        std::vector<juce::Image> images;
        ASSERT_TRUE (CImageMgr::getInstance()->getImages (pictures::mainMenuQuotation, images));
        EXPECT_EQ (images[0].getWidth(), c.menu) << c.scale;
        ASSERT_TRUE (CImageMgr::getInstance()->getImages (pictures::refresh, images));
        EXPECT_EQ (images[0].getWidth(), c.icon) << c.scale;
    }
}
