/*
 * Each button reads its pictures from a folder once, while it is built, and then paints one of
 * them by toggle and mouse state. load() fills the four images, and the virtual loadImages() picks
 * the file names for the button's type. A subclass calls its own loadImages() after the base
 * constructor has run, so its pictures replace the base's wherever its files exist.
 */
#include "widgets/looks/LookAndFeelBase_DocumentWindowButton.h"

LookAndFeelBase_DocumentWindowButton::LookAndFeelBase_DocumentWindowButton (const juce::String& name,
                                                                            const juce::String& imageFolder, int type)
    : Button (name), buttonType (type), folder (imageFolder)
{
    // A virtual call made here could not reach a subclass yet, so a subclass must load its own
    // names in its own constructor.
    LookAndFeelBase_DocumentWindowButton::loadImages();
}

void LookAndFeelBase_DocumentWindowButton::load (const char* normal, const char* hover, const char* toggled, const char* toggledHover)
{
    const auto read = [this] (const char* name, juce::Image& target)
    {
        const juce::File file (folder + "/" + name + ".png");
        if (file.existsAsFile())
            target = juce::ImageCache::getFromFile (file);
    };
    read (normal, normalImage);
    read (hover, hoverImage);
    // The fallback follows a null name, not an absent file. Minimise and close pass two names and
    // so look alike in both toggle states.
    read (toggled != nullptr ? toggled : normal, toggledImage);
    read (toggledHover != nullptr ? toggledHover : hover, toggledHoverImage);
}

void LookAndFeelBase_DocumentWindowButton::loadImages()
{
    switch (buttonType)
    {
        case juce::DocumentWindow::minimiseButton:  return load ("login_minimize", "login_minimize_hover");
        case juce::DocumentWindow::maximiseButton:  return load ("login_maximize", "login_maximize_hover", "login_restore", "login_restore_hover");
        case juce::DocumentWindow::closeButton:     return load ("login_close", "login_close_hover");
        // A type other than these three loads nothing, and paintButton then draws nothing.
        default: break;
    }
}

void LookAndFeelBase_DocumentWindowButton::mouseEnter (const juce::MouseEvent& event)
{
    Button::mouseEnter (event);
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
}

void LookAndFeelBase_DocumentWindowButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    const bool lit = over || down;
    // A pressed button uses the hover picture. Toggled and under the mouse gives
    // toggledHoverImage, toggled alone gives toggledImage.
    const auto& image = getToggleState() ? (lit ? toggledHoverImage : toggledImage) : (lit ? hoverImage : normalImage);
    if (image.isValid())
        g.drawImage (image, getLocalBounds().toFloat());
}

LookAndFeel_S3_DocumentWindowButton::LookAndFeel_S3_DocumentWindowButton (const juce::String& name,
                                                                          const juce::String& imageFolder, int type)
    : LookAndFeelBase_DocumentWindowButton (name, imageFolder, type)
{
    LookAndFeel_S3_DocumentWindowButton::loadImages();
}

void LookAndFeel_S3_DocumentWindowButton::loadImages()
{
    switch (buttonType)
    {
        case juce::DocumentWindow::minimiseButton:  return load ("system_menu_minimize_normal", "system_menu_minimize");
        case juce::DocumentWindow::maximiseButton:  return load ("system_menu_maximize_normal", "system_menu_maximize",
                                                                 "system_menu_maximize_reduce_normal", "system_menu_maximize_reduce");
        case juce::DocumentWindow::closeButton:     return load ("system_menu_close_normal", "system_menu_close");
        default: break;
    }
}
