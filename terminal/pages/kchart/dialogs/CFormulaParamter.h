#pragma once

// "指标参数设置": the parameters of the formulas that a chart shows, a tab each. Changes show at once. The
// chart window makes one for each opening, runs it in a dialog of 400 x 460, and then writes the parameters:
//
//     CFormulaParamter panel;  panel.setTabs (names);  panel.setChangeCallback (…);  panel.setSize (400, 460);
//     CQNCommonDialog (L"指标参数设置", &panel).runModal();
//     CFormulaMgr::getInstance()->saveParameterFile();
//
// Message thread.

#include <functional>
#include <memory>

#include "pages/kchart/dialogs/ParamterComponent.h"
#include "widgets/buttons/CHvButton.h"

class QNTabBarCtrl : public juce::TabbedButtonBar
{
public:
    QNTabBarCtrl() : juce::TabbedButtonBar (TabsAtTop) {}
    std::function<void (const juce::String& name)> onTabSelected;
    void currentTabChanged (int, const juce::String& name) override
    {
        if (onTabSelected)
            onTabSelected (name);
    }
};

class QNViewPort : public juce::Viewport
{
public:
    void paintOverChildren (juce::Graphics&) override;          // a frame that is open towards the tabs
};

class CFormulaParamter : public juce::Component
{
public:
    CFormulaParamter();

    void setTabs (const juce::StringArray& formulaNames);
    void setChangeCallback (std::function<void (const juce::String& formulaName)> f) { changed = std::move (f); }

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void showFormula (const juce::String& name);

    std::function<void (const juce::String&)> changed;
    QNTabBarCtrl tabs;
    std::unique_ptr<ParamterComponent> page;
    QNViewPort viewPort;                                        // goes before the page that it shows
    CHvButton okButton { juce::String (L"确 定") }, restoreButton { juce::String (L"恢复默认值") };
    juce::Label hint;
};
