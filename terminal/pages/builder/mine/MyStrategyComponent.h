/*
 * Declares a form page that owns its buttons and list but reads its rows from shared data, polling
 * on a private timer.
 */
#pragma once

// "我创建的策略": the user's saved selection strategies with what they earn by now; to open, delete or make one. Message thread.

#include <memory>

#include "frame/page/FormPage.h"
#include "quotelist/StrategyRowsView.h"
#include "widgets/buttons/SubHvButton.h"

class MyStrategyComponent final : public FormPage, private juce::Timer
{
public:
    MyStrategyComponent (const juce::String& componentName, const juce::String& secondName, PageState callback = {});
    ~MyStrategyComponent() override;

    // The page gets the key first; the list sees it only if the page has not used it.
    bool keyPressed (const juce::KeyPress& key) override        { return FormPage::keyPressed (key) || list.keyPressed (key); }
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void setUpList();
    void fillCell (int row, const juce::String& key, quote_data::stUserDefineItem&) const;
    void showRows();
    void listChanged (int operation, unsigned status);
    void createStrategy();
    void timerCallback() override;

    juce::Label titleLabel;
    SubHvButton deleteButton;
    CHvButton createButton;
    StrategyRowsView list;
    // What each add returned in the constructor; the destructor passes them to remove.
    int rowsListener, rowListener, figuresListener, listListener;
};
