/*
 * Adds a pin button to a window's title bar and switches always-on-top with it: a click flips the
 * state, changes the picture and applies the setting.
 */
#include "widgets/dialogs/DocumentTopWindow.h"

#include "widgets/looks/CImageMgr.h"

DocumentTopWindow::DocumentTopWindow (const juce::String& title, juce::Colour background, int requiredButtons, bool addToDesktop)
    : DocumentWindow (title, background, requiredButtons, addToDesktop)
{
    setResizeLimits (370, 238, 32768, 32768);
    // ResizableWindow asserts in debug builds when children are added to it directly; naming
    // Component avoids that.
    Component::addChildComponent (*pinButton);
    pinButton->addListener (this);
    updatePinImages();
    setAlwaysOnTop (true);
}

DocumentTopWindow::~DocumentTopWindow()
{
    Component::removeChildComponent (pinButton.get());          // others may hold the button
    // A button that outlives the window would otherwise still call it.
    pinButton->removeListener (this);
}

void DocumentTopWindow::setPinButtonVisible (bool show)
{
    pinButton->setVisible (show);
    if (! show)
        setAlwaysOnTop (false);
}

void DocumentTopWindow::updatePinImages()
{
    std::vector<juce::Image> images;
    if (CImageMgr::getInstance()->getImages (pictures::pin, images))
        pinButton->setImages (false, true, true, images[pinned ? 2 : 0], 1.0f, {}, images[1], 1.0f, {}, {}, 1.0f, {});
}

void DocumentTopWindow::resized()
{
    DocumentWindow::resized();
    int place = 1;
    for (auto* button : { getCloseButton(), getMinimiseButton(), getMaximiseButton() })
        place += button != nullptr ? 1 : 0;
    const auto bar = getTitleBarArea();
    // With a close and a minimise button, place is 3: in a bar that ends at 400 and is 30 high,
    // the pin starts at 400 - 90 = 310, left of both.
    pinButton->setBounds (bar.getRight() - bar.getHeight() * place, bar.getY(), bar.getHeight(), bar.getHeight());
}

void DocumentTopWindow::buttonClicked (juce::Button* button)
{
    if (button != pinButton.get())
        return;
    pinned = ! pinned;
    updatePinImages();
    setAlwaysOnTop (pinned);
}
