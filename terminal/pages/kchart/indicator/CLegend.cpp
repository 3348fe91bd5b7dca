/*
 * Fills a row of labels with the title of a formula and the values of its lines at one bar. update
 * chooses the title by kind, keeps the data as source and calls refresh, which reads names, values
 * and colours again and ends in resized to lay the row out. source is a plain pointer read at
 * later refreshes, so the data must live until another update replaces it.
 */
#include "pages/kchart/indicator/CLegend.h"

#include "data/quotes/Numbers.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Colours.h"

CLegend::CLegend()
{
    setInterceptsMouseClicks (false, false);
    for (auto* title : { &indicatorTitle, &traderTitle, &selectorTitle })
    {
        title->setFont (font);
        title->setJustificationType (juce::Justification::centredLeft);
        addChildComponent (title);
    }
    CLegend::lookAndFeelChanged();
}

void CLegend::lookAndFeelChanged()
{
    const auto* theme = CLookAndFeelMgr::getInstance();
    indicatorTitle.setColour (juce::Label::textColourId, findColour (colours::chartAxisText));
    // The mask drops the alpha byte, so 0xffffff00 goes to the theme as 0xffff00.
    traderTitle.setColour (juce::Label::textColourId, theme->mapFormulaColour (int (juce::Colours::yellow.getARGB() & 0xffffff)));
    selectorTitle.setColour (juce::Label::textColourId, theme->mapFormulaColour (int (juce::Colours::yellowgreen.getARGB() & 0xffffff)));
    // The refresh runs later from the message loop, and several requests before that give one
    // refresh.
    triggerAsyncUpdate();
}

void CLegend::update (const CFormula_Data* data)
{
    // Without data or a formula the former title and source stay as they are.
    if (data == nullptr || data->getFormula() == nullptr)
        return;
    const auto& formula = *data->getFormula();
    auto text = juce::String::fromUTF8 (formula.getName().c_str());
    auto& title = formula.getKind() == CFormula::trader ? traderTitle : formula.getKind() == CFormula::selector ? selectorTitle : indicatorTitle;
    if (&title == &indicatorTitle)
    {
        juce::StringArray values;
        for (const auto& param : formula.getParams())
            values.add (formatDecimals (double (param.getValue()), 2));
        if (! values.isEmpty())
            text << "(" << values.joinIntoString (",") << ")";
    }
    // This has to come before refresh, which asks whether the indicator title is visible before it
    // fetches line names.
    for (auto* one : { &indicatorTitle, &traderTitle, &selectorTitle })
        one->setVisible (one == &title);
    title.setText (text, juce::dontSendNotification);
    source = data;
    refresh();
}

void CLegend::refresh()
{
    if (source == nullptr)
        return;
    std::vector<std::string> names;
    if (source->getVisibleBarCount() > 0 && indicatorTitle.isVisible())
        source->getLineNames (names);
    // For signals and selectors names is still empty here, so this hides all value labels.
    ensureLabels (names.size());

    // The mark counts from the first visible bar: with 100 as first bar, mark 5 reads bar 105. A
    // negative mark means the last visible bar.
    const int mark = source->getMarkOffset(), bar = mark >= 0 ? source->getFirstIndex() + mark : source->getLastIndex();
    for (size_t i = 0; i < names.size(); ++i)
    {
        const auto name = juce::String::fromUTF8 (names[i].c_str());
        auto& label = *lineLabels[i];
        label.setText ((name.isEmpty() ? name : name + ":") + valueText (int (i), bar, name), juce::dontSendNotification);
        // The colour comes as a number, and a double holds 32 bits exactly. Without one the label
        // keeps the colour it had.
        if (const double colour = source->getOutputValue (int (i), bar, "LColor"); CGraphBasicData::isValue (colour))
            label.setColour (juce::Label::textColourId, juce::Colour (juce::uint32 (colour)));
        label.setVisible (true);
    }
    // Texts have changed width while the component has not, so the layout must be asked for here.
    resized();
}

juce::String CLegend::valueText (int line, int bar, const juce::String& name) const
{
    const double value = source->getOutputValue (line, bar, "LFormulaData");
    if (! hasValue (value))
        return "--";
    const int kind = source->getVolumeKind(), decimals = source->getDecimals();
    const auto text = kind == CFormula_Data::noVolume ? formatDecimals (value, decimals)
                                                      : formatAmountText (value / source->getUnit(), kind == CFormula_Data::inYuan ? 2 : decimals, false);
    // These two lines are known by their names alone; a renamed output would lose its percent
    // sign.
    const bool isRatio = name == juce::String (L"营收同比") || name == juce::String (L"净利同比");
    return isRatio ? text + "%" : text;
}

void CLegend::ensureLabels (size_t count)
{
    while (lineLabels.size() < count)
    {
        auto& label = *lineLabels.emplace_back (std::make_unique<juce::Label>());
        label.setFont (font);
        label.setJustificationType (juce::Justification::centredLeft);
        addChildComponent (label);
    }
    // Surplus labels are kept for reuse, hidden and emptied so that resized gives them no room.
    for (size_t i = count; i < lineLabels.size(); ++i)
    {
        lineLabels[i]->setVisible (false);
        lineLabels[i]->setText ({}, juce::dontSendNotification);
    }
}

void CLegend::resized()
{
    auto area = getLocalBounds();
    const auto place = [&] (juce::Label& label)
    {
        // removeFromLeft gives no more than is left, so labels that no longer fit become narrow or
        // get no width.
        if (label.isVisible() && label.getText().isNotEmpty())
            label.setBounds (area.removeFromLeft (textWidth (font, label.getText()) + 10));
    };
    for (auto* title : { &traderTitle, &selectorTitle, &indicatorTitle })
        place (*title);
    for (auto& label : lineLabels)
        place (*label);
}
