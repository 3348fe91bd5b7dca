#include "pages/backtest/BacktestSettingsBar.h"

#include "widgets/inputs/NumberText.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Labels.h"
#include "widgets/looks/Palette.h"

static const juce::Colour text (0xfff0f0f0), outline (0xff363636), blue (palette::blue), faint (0xffabaeb0), warning (0xfff04848);
static constexpr int leastCapital = 100, mostCapital = 100000000;

static void setColours (juce::Component& component, std::initializer_list<std::pair<int, juce::Colour>> list)
{
    for (const auto& [id, colour] : list)
        component.setColour (id, colour);
}

BacktestSettingsBar::BacktestSettingsBar() : runButton (L"回测一下"), saveButton (L"保存"), periodBar (true)
{
    const auto font = [] (float height) { return makeYaHeiFont (height); };
    setUpLabel (titleLabel, L"回测设置", makeYaHeiFont (25.0f, juce::Font::bold), text);
    setUpLabel (benchmarkLabel, L"基准指数", font (19.0f), text);
    setUpLabel (periodLabel, L"回测周期", font (19.0f), text);
    setUpLabel (capitalLabel, L"股票资金", font (19.0f), text);
    setUpLabel (unitLabel, L"元", font (17.0f), text);
    setUpLabel (capitalWarning, L"请输入100到100,000,000之间的数值", font (16.0f), warning);

    for (const auto& index : benchmarkIndices)
        benchmarkBox.addItem (index.name, benchmarkBox.getNumItems() + 1);
    setColours (benchmarkBox, { { juce::ComboBox::textColourId, text }, { juce::ComboBox::backgroundColourId, juce::Colours::black },
                                { juce::ComboBox::outlineColourId, outline }, { juce::ComboBox::focusedOutlineColourId, outline },
                                { juce::ComboBox::arrowColourId, juce::Colour (0xff777777) }, { juce::ComboBox::buttonColourId, outline } });

    benchmarkBox.setLookAndFeel (&benchmarkBoxLook);

    periodBar.setBackgroundColour (juce::Colours::black);
    periodBar.setFont (font (17.0f));
    periodBar.setRecentMonths (12);

    using Editor = juce::TextEditor;
    setColours (capitalEditor, { { Editor::outlineColourId, outline }, { Editor::focusedOutlineColourId, outline }, { Editor::backgroundColourId, juce::Colours::black },
                                 { Editor::highlightColourId, blue }, { Editor::highlightedTextColourId, juce::Colour (0xffcccccc) },
                                 { Editor::textColourId, text }, { juce::CaretComponent::caretColourId, text } });
    capitalEditor.setFont (font (20.0f));
    capitalEditor.setIndents (4, 4);
    takeNumbers (capitalEditor, 9);
    capitalEditor.onTextChange = [this] { capitalTyped(); };
    capitalEditor.onReturnKey = [this] { runButton.triggerClick(); };

    for (auto* button : { &runButton, &saveButton })
    {
        button->setFont (font (16.0f));
        button->setCornerSize (3.0f);
        setColours (*button, { { colours::buttonBackground, juce::Colour (0xff2360c6) }, { colours::buttonBackgroundOver, juce::Colour (0xff2c68cd) },
                               { colours::buttonBackgroundOn, juce::Colour (0xff2c68cd) }, { colours::buttonText, juce::Colours::white },
                               { colours::buttonTextOver, juce::Colours::white }, { colours::buttonTextOn, juce::Colours::white },
                               { colours::buttonBackgroundDisabled, blue.withAlpha (0.3f) }, { colours::buttonTextDisabled, faint } });
    }

    for (auto* child : std::initializer_list<juce::Component*> { &titleLabel, &benchmarkLabel, &periodLabel, &capitalLabel, &benchmarkBox, &periodBar,
                                                                 &capitalEditor, &unitLabel, &runButton, &saveButton })
        addAndMakeVisible (child);
    addChildComponent (capitalWarning);
}

BacktestSettingsBar::~BacktestSettingsBar()
{
    benchmarkBox.setLookAndFeel (nullptr);
}

BacktestSettings BacktestSettingsBar::getSettings() const
{
    BacktestSettings settings;
    if (const auto index = benchmarkBox.getSelectedItemIndex(); index >= 0)
        settings.benchmarkCode = benchmarkIndices[index].code;
    juce::int64 from, to;
    periodBar.getDateTimes (from, to);
    settings.startTime = from;
    settings.endTime = to;
    settings.initialCapital = capitalEditor.getText().getIntValue();
    return settings;
}

void BacktestSettingsBar::showBenchmark (const juce::String& code)
{
    for (int i = 0; i < benchmarkBox.getNumItems(); ++i)
        if (code == benchmarkIndices[i].code)
            benchmarkBox.setSelectedItemIndex (i, juce::dontSendNotification);
}

void BacktestSettingsBar::showPeriod (std::int64_t startTime, std::int64_t endTime)
{
    periodBar.setRange (dateOfSeconds (startTime), dateOfSeconds (endTime));
}

void BacktestSettingsBar::showCapital (int yuan)
{
    capitalEditor.setText (juce::String (yuan), false);
    capitalTyped();
}

void BacktestSettingsBar::capitalTyped()
{
    const auto typed = capitalEditor.getText();
    replaceTyped (capitalEditor, typed.getLargeIntValue() > mostCapital ? juce::String (mostCapital) : cleanNumber (typed, 0));
    const auto capital = capitalEditor.getText().getIntValue();
    capitalWarning.setVisible (capital < leastCapital);
    if (onCapitalChanged)
        onCapitalChanged (capital);
}

void BacktestSettingsBar::resized()
{
    titleLabel.setBounds (20, 16, 110, 24);
    const auto top = titleLabel.getBottom() + 17;

    // Fields give way before the buttons do.
    constexpr int labels = 66, widest = 240, rest = 20 + 3 * (labels + 10) + 2 * 20 + 34 + 80 + 10 + 56 + 20;
    const auto field = juce::jlimit (120, widest, (getWidth() - rest) / 3);
    int x = titleLabel.getX();
    const auto place = [&] (juce::Component& c, int gap, int width)
    {
        c.setBounds (x + gap, top, width, 32);
        x = c.getRight();
    };
    place (benchmarkLabel, 0, labels + 10);
    place (benchmarkBox, 0, field);
    place (periodLabel, 20, labels + 10);
    place (periodBar, 0, field);
    place (capitalLabel, 20, labels + 10);
    place (capitalEditor, 0, field);
    unitLabel.setBounds (x - 20, top, 17, 32);
    place (runButton, 34, 80);
    place (saveButton, 10, 56);
    capitalWarning.setBounds (capitalEditor.getX(), capitalEditor.getBottom() + 4, textWidth (capitalWarning.getFont(), capitalWarning.getText()) + 10, 18);
}
