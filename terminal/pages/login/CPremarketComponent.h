#pragma once

// Covers the main window while the day's data are fetched, and always gives it back: when they are there, when the user
// goes on without them, or when it takes too long. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "frame/PageServices.h"
#include "pages/login/PreMarket_Data.h"
#include "widgets/buttons/CHvButton.h"

// What the user may do when the data did not come.
class CPremarketFailComponent : public juce::Component
{
public:
    enum Choice { loadAgain, usePreset };
    enum Mode { againOnly, both };

    CPremarketFailComponent();

    std::function<void (int choice)> onFailChoice;

    void setMode (int);                                         // also sets the height of the window around it
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void choose (Choice, Mode next);

    CHvButton againButton, presetButton;
    int mode = againOnly;
};

// The small window with the progress bar. The bar follows the clock: the library tells of no progress.
class CPremarketLoadingComponent : public juce::Component,
                                   private PreMarket_Data::Listener,
                                   private juce::MultiTimer
{
public:
    CPremarketLoadingComponent();
    ~CPremarketLoadingComponent() override;

    std::function<void()> onLoadingFinished;

    void startDownload();
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    enum Timer { fillBar = 1, showFullBar, giveUp };

    void onPremarketLoaded() override;
    void onPremarketFailed() override;
    void timerCallback (int timer) override;
    void finish();

    juce::ImageComponent icon;
    double progress = 0.0;
    juce::ProgressBar progressBar { progress };
    CPremarketFailComponent failure;
    int failureCount = 0;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CPremarketLoadingComponent)
};

class CPremarketComponent : public PremarketPanel
{
public:
    CPremarketComponent();

    bool start() override;
    void paint (juce::Graphics& g) override     { g.fillAll (juce::Colours::black.withAlpha (0.3f)); }
    void resized() override;

private:
    void onLoadingFinished();

    CPremarketLoadingComponent loading;
};
