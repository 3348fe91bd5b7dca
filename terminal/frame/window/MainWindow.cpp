#include "frame/window/MainWindow.h"

#include "sys/gui/WindowManager.h"
#include "widgets/dialogs/DocumentTopWindow.h"
#include "widgets/looks/CImageMgr.h"

MainWindow::MainWindow (const juce::String& name)
    : juce::DocumentWindow (name, juce::Colour (0xff282d39), allButtons, true)
{
    setOpaque (true);
    setTitleBarHeight (0);
    setUsingNativeTitleBar (false);
    setResizable (true, true);
    setResizeLimits (MainContentComponent::smallestWidth, MainContentComponent::smallestHeight, 10000, 10000);
    centreWithSize (MainContentComponent::smallestWidth, MainContentComponent::smallestHeight);

    if (const auto logo = loadPicture ("logo_about"); logo.isValid())
        getPeer()->setIcon (logo);                              // in the desktop's own lists of windows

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

bool MainWindow::Edges::hitTest (int x, int y)
{
    if (! ResizableBorderComponent::hitTest (x, y))
        return false;
    auto* content = static_cast<MainWindow*> (getParentComponent())->getContent();
    auto* below = content != nullptr ? content->getComponentAt (x, y) : nullptr;
    return below == nullptr || (dynamic_cast<juce::ScrollBar*> (below) == nullptr && below->findParentComponentOfClass<juce::ScrollBar>() == nullptr);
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

void MainWindow::resized()
{
    juce::DocumentWindow::resized();
    edges.setBounds (getLocalBounds());
    edges.setVisible (! isFullScreen());

    if (content == nullptr)
        return;

    content->setBounds (getLocalBounds());

    if (std::exchange (wasMaximised, isFullScreen()) != isFullScreen())
        content->windowStateChanged();
}

void MainWindow::closeButtonPressed()
{
    if (content != nullptr)
        content->confirmExit();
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
