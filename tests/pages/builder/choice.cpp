#include <gtest/gtest.h>

#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/builder/choice/ConditionCommonDialogView.h"
#include "pages/builder/choice/ConditionText.h"

namespace {

st_xgFactor factor (const juce::String& title, const juce::String& id, const juce::String& pid, std::vector<st_xgFactor> children = {})
{
    st_xgFactor f;
    f.title = title;
    f.id = id;
    f.pid = pid;
    f.hasChild = ! children.empty();
    f.children = std::move (children);
    return f;
}

st_xgFactor range (const juce::String& id, const juce::String& pid, const juce::String& unit = "%", int decimals = 2)
{
    auto f = factor (L"自定义", id, pid);
    f.canCustom = true;
    f.canCustomUnit = unit;
    f.canCustomPointLength = decimals;
    return f;
}

juce::String chosenOf (ConditionCommonDialogView& view)
{
    juce::StringArray options;
    for (auto& option : view.getDialog().getSelectedFactors())
        options.add (describeOption (option));
    return options.joinIntoString (" | ");
}

struct Choice : testing::Test
{
    void open (const st_xgFactor& condition)
    {
        view = std::make_unique<ConditionCommonDialogView> (condition);
        test::show (*view, 400, 480);
    }

    juce::Button& button (const juce::String& text)
    {
        auto* found = test::findButton (*view, text);
        if (found == nullptr)
            throw std::logic_error (("no button " + text).toStdString());
        return *found;
    }

    void press (const juce::String& text)   { test::click (button (text), { 5.0f, 5.0f }); }

    void pressCorner (const juce::String& text)
    {
        auto& option = button (text);
        test::click (option, { float (option.getWidth() - 5), float (option.getHeight() - 5) });
    }

    void type (int box, const juce::String& text)
    {
        std::vector<juce::TextEditor*> boxes;
        test::find<juce::TextEditor> (*view, [&] (juce::TextEditor& b) { return boxes.push_back (&b), false; });
        boxes.at (size_t (box))->setText (text, true);
        juce::MessageManager::getInstance()->runDispatchLoopUntil (20);
    }

    juce::Point<int> placeOf (juce::Component& part) { return view->getLocalPoint (&part, juce::Point<int> (5, 5)); }

    const test::Theme theme { 0 };
    std::unique_ptr<ConditionCommonDialogView> view;
};

}

TEST_F (Choice, AnOptionWithValuesIsChosenByOneOfThem)
{
    open (factor ("F", "2", {}, { factor ("A", "21", "2", { factor ("a1", "2101", "21"), factor ("a2", "2102", "21") }), factor ("B", "22", "2") }));
    auto& ok = button (L"确定");

    press ("A");
    EXPECT_EQ (chosenOf (*view), "");
    EXPECT_FALSE (ok.isEnabled());
    press ("a1");
    EXPECT_EQ (chosenOf (*view), "A:a1");
    EXPECT_TRUE (ok.isEnabled());
    EXPECT_TRUE (button ("A").getToggleState()) << "what is chosen below shows above";
    press ("a2");
    EXPECT_EQ (chosenOf (*view), "A:a2");
    press ("B");
    EXPECT_EQ (chosenOf (*view), "B");
    EXPECT_FALSE (button ("A").getToggleState());
    pressCorner ("B");
    EXPECT_EQ (chosenOf (*view), "");
    EXPECT_FALSE (ok.isEnabled());
}

TEST_F (Choice, FiguresOfAnOptionKeepAValueEach)
{
    const auto figure = [] (const char* title, const char* id) { return factor (title, id, "219401", { factor (juce::String (title) + "x", juce::String (id) + "01", id),
                                                                                                         factor (juce::String (title) + "y", juce::String (id) + "02", id) }); };
    auto condition = factor ("F", "2194", {}, { factor ("A", "219401", "2194", { figure ("r", "21940101"), figure ("s", "21940102") }) });
    condition.childHasMultipleChoices = true;
    open (condition);
    for (auto* text : { "A", "rx", "sy", "ry" })
        press (text);
    EXPECT_EQ (chosenOf (*view), "A:rry,ssy");

    const auto saved = view->getDialog().getSelectedFactors();
    open (condition);
    view->getDialog().setSelectedFactors (saved);
    press ("A");
    EXPECT_TRUE (button ("ry").getToggleState());
    EXPECT_FALSE (button ("rx").getToggleState());
    press ("sx");
    EXPECT_EQ (chosenOf (*view), "A:rry,ssx");
}

TEST_F (Choice, ATypedRangeStandsBesideReadyMadeOptions)
{
    auto condition = factor ("F", "3", {}, { factor ("low", "301", "3"), factor ("high", "302", "3"), range ("399", "3") });
    condition.childHasMultipleChoices = true;
    open (condition);
    press ("low");
    type (0, "0012.345");
    EXPECT_EQ (chosenOf (*view), "low") << "half of a range is none";
    type (1, "20");
    EXPECT_EQ (chosenOf (*view), juce::String (L"low | 自定义:12.34%-20%"));
    press ("high");
    EXPECT_EQ (chosenOf (*view), juce::String (L"low | 自定义:12.34%-20% | high"));
    EXPECT_EQ (view->findRangeFault(), "");
    type (0, "20");
    EXPECT_EQ (view->findRangeFault(), juce::String (L"输入的最小值不能大于等于最大值"));
    type (0, "");
    EXPECT_EQ (chosenOf (*view), "low | high") << "an emptied box takes it back";
    type (0, "10000000");
    type (1, "20000000");
    EXPECT_EQ (view->findRangeFault(), juce::String (L"您输入的最大值不能大于10000000"));

    condition.childHasMultipleChoices = false;
    open (condition);
    press ("low");
    type (0, "1");
    type (1, "2");
    EXPECT_EQ (chosenOf (*view), juce::String (L"自定义:1%-2%"));
    press ("high");
    EXPECT_EQ (chosenOf (*view), "high");
}

TEST_F (Choice, IsConfirmedByReturnUnlessAButtonHasTheKeys)
{
    for (const auto& [tabs, result] : { std::pair (0, 1), { 1, 1 }, { 2, 0 } })        // behind the range stands "确定", then "取消"
    {
        view = std::make_unique<ConditionCommonDialogView> (factor ("F", "3", {}, { range ("399", "3") }));
        juce::Timer::callAfterDelay (50, [this, tabs = tabs]
        {
            type (0, "1");
            auto* last = test::find<juce::TextEditor> (*view, [] (auto& box) { return box.isEmpty(); });
            EXPECT_TRUE (test::waitFor ([&] { last->grabKeyboardFocus(); return last->hasKeyboardFocus (false); }));
            type (1, "2");
            for (int i = 0; i < tabs; ++i)
                test::press (*view, juce::KeyPress (juce::KeyPress::tabKey));
            test::press (*view, juce::KeyPress (juce::KeyPress::returnKey));
            if (! test::waitFor ([] { return juce::Component::getCurrentlyModalComponent() == nullptr; }))
                juce::Component::getCurrentlyModalComponent()->exitModalState (-1);
        });
        EXPECT_EQ (runConditionDialog ("F", *view), result) << tabs;
    }
}

// Nobody sees that a button has them.
TEST_F (Choice, AClickGivesTheKeysToNoButton)
{
    const struct { const char* name; std::function<juce::Point<int>()> place; juce::String chosen; } cases[] {
        { "an option", [this] { return placeOf (button ("third")); }, "low | high | third" },
        { "a chip",    [this] { return placeOf (*test::find<SingleSelectItem> (*view)); }, "high" },
        { "beside",    [] { return juce::Point<int> (200, 350); }, "low | high" } };
    for (auto& one : cases)
    {
        auto condition = factor ("F", "3", {}, { factor ("low", "301", "3"), factor ("high", "302", "3"), factor ("third", "303", "3") });
        condition.childHasMultipleChoices = true;
        view = std::make_unique<ConditionCommonDialogView> (condition);
        view->getDialog().setSelectedFactors ({ condition.children[0], condition.children[1] });
        juce::Timer::callAfterDelay (50, [&]
        {
            auto& dialog = *juce::Component::getCurrentlyModalComponent();
            EXPECT_TRUE (test::waitFor ([&] { return view->hasKeyboardFocus (false); }));
            EXPECT_TRUE (test::waitFor ([&] { test::click (*view, one.place().toFloat()); return chosenOf (*view) == one.chosen; }));
            EXPECT_TRUE (test::waitFor ([&] { test::press (*view, juce::KeyPress (juce::KeyPress::returnKey)); return ! dialog.isCurrentlyModal (false); }));
            dialog.exitModalState (0);
        });
        EXPECT_EQ (runConditionDialog ("F", *view), 1) << one.name;
        EXPECT_EQ (chosenOf (*view), one.chosen) << one.name;
    }
}

TEST_F (Choice, IsReadAsOneSentence)
{
    auto condition = factor ("F", "2", {}, { factor ("A", "21", "2", { factor ("a1", "2101", "21") }), factor ("B", "22", "2", { range ("2299", "22", L"亿") }) });
    condition.children[1].children[0].minInputValue = "1";
    condition.children[1].children[0].maxInputValue = "2";
    condition.defAndOr = 1;
    EXPECT_EQ (describeCondition (condition), juce::String (L"A:a1 且 B:1亿-2亿；"));
    condition.defAndOr = 2;
    EXPECT_EQ (describeCondition (condition), juce::String (L"A:a1 或 B:1亿-2亿；"));
    condition.children = { condition.children[1].children[0] };
    EXPECT_EQ (describeCondition (condition), juce::String (L"自定义:1亿-2亿"));
    EXPECT_EQ (describeCondition (factor ("F", "2", {})), "");
}
