#include "window/Dialogs.h"

#include "sys/gui/WindowOrder.h"
#include "window/LookAndFeel_S1.h"

juce::String CQNCommonDialog::sharedTitle (L"软件升级");

CQNCommonDialog::CQNCommonDialog (const juce::String& title, juce::Component& content, int buttons, int width, int height)
    : DocumentWindow (title, juce::Colours::white, buttons)
{
    setUsingNativeTitleBar (false);
    setTitleBarHeight (30);
    setContentNonOwned (&content, false);
    centreWithSize (width, height);
    sys::gui::keepPlaceWhileOpening (*this);                // each is shown at once
}

int CQNCommonDialog::runModal (bool takesKeys)
{
    modal = true;
    if (! takesKeys)
    {
        setAlwaysOnTop (true);                              // some managers would open it behind the window that has them
        sys::gui::leaveKeysAlone (*this);
    }
    enterModalState (takesKeys);                            // shows it, too
    return runModalLoop();
}

void CQNCommonDialog::closeButtonPressed()
{
    if (modal)
        return exitModalState (0);
    setVisible (false);
    if (onHide)
        onHide();
}

bool CQNCommonDialog::keyPressed (const juce::KeyPress& key)
{
    if (! modal || (key != juce::KeyPress::escapeKey && key != juce::KeyPress::returnKey))
        return DocumentWindow::keyPressed (key);
    closeButtonPressed();
    return true;
}

void CQNCommonDialog::mouseDown (const juce::MouseEvent& event)
{
    drags = event.originalComponent == this;
    if (drags)
        dragger.startDraggingComponent (this, event);
}

void CQNCommonDialog::mouseDrag (const juce::MouseEvent& event)
{
    if (drags)
        dragger.dragComponent (this, event, nullptr);
}

//==============================================================================

CHvButton::CHvButton (const juce::String& text, juce::Colour f, float c, float size) : TextButton (text), fill (f), corner (c), fontSize (size) {}

void CHvButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    g.setColour (over || down ? fill.brighter (0.2f) : fill);
    g.fillRoundedRectangle (getLocalBounds().toFloat(), corner);
    g.setColour (juce::Colours::white);
    g.setFont (yaHei (fontSize));
    g.drawText (getButtonText(), getLocalBounds(), juce::Justification::centred);
}

CTipComponent::CTipComponent (const juce::String& t, const juce::String& caption) : text (t), button (caption, juce::Colour (0xff3b7eee), 0.0f, 17.0f)
{
    addAndMakeVisible (button);
    button.setWantsKeyboardFocus (false);                   // the user may be typing elsewhere while this comes up
    button.onClick = [this] { findParentComponentOfClass<CQNCommonDialog>()->exitModalState (1); };
}

CTipSuccessComponent::CTipSuccessComponent() : CTipComponent (L"已升级至最新版本。", L"确定") {}

void CTipComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colours::black);
    g.setFont (yaHei (20.0f));
    g.drawFittedText (text, 20, 25, getWidth() - 40, 80, juce::Justification::topLeft, 3);
}

void CTipComponent::resized()
{
    button.setBounds (getWidth() - 112, 120, 96, 28);
}

MsgComponent::MsgComponent (const juce::String& text) : icon (loadPicture ("popup_icon_warning_red.png"))
{
    addAndMakeVisible (label);
    label.setFont (yaHei (16.0f));
    label.setColour (juce::Label::textColourId, juce::Colours::black);
    label.setJustificationType (juce::Justification::centred);
    label.setText (text.trimEnd(), juce::dontSendNotification);
}

void MsgComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    if (icon.isValid())
        g.drawImageWithin (icon, (getWidth() - 80) / 2, getHeight() / 5, 80, 80, juce::RectanglePlacement::centred);
}

void MsgComponent::resized()
{
    label.setBounds (0, getHeight() / 2 + 30, getWidth(), 50);
}

//==============================================================================

static int showTip (CTipComponent&& content, bool takesKeys)
{
    return CQNCommonDialog (CQNCommonDialog::sharedTitle, content, juce::DocumentWindow::closeButton, 480, 190).runModal (takesKeys);
}

void showSuccessDialog()
{
    showTip (CTipSuccessComponent(), true);
}

// Its user may be in the middle of an order.
bool askToEndClient()
{
    return showTip ({ juce::String (L"新版本已下载。交易系统正在运行，需要先退出才能升级。"), juce::String (L"退出并升级") }, false) == 1;
}

void showFailureDialog (const juce::String& text)
{
    MsgComponent content (text);
    CQNCommonDialog (CQNCommonDialog::sharedTitle, content, juce::DocumentWindow::closeButton, 420, 260).runModal();
}
