#include <gtest/gtest.h>

#include "harness/Window.h"
#include "sys/gui/ClientMessage.h"
#include "sys/gui/Display.h"
#include "sys/gui/WindowManager.h"
#include "sys/gui/WindowOrder.h"
#include "sys/gui/WindowProperty.h"

#include <X11/Xlib.h>                                           // last: its macros take usual names away

// The framework may take the corner of the screen for the place of a window that has just been opened.
TEST (WindowPlace, HoldsWhileTheWindowOpens)
{
    juce::DocumentWindow window ("window", juce::Colours::white, 0);
    window.setBounds (300, 200, 400, 300);
    sys::gui::keepPlaceWhileOpening (window);
    window.setVisible (true);
    window.setTopLeftPosition (0, 0);
    EXPECT_EQ (window.getPosition(), juce::Point<int> (300, 200));
    window.setTopLeftPosition (310, 220);                       // the program's own choice
    window.setTopLeftPosition (0, 0);
    EXPECT_EQ (window.getPosition(), juce::Point<int> (310, 220));
    const auto screen = juce::Desktop::getInstance().getDisplays().displays.getLast().userArea;
    for (const auto place : { screen.getPosition(), window.getPosition() })
    {
        window.setBounds ({ place.x, place.y, 128, 128 });      // as the framework makes it
        EXPECT_EQ (window.getBounds(), juce::Rectangle<int> (310, 220, 400, 300));
    }
}

// Else the framework reads an older place while the manager is busy, and asks for that again.
TEST (WindowPlace, OfAHiddenWindowWaitsForNoManager)
{
    auto* display = XOpenDisplay (nullptr);
    juce::DocumentWindow window ("window", juce::Colours::white, 0);
    for (const int width : { 400, 500, 600 })
    {
        window.setBounds (310, 220, width, 300);
        sys::gui::readProperty ((unsigned long) window.getWindowHandle(), "WM_NAME");      // by now the display knows
        XWindowAttributes now;
        XGetWindowAttributes (display, (::Window) window.getWindowHandle(), &now);
        EXPECT_EQ (now.width, width);
    }
    XCloseDisplay (display);
}

TEST (WindowKeys, StayWithAWindowThatHasJustGotThem)
{
    juce::DocumentWindow below ("below", juce::Colours::white, 0), dialog ("dialog", juce::Colours::white, 0);
    juce::TextEditor field;
    below.setContentNonOwned (&field, false);
    for (auto* window : { &dialog, &below })
    {
        window->setBounds (300, 200, 400, 300);
        window->setVisible (true);
        ASSERT_TRUE (test::waitFor ([&] { return window->getPeer()->isFocused() && window->hasKeyboardFocus (true); }));
        test::runLoop (100);
    }
    below.grabKeyboardFocus();
    const auto give = "xdotool windowfocus " + std::to_string (reinterpret_cast<std::uintptr_t> (dialog.getWindowHandle()));
    ASSERT_EQ (std::system (give.c_str()), 0);
    field.grabKeyboardFocus();                                  // the program has not heard of it yet
    EXPECT_TRUE (dialog.getPeer()->isFocused());
}

// Whoever maximises or restores it, the window knows, and the desktop's own bars stay free.
TEST (WindowPlace, IsTheManagersWhileMaximised)
{
    juce::DocumentWindow window ("window", juce::Colours::white, juce::DocumentWindow::allButtons);
    window.setResizable (true, true);
    window.setBounds (300, 200, 400, 300);
    sys::gui::setMaximised (window, true);
    window.setVisible (true);
    const auto becomes = [&] (bool isMaximised, juce::Rectangle<int> place)
    {
        const bool isRight = test::waitFor ([&] { return window.isFullScreen() == isMaximised && window.getBounds() == place; });
        EXPECT_TRUE (isRight) << window.isFullScreen() << " " << window.getBounds().toString();
    };
    const auto all = sys::gui::displayArea (&window);
    becomes (true, all);
    sys::gui::setMaximised (window, false);
    becomes (false, { 300, 200, 400, 300 });
    const auto byDesktop = [&] (long wanted)
    {
        sys::gui::sendClientMessage (sys::gui::Receiver::windowManager, (unsigned long) window.getWindowHandle(), "_NET_WM_STATE",
                                     { wanted, "_NET_WM_STATE_MAXIMIZED_HORZ", "_NET_WM_STATE_MAXIMIZED_VERT", 2L });
    };
    byDesktop (1);
    becomes (true, all);
    byDesktop (0);
    becomes (false, { 300, 200, 400, 300 });
}

TEST (WindowPlace, IsTheUsersInFullWidth)
{
    juce::DocumentWindow window ("window", juce::Colours::white, juce::DocumentWindow::allButtons);
    window.setResizable (true, true);
    window.setBounds (300, 200, 400, 300);
    window.setVisible (true);
    ASSERT_TRUE (test::waitFor ([&] { return window.getPeer()->isFocused(); }));
    sys::gui::setMaximised (window, true);
    ASSERT_TRUE (test::waitFor ([&] { return window.isFullScreen() && window.getHeight() > 300; }));
    constexpr long no = 0, byPager = 2;
    sys::gui::sendClientMessage (sys::gui::Receiver::windowManager, (unsigned long) window.getWindowHandle(), "_NET_WM_STATE",
                                 { no, "_NET_WM_STATE_MAXIMIZED_VERT", 0L, byPager });
    EXPECT_TRUE (test::waitFor ([&] { return ! window.isFullScreen() && window.getHeight() == 300; }));
    test::runLoop (500);
    EXPECT_EQ (window.getWidth(), sys::gui::displayArea (&window).getWidth());
}

// Some managers maximise none whose smallest size fills the screen.
TEST (WindowPlace, IsTheManagersAgainAfterTheSmallestSize)
{
    juce::DocumentWindow window ("window", juce::Colours::white, juce::DocumentWindow::allButtons);
    const auto screen = sys::gui::displayArea();
    window.setResizable (true, true);
    window.setResizeLimits (screen.getWidth(), screen.getHeight(), 10000, 10000);
    window.setBounds (screen.withTrimmedBottom (1));            // one as large as the screen, before the tray is there, passes for a full-screen one
    sys::gui::setMaximised (window, true);
    window.setVisible (true);
    for (const bool isMaximised : { true, false, true })
    {
        sys::gui::setMaximised (window, isMaximised);
        EXPECT_TRUE (test::waitFor ([&] { return window.isFullScreen() == isMaximised; })) << isMaximised;
    }
}

// Also to one that is lower than the window may be.
TEST (WindowPlace, FollowsTheScreenWhileMaximised)
{
    if (sys::gui::displayArea().getWidth() != 1600 || juce::Desktop::getInstance().getDisplays().displays.size() > 1)
        GTEST_SKIP() << "for one screen of that width";
    juce::DocumentWindow window ("window", juce::Colours::white, juce::DocumentWindow::allButtons);
    window.setResizable (true, true);
    window.setResizeLimits (1280, 768, 10000, 10000);
    window.centreWithSize (1280, 768);
    sys::gui::setMaximised (window, true);
    window.setVisible (true);
    const auto fills = [&] (int width)
    {
        const bool isRight = test::waitFor ([&] { return window.getWidth() == width && window.getBounds() == sys::gui::displayArea (&window); });
        EXPECT_TRUE (isRight) << window.getBounds().toString() << " on " << sys::gui::displayArea (&window).toString();
    };
    fills (1600);
    ASSERT_EQ (std::system ("xrandr --newmode small 50 1300 1310 1320 1330 600 601 602 610 && xrandr --addmode screen small && xrandr --output screen --mode small"), 0);
    fills (1300);
    ASSERT_EQ (std::system ("xrandr --output screen --mode 1600x1000 && xrandr --delmode screen small && xrandr --rmmode small"), 0);
    fills (1600);
}

// On each screen that there is.
TEST (WindowPlace, IsInTheMiddleOfTheWindowThatItBelongsTo)
{
    for (const auto& screen : juce::Desktop::getInstance().getDisplays().displays)
    {
        juce::DocumentWindow owner ("owner", juce::Colours::white, 0), dialog ("dialog", juce::Colours::white, 0);
        owner.setBounds (juce::Rectangle<int> (600, 500).withPosition (screen.userArea.getPosition().translated (100, 50)));
        owner.setVisible (true);
        sys::gui::centreOverOwner (dialog, 300, 200);
        EXPECT_EQ (dialog.getBounds(), owner.getBounds().withSizeKeepingCentre (300, 200));
        owner.setTopLeftPosition (screen.userArea.getRight() - 100, 100);
        sys::gui::centreOverOwner (dialog, 300, 200);
        EXPECT_TRUE (juce::Desktop::getInstance().getDisplays().getRectangleList (true).containsRectangle (dialog.getBounds())) << "whole on a screen";
    }
}

TEST (WindowPlace, IsAboveANoticeThatStaysOnTop)
{
    juce::DocumentWindow owner ("owner", juce::Colours::white, 0), notice ("notice", juce::Colours::white, 0), wanted ("wanted", juce::Colours::white, 0);
    notice.setAlwaysOnTop (true);
    const auto use = [] (juce::Component& window)
    {
        window.setVisible (true);
        return test::waitFor ([&] { window.toFront (true); return test::waitFor ([&] { return window.getPeer()->isFocused(); }, 300); });
    };
    const auto open = [&] (juce::Component& window)
    {
        sys::gui::centreOverOwner (window, 600, 400);
        sys::gui::keepAboveOwnWindows (window);
        return use (window);
    };
    ASSERT_TRUE (use (owner) && open (notice) && use (owner) && open (wanted));     // the notice is left open
    EXPECT_TRUE (test::isAbove (notice, owner));
    EXPECT_TRUE (test::waitFor ([&] { return test::isAbove (wanted, notice); }, 2000));
}

// Some managers minimise it with its window.
TEST (WindowPlace, AMinimisedQuestionStillStands)
{
    juce::DocumentWindow owner ("owner", juce::Colours::white, 0), question ("question", juce::Colours::white, 0);
    owner.setBounds (100, 100, 600, 400);
    owner.setVisible (true);
    ASSERT_TRUE (test::waitFor ([&] { return owner.getPeer()->isFocused(); }));
    sys::gui::centreOverOwner (question, 300, 200);
    sys::gui::keepAboveOwnWindows (question);
    question.enterModalState (true);
    ASSERT_TRUE (test::waitFor ([&] { return question.getPeer()->isFocused(); }));
    ASSERT_TRUE (test::waitFor ([&]                             // a busy manager may still be bringing it to the front
    {
        if (! owner.isMinimised())
            sys::gui::minimiseWithOwner (question);
        return owner.isMinimised();
    }));
    owner.getPeer()->toFront (true);
    ASSERT_TRUE (test::waitFor ([&] { return ! owner.isMinimised(); }));
    EXPECT_TRUE (question.isCurrentlyModal());
    question.exitModalState (0);
}

TEST (WindowPlace, HasRoomForTheMainWindowAtEachScale)
{
    const struct { double dpi; int width, height; double scale; } cases[] {
        { 96, 3840, 2160, 1 },   { 120, 3840, 2160, 1 },  { 144, 2560, 1440, 1.5 }, { 144, 1920, 1080, 1 },
        { 192, 3840, 2160, 2 },  { 192, 2560, 1440, 1.5 }, { 288, 1920, 1080, 1 },   { 72, 800, 600, 1 } };
    for (const auto& c : cases)
        EXPECT_EQ (sys::gui::scaleFor (c.dpi, { c.width, c.height }), c.scale) << c.dpi << " on " << c.width;
}
