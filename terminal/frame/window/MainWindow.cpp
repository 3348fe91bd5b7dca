#include "frame/window/MainWindow.h"

#include "sys/gui/Display.h"
#include "sys/gui/WindowManager.h"
#include "widgets/dialogs/DocumentTopWindow.h"

MainWindow::MainWindow (const juce::String& name)
    : juce::DocumentWindow (name, juce::Colour (0xff282d39), allButtons, true)
{
    setOpaque (true);
    setTitleBarHeight (0);
    setUsingNativeTitleBar (false);
    setResizable (true, true);
    setResizeLimits (MainContentComponent::smallestWidth, MainContentComponent::smallestHeight, 10000, 10000);
    centreWithSize (MainContentComponent::smallestWidth, MainContentComponent::smallestHeight);

    trayIcon.reset (new TaskbarComponent (this));
    content = std::make_unique<MainContentComponent>();
    setContentNonOwned (content.get(), false);

    edges.setBorderThickness (juce::BorderSize<int> (4));
    edges.setAlwaysOnTop (true);
    Component::addAndMakeVisible (edges);
    sys::gui::setMaximised (*this, true);
    setFocusContainerType (FocusContainerType::none);
    setWantsKeyboardFocus (false);
    setVisible (true);
    addMouseListener (this, true);                              // the menu bar is a child
    content->windowStateChanged();
    content->grabKeyboardFocus();
}

MainWindow::~MainWindow()
{
    removeMouseListener (this);
    clearContentComponent();
    content.reset();
    trayIcon.reset();
}

void MainWindow::mouseDown (const juce::MouseEvent& event)
{
    dragger.startDraggingComponent (this, event);
}

void MainWindow::mouseDrag (const juce::MouseEvent& event)
{
    if (content != nullptr && event.eventComponent == content->getTitleBarComponent() && ! isFullScreen())
        dragger.dragComponent (this, event, nullptr);
}

void MainWindow::mouseDoubleClick (const juce::MouseEvent& event)
{
    if (content != nullptr && event.eventComponent == content->getTitleBarComponent())
        maximiseButtonPressed();
}

void MainWindow::maximiseButtonPressed()
{
    sys::gui::setMaximised (*this, ! isFullScreen());
}

bool MainWindow::keyPressed (const juce::KeyPress& key)
{
    return content != nullptr && content->keyPressed (key, this);
}

// The program's other windows go and come with this one.
void MainWindow::minimisationStateChanged (bool isNowMinimised)
{
    if (content == nullptr || isNowMinimised == wasMinimised)
        return;

    wasMinimised = isNowMinimised;
    content->minimisationStateChanged (isNowMinimised);

    for (int i = juce::TopLevelWindow::getNumTopLevelWindows(); --i >= 0;)
    {
        auto* window = dynamic_cast<juce::ResizableWindow*> (juce::TopLevelWindow::getTopLevelWindow (i));
        const bool isPinned = dynamic_cast<DocumentTopWindow*> (window) != nullptr && window->isAlwaysOnTop();

        if (window != nullptr && window != this && window->isVisible() && ! isPinned && ! window->isCurrentlyModal (true))
            window->setMinimised (isNowMinimised);
    }
}

void MainWindow::moved()
{
    juce::DocumentWindow::moved();
    keepWithinReach();
}

void MainWindow::resized()
{
    juce::DocumentWindow::resized();
    edges.setBounds (getLocalBounds());
    edges.setVisible (! isFullScreen());

    if (content == nullptr)
        return;

    content->setBounds (getLocalBounds());

    const bool isChanged = std::exchange (wasMaximised, isFullScreen()) != isFullScreen();

    if (isChanged)
        content->windowStateChanged();

    keepWithinReach (isChanged);
}

// A screen has come or gone. Some managers leave no more than a corner of the window in sight.
void MainWindow::parentSizeChanged()
{
    keepWithinReach (true);
}

// It may come back to where a screen was. Whoever moves it himself knows where it is.
void MainWindow::keepWithinReach (bool wholeTitle)
{
    juce::MessageManager::callAsync ([wholeTitle, window = SafePointer<MainWindow> (this)]
    {
        if (window == nullptr || window->isFullScreen())
            return;

        constexpr int titleHeight = 28, enough = 100;
        int width = 0;

        for (const auto& screen : juce::Desktop::getInstance().getDisplays().displays)
            if (const auto part = window->getScreenBounds().withHeight (titleHeight).getIntersection (screen.userArea); part.getHeight() >= titleHeight / 2)
                width += part.getWidth();

        if (width < (wholeTitle ? window->getWidth() : enough) && ! juce::ModifierKeys::getCurrentModifiersRealtime().isAnyMouseButtonDown())
            window->setBounds (window->getBounds().constrainedWithin (sys::gui::displayArea (window)));
    });
}

void MainWindow::closeButtonPressed()
{
    if (content != nullptr)
        content->confirmExit (L"托盘");
}

void MainWindow::trayMenuItemChosen (int itemId)
{
    if (itemId == TaskbarComponent::exitItem)
        closeButtonPressed();
}

void MainWindow::handleCopyData (int code, const juce::String& text)
{
    if (content != nullptr)
        content->handleCopyData (code, text);
}

void MainWindow::onLoginResult (bool success, const std::string& message)
{
    if (content == nullptr)
        return;

    if (success)
        content->refreshPremarket();
    else if (content->isNoticeSlotFree())
        content->postNotice (0, juce::String::fromUTF8 (message.c_str()));
}

void MainWindow::postConnectionNotice()
{
    if (content != nullptr && content->isNoticeSlotFree())
        content->postNotice (1, L"行情服务器连接异常！");
}
