#pragma once

// The strip over the terminal's pages: who is signed in, refresh, lock, size, close. Message thread.

#include "pages/trade/TradeStyle.h"
#include "widgets/tips/TipComponent.h"

// Points to where a click takes the terminal's upper edge.
class CUpDownBtn : public juce::ImageButton
{
public:
    CUpDownBtn();
    std::function<void (bool wasShowingUp)> onToggled;
    void setShowingUp (bool);
    bool keyPressed (const juce::KeyPress&) override;

private:
    void clicked() override;
    bool showingUp = true;
};

// A text with a small picture before it.
class CImageBtn : public CHvButton
{
public:
    explicit CImageBtn (const juce::String& text) : CHvButton (text)  { leftIndent = 27; }
    void setImage (const juce::Image&);
    void resized() override;

private:
    juce::ImageComponent picture;
};

class CTradeTitle : public juce::Component
{
public:
    CTradeTitle();
    ~CTradeTitle() override;

    std::function<void()> onRefresh, onLock, onClose;
    std::function<void (bool)> onUpDownToggled;                 // true: larger

    juce::String getAccountText() const     { return accountLabel.getButtonText(); }
    void setMaximised (bool isMaximised)    { upDown.setShowingUp (! isMaximised); }

    void paint (juce::Graphics& g) override { g.fillAll (trade::ground); }
    void resized() override;
    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override           { accountTip.setVisible (false); }

private:
    void showAccount();

    juce::ImageButton closeButton;
    CUpDownBtn upDown;
    CHvButton nameLabel, accountLabel, refreshButton { juce::String (L"刷新") };
    CImageBtn lockButton { juce::String (L"锁屏") };
    TipComponentExx accountTip { juce::String() };
    int accountsCallback = -1;
};
