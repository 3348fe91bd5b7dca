#include "pages/login/CPremarketComponent.h"

#include "sys/Files.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

using juce::Colour;

static constexpr int windowWidth = 400, lowHeight = 156, highHeight = 239, titleHeight = 30;
static const Colour red (0xfff92400), titleColour (0xff3a4052);

CPremarketFailComponent::CPremarketFailComponent() : againButton (juce::String (L"重新加载")), presetButton (juce::String (L"使用预置盘前数据"))
{
    againButton.setColour (colours::buttonBackground, red);
    againButton.setColour (colours::buttonBackgroundOver, Colour (0xffff9786));
    presetButton.setColour (colours::buttonBackground, juce::Colours::transparentBlack);
    presetButton.setColour (colours::buttonBackgroundOver, Colour (0xffffedea));
    for (const auto id : { colours::buttonText, colours::buttonTextOver, colours::buttonOutline, colours::buttonOutlineOver })
        presetButton.setColour (id, red);
    againButton.onClick = [this] { choose (loadAgain, both); };
    presetButton.onClick = [this] { choose (usePreset, againOnly); };
    for (auto* button : { &againButton, &presetButton })
    {
        button->setFont (makeYaHeiFont (21.0f));
        addAndMakeVisible (button);
    }
}

void CPremarketFailComponent::choose (Choice choice, Mode next)
{
    setMode (next);
    if (const auto tell = onFailChoice)
        tell (choice);
}

void CPremarketFailComponent::setMode (int next)
{
    mode = next;
    if (auto* window = getParentComponent())
        window->setSize (windowWidth, mode == both ? highHeight : lowHeight);
    presetButton.setVisible (mode == both);
    resized();
    repaint();
}

void CPremarketFailComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (Colour (0xff333333));
    g.setFont (makeYaHeiFont (21.0f));
    g.drawText (juce::String (L"数据加载失败") + (mode == both ? L" 请检查您的网络" : L""), 0, 30, getWidth(), 25, juce::Justification::centred);
    if (mode != both)
        return;
    const auto hint = juce::String (L"温馨提示:使用预置盘前数据,可能会导致未知错误,\n请您及时联系客服为您解决加载失败问题~\n客服电话：")
                    + juce::String::fromUTF8 (sys::setting ("customerServicePhone").c_str());
    drawWrappedText (g, hint, makeYaHeiFont (19.0f), Colour (0xff666666), { 30, 122, getWidth() - 40, getHeight() - 124 }, juce::Justification::topLeft);
}

void CPremarketFailComponent::resized()
{
    if (mode == both)
    {
        presetButton.setBounds (40, 65, 180, 40);
        againButton.setBounds (225, 65, 135, 40);
    }
    else
        againButton.setBounds (110, 65, 180, 40);
}

//==============================================================================

CPremarketLoadingComponent::CPremarketLoadingComponent()
{
    ImageSetMgr::setImage (&icon, pictures::logoAbout);
    icon.setImagePlacement (juce::RectanglePlacement::stretchToFit);
    progressBar.setColour (juce::ProgressBar::backgroundColourId, Colour (0xffcccccc));
    progressBar.setColour (juce::ProgressBar::foregroundColourId, red);
    failure.onFailChoice = [this] (int choice) { choice == CPremarketFailComponent::loadAgain ? startDownload() : finish(); };
    addAndMakeVisible (icon);
    addAndMakeVisible (progressBar);
    addChildComponent (failure);
    setSize (windowWidth, lowHeight);
}

CPremarketLoadingComponent::~CPremarketLoadingComponent()
{
    PreMarket_Data::getInstance()->clearListener();
}

void CPremarketLoadingComponent::startDownload()
{
    for (const auto timer : { showFullBar, giveUp })            // of the attempt before this one
        stopTimer (timer);
    failure.setVisible (false);
    progress = 0.0;
    startTimer (fillBar, 50);
    PreMarket_Data::getInstance()->setListener (this);
    PreMarket_Data::getInstance()->start();
}

void CPremarketLoadingComponent::timerCallback (int timer)
{
    if (timer != fillBar)
        return finish();
    progress += 0.9 / 200;                                      // 90 % after ten seconds
    if (progress < 0.9)
        return;
    progress = 0.9;
    stopTimer (fillBar);
    startTimer (giveUp, 120000);
}

void CPremarketLoadingComponent::onPremarketLoaded()
{
    stopTimer (fillBar);
    stopTimer (giveUp);
    progress = 1.0;
    startTimer (showFullBar, 200);
}

void CPremarketLoadingComponent::onPremarketFailed()
{
    stopTimer (fillBar);
    failure.setVisible (true);
    failure.setMode (failureCount++ > 2 ? CPremarketFailComponent::both : CPremarketFailComponent::againOnly);
}

void CPremarketLoadingComponent::finish()
{
    for (const auto timer : { fillBar, showFullBar, giveUp })
        stopTimer (timer);
    if (const auto tell = onLoadingFinished)
        tell();
}

void CPremarketLoadingComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (titleColour);
    g.fillRect (0, 0, getWidth(), titleHeight);
    g.drawRect (getLocalBounds());
    g.setColour (juce::Colours::white);
    g.setFont (makeYaHeiFont (22.0f));
    g.drawText (L"下载盘前数据", 37, 0, 200, titleHeight - 1, juce::Justification::centredLeft);
}

void CPremarketLoadingComponent::resized()
{
    icon.setBounds (9, (titleHeight - 22) / 2, 22, 22);
    progressBar.setBounds (13, (getHeight() - titleHeight - 20) / 2 + titleHeight, getWidth() - 26, 20);
    failure.setBounds (getLocalBounds().withTrimmedTop (titleHeight).reduced (1));
}

//==============================================================================

CPremarketComponent::CPremarketComponent()
{
    loading.onLoadingFinished = [this] { onLoadingFinished(); };
    addAndMakeVisible (loading);
}

bool CPremarketComponent::start()
{
    loading.startDownload();
    return true;
}

void CPremarketComponent::onLoadingFinished()
{
    setVisible (false);
    if (const auto tell = onFinished)
        tell();
}

void CPremarketComponent::resized()
{
    loading.setCentrePosition (getLocalBounds().getCentre());
}
