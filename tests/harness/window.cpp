#include "harness/Window.h"

#include <gtest/gtest.h>

#include "harness/ProgramFolder.h"
#include "harness/Suppressions.h"
#include "sys/Zone.h"
#include "sys/gui/Display.h"
#include "sys/gui/Presses.h"
#include "sys/gui/WaitingEvents.h"
#include "sys/gui/WindowManager.h"

int main (int argc, char** argv)
{
    testing::InitGoogleTest (&argc, argv);
    const test::OwnProgramFolder folder;
    juce::JUCEApplicationBase::createInstance = [] () -> juce::JUCEApplicationBase* { return nullptr; };   // X errors don't end the process
    juce::ScopedJuceInitialiser_GUI gui;
    sys::gui::takeWaitingEvents();                             // all four as the program does
    sys::gui::followWindowManager();
    sys::gui::followScreens();
    sys::gui::watchPresses();
    return RUN_ALL_TESTS();
}

namespace test {

void show (juce::Component& component, int width, int height)
{
    component.setSize (width, height);
    component.addToDesktop (juce::ComponentPeer::windowAppearsOnTaskbar);
    component.setVisible (true);
    waitFor ([&] { return component.getPeer()->isFocused() && juce::Process::isForegroundProcess(); });     // the framework has heard it, too
    runLoop (5);                                     // the framework hears late which window had the focus before: that one is in front then
    component.toFront (false);
}

static void send (juce::Component& target, juce::Point<float> at, juce::ModifierKeys keys)
{
    if (auto* peer = target.getPeer())
        peer->handleMouseEvent (juce::MouseInputSource::InputSourceType::mouse,
                                peer->getComponent().getLocalPoint (&target, at), keys, 0.0f, 0.0f,
                                juce::Time::currentTimeMillis());
}

void moveMouse (juce::Component& target, juce::Point<float> at)
{
    send (target, at.translated (1.0f, 0.0f), {});   // a mouse that stands where it stood moves nothing, even over a new window
    send (target, at, {});
}

void findRestingMouse (juce::Component& target)
{
    send (target, target.getLocalPoint (nullptr, juce::Desktop::getMousePosition().toFloat()), {});
}

void click (juce::Component& target, juce::Point<float> at, juce::ModifierKeys button)
{
    const juce::Component::SafePointer<juce::Component> alive (&target);
    for (auto keys : { juce::ModifierKeys(), button, juce::ModifierKeys() })
        if (alive != nullptr)
            send (target, at, keys);
}

void useDisplay (const juce::String& actions)
{
    juce::ChildProcess xdotool;
    EXPECT_TRUE (xdotool.start ("xdotool " + actions + " sleep 0.05 mousemove_relative 1 0"));
    EXPECT_TRUE (waitFor ([&] { return ! xdotool.isRunning(); }));
    // The program has heard of all when it hears of the last, small move. A window that has gone meanwhile hears no more.
    waitFor ([] { return sys::gui::timeUntouched() < std::min (sys::gui::timeWithoutKeys(), sys::gui::timeWithoutClicks()); }, 50);
    runLoop (50);                                    // what the framework puts off
}

void doubleClick (juce::Component& target, juce::Point<float> at)
{
    const auto place = target.localPointToGlobal (at).roundToInt();
    useDisplay ("mousemove " + juce::String (place.x) + " " + juce::String (place.y) + " sleep 0.1 click --repeat 2 --delay 60 1");
}

void drag (juce::Component& target, juce::Point<float> from, juce::Point<float> to)
{
    const juce::ModifierKeys left (juce::ModifierKeys::leftButtonModifier);
    send (target, from, {});
    send (target, from, left);
    send (target, (from + to) * 0.5f, left);
    send (target, to, left);
    send (target, to, {});
}

void press (juce::Component& target, const juce::KeyPress& key)
{
    if (auto* peer = target.getPeer())
        peer->handleKeyPress (key);
}

bool isAbove (juce::Component& upper, juce::Component& lower)
{
    char line[1000] = "";                            // from the lowest to the highest
    EXPECT_TRUE (waitFor ([&]                        // a signal may cut the reading short
    {
        const std::unique_ptr<FILE, int (*) (FILE*)> pipe (::popen ("xprop -root _NET_CLIENT_LIST_STACKING", "r"), ::pclose);
        return pipe != nullptr && std::fgets (line, sizeof line, pipe.get()) != nullptr;
    }));
    const auto placeOf = [&] (juce::Component& one)
    {
        return juce::String (line).indexOf ("0x" + juce::String::toHexString (juce::int64 (reinterpret_cast<std::uintptr_t> (one.getWindowHandle()))));
    };
    return placeOf (lower) >= 0 && placeOf (upper) > placeOf (lower);
}

juce::Image picture (juce::Component& component)
{
    return component.createComponentSnapshot (component.getLocalBounds());
}

bool hasColour (const juce::Image& image, juce::Colour colour, juce::Rectangle<int> area)
{
    const auto part = area.isEmpty() ? image.getBounds() : area.getIntersection (image.getBounds());
    for (int y = part.getY(); y < part.getBottom(); ++y)
        for (int x = part.getX(); x < part.getRight(); ++x)
            if (image.getPixelAt (x, y) == colour)
                return true;
    return false;
}

void keepPicture (const juce::Image& image, const juce::String& name)
{
    const char* folder = std::getenv ("TEST_PICTURES");
    if (folder == nullptr)
        return;
    const auto file = juce::File (folder).getChildFile (name + ".png");
    file.getParentDirectory().createDirectory();
    file.deleteFile();
    juce::FileOutputStream out (file);
    juce::PNGImageFormat().writeImageToStream (image, out);
}

}
