/*
 * Puts a title bar above six cards that share one strategy. Four of the cards work on a single
 * data object that the page creates, while those for logic and results are given the record alone.
 * The page keeps its own copy of the record, which the title bar's two buttons act on.
 */
#pragma once

// The page of one saved selection strategy: what it has earned, holds and consists of, in cards one below the other. The page
// around it scrolls. Message thread.

#include <memory>

#include "data/strategy/MyStrategyData.h"
#include "frame/page/FormPage.h"
#include "pages/builder/mine/XGBackTestComponent.h"
#include "pages/builder/mine/XGIncomeOveriew.h"
#include "pages/builder/mine/XGPositionList.h"
#include "pages/builder/mine/XGResultList.h"
#include "pages/builder/mine/XGStrategyLogic.h"

// Leaves the work to its owner: the buttons call the two callbacks, and a click does nothing while
// its callback is empty.
class XGStrategyTitle final : public juce::Component
{
public:
    XGStrategyTitle();

    std::function<void()> onDelete, onCopyAndEdit;
    void setName (const juce::String& name)                     { nameLabel.setText (name, juce::dontSendNotification); }

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::Label nameLabel;
    std::unique_ptr<CHvButton> deleteButton, copyButton;
};

class XGStrategyDetailComoponent final : public FormPage
{
public:
    XGStrategyDetailComoponent (const juce::String& componentName, const juce::String& secondName, PageState callback = {});
    ~XGStrategyDetailComoponent() override;

    void setStrategy (const MyStrategyItem&);

    void handleMessage (const juce::Message&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void showStrategy (const juce::String& id);
    void deleteStrategy();
    void copyStrategy();

    MyStrategyItem strategy;
    juce::String wantedId;                                      // its record has not come yet
    int listListener = -1;
    // True while resized() places the cards, so that a call from within it returns at once.
    bool isPlacing = false;
    // Must stay above the cards: members are built in this order and destroyed in reverse, so the
    // references that the cards hold remain valid for their whole life.
    const std::shared_ptr<XGStrategyDetailData> data = std::make_shared<XGStrategyDetailData>();

    XGStrategyTitle title;
    XGSrategyOverview overview { *data };
    XGIncomeOveriew income { *data };
    XGPositionList positions { *data };
    XGBackTestComponent backTest { *data, getComponentName() };
    XGStrategyLogic logic;
    XGResultList results;
};
