#include <gtest/gtest.h>

#include "harness/ChartBars.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/kchart/dialogs/CFormulaParamter.h"

namespace {

template <class T>
std::vector<T*> childrenOf (juce::Component& parent)
{
    std::vector<T*> found;
    for (auto* child : parent.getChildren())
        if (auto* one = dynamic_cast<T*> (child))
            found.push_back (one);
    return found;
}

std::vector<float> valuesOf (const char* name)
{
    std::vector<float> values;
    for (const auto& param : CFormulaMgr::getInstance()->findFormula (name)->getParams())
        values.push_back (param.getValue());
    return values;
}

}

TEST (Parameters, changeTheFormulaAtOnce)
{
    const test::Theme theme (0);
    test::loadFormulas();
    const auto page = makeParameterRows ("MACD");
    int changes = 0;
    page->onChange = [&] { ++changes; };
    test::show (*page, page->getWidth(), page->getHeight());
    const auto editors = childrenOf<combinButton> (*page);
    ASSERT_EQ (editors.size(), 3u);

    auto& text = *childrenOf<juce::TextEditor> (*editors[0])[0];
    for (const int digit : { 7, 8 })
    {
        test::click (text, { 5.0f * float (digit), 10 });          // not twice in one place
        test::press (text, juce::KeyPress ('0' + digit, {}, juce::juce_wchar ('0' + digit)));
        EXPECT_TRUE (test::waitFor ([&] { return valuesOf ("MACD")[0] == float (digit); })) << "not in place of the one before";
    }
    changes = 0;
    text.setText ("15", true);
    ASSERT_TRUE (test::waitFor ([&] { return changes > 0; }));
    EXPECT_EQ (valuesOf ("MACD"), (std::vector<float> { 15, 26, 9 }));
    childrenOf<upButton> (*editors[0])[0]->triggerClick();
    ASSERT_TRUE (test::waitFor ([&] { return valuesOf ("MACD")[0] == 16; }));
    page->restoreDefaults();
    EXPECT_EQ (valuesOf ("MACD"), (std::vector<float> { 12, 26, 9 }));
}

TEST (Parameters, ofMovingAveragesChooseTheLines)
{
    const test::Theme theme (0);
    test::loadFormulas();
    const auto page = makeParameterRows ("MA");
    page->restoreDefaults();
    auto boxes = childrenOf<SelectButton> (*page);
    ASSERT_EQ (boxes.size(), 6u);
    ASSERT_EQ (valuesOf ("MA"), (std::vector<float> { 5, 10, 20, 60, 120, 250, 4 }));

    // Without the second line the others move up, and keep their values.
    boxes[1]->setSelected (false);
    boxes[1]->selectionChanged();
    EXPECT_EQ (valuesOf ("MA"), (std::vector<float> { 5, 20, 60, 10, 120, 250, 3 }));
    childrenOf<juce::TextEditor> (*childrenOf<combinButton> (*page)[2])[0]->setText ("30", true);
    EXPECT_TRUE (test::waitFor ([] { return valuesOf ("MA")[1] == 30; })) << "the third row is the second line now";
    page->restoreDefaults();
    EXPECT_EQ (valuesOf ("MA"), (std::vector<float> { 5, 10, 20, 60, 120, 250, 4 }));

    auto& formulas = *CFormulaMgr::getInstance();
    const auto own = formulas.findFormula ("MA")->clone();
    own->setSourceText ("MA13:MA(C,13); MA34:MA(C,34);");
    formulas.change (formulas.findFormula ("MA"), *own);
    EXPECT_TRUE (childrenOf<SelectButton> (*makeParameterRows ("MA")).empty()) << "its last parameter is no number of lines";
    formulas.restoreShipped ("MA");

    CFormulaParamter panel;
    panel.setTabs ({ "MA", "MACD" });
    panel.setSize (400, 460);
    test::keepPicture (test::picture (panel), "parameters");
}

TEST (Parameters, areNumbersWithinTheirLimits)
{
    const test::Theme theme (0);
    struct Answer : juce::Timer
    {
        Answer()                         { startTimer (5); }
        void timerCallback() override
        {
            if (auto* prompt = juce::Component::getCurrentlyModalComponent())
                prompt->exitModalState (0);
        }
    } answer;

    FormulaParam parameter;
    parameter.name = "N";
    parameter.minimum = 1;
    parameter.maximum = 100;
    parameter.defaultValue = 500;
    combinButton field (parameter);
    auto& text = *childrenOf<juce::TextEditor> (field)[0];
    const struct { const char* typed; const char* left; } rows[] = { { "12", "12" }, { "1.", "1." }, { "1..5", "" }, { "1a2", "" }, { "120", "100" } };
    for (const auto& row : rows)
    {
        text.setText (row.typed, true);
        test::runLoop (1);
        EXPECT_TRUE (test::waitFor ([&] { return text.getText() == row.left; })) << row.typed;
    }
}
