/*
 * Builds the rows in which a formula's parameters are edited and writes changes straight into the
 * formula found through CFormulaMgr. makeParameterRows chooses the kind: one row per parameter, or
 * MA_Paramter for the shipped average, whose rows also have a tick box. The fields report to
 * valueChanged, which stores the value and calls onChange through tell if something visible
 * changed. Without rows a short text is drawn instead.
 */
#include "pages/kchart/dialogs/ParamterComponent.h"

#include <algorithm>

#include "widgets/looks/Fonts.h"

static constexpr int fieldHeight = 29, rowGap = 11, dialogWidth = 340, emptyHeight = 290;

// formula may be null when the name is unknown. No rows are made then, so code that runs for a row
// can rely on it.
ParamterComponent::ParamterComponent (const juce::String& formulaName)
    : formula (CFormulaMgr::getInstance()->findFormula (formulaName.toStdString()))
{
}

// The plain component is made first for its lookup and replaced if the formula is the shipped
// average. Formulas for which isIndicator is true get no rows. fitRows comes last since the height
// depends on the number of rows.
std::unique_ptr<ParamterComponent> makeParameterRows (const juce::String& formulaName)
{
    auto made = std::make_unique<ParamterComponent> (formulaName);
    if (made->formula != nullptr && CFormulaMgr::getInstance()->isShippedAverage (*made->formula))
        made = std::make_unique<MA_Paramter> (formulaName);
    else if (made->formula != nullptr && ! made->formula->isIndicator())
        for (const auto& param : made->formula->getParams())
            made->addRow (juce::String::fromUTF8 (param.name.c_str()) + ":", param);
    made->fitRows();
    return made;
}

void ParamterComponent::fitRows()
{
    // Three rows give 3 * (29 + 11) + 11 = 131, which matches the gaps in resized.
    setSize (dialogWidth, rows.empty() ? emptyHeight : int (rows.size()) * (fieldHeight + rowGap) + rowGap);
}

// box is null for ordinary formulas; resized then starts the line with the name.
void ParamterComponent::addRow (const juce::String& caption, const FormulaParam& param, std::unique_ptr<SelectButton> box)
{
    auto row = std::make_unique<Row>();
    const auto text = [this] (juce::Label& label, const juce::String& shown, juce::uint32 colour)
    {
        label.setText (shown, juce::dontSendNotification);
        label.setFont (makeYaHeiFont (18.0f));
        label.setColour (juce::Label::textColourId, juce::Colour (colour));
        label.setJustificationType (juce::Justification::centredLeft);
        label.setBorderSize ({});
        addAndMakeVisible (label);
    };
    row->box = std::move (box);
    if (row->box != nullptr)
        addAndMakeVisible (*row->box);
    text (row->name, caption, 0xff333333);
    row->editor = std::make_unique<combinButton> (param);
    row->editor->listener = this;
    addAndMakeVisible (*row->editor);
    text (row->range, juce::String (L"(参数值：") + shortNumber (param.minimum) + juce::String (L"——") + shortNumber (param.maximum) + juce::String (L"）"), 0xffa0a7b9);
    rows.push_back (std::move (row));
}

void ParamterComponent::tell()
{
    if (onChange)
        onChange();
}

void ParamterComponent::valueChanged (combinButton& editor, float value)
{
    const auto& params = formula->getParams();
    // The field is matched to its parameter by name. An unchanged value is neither stored nor
    // reported.
    for (size_t i = 0; i < params.size(); ++i)
        if (params[i].name == editor.getParameter().name && params[i].getValue() != value)
        {
            formula->setParamValue (int (i), value);
            return tell();
        }
}

void ParamterComponent::restoreDefaults()
{
    for (auto& row : rows)
        row->editor->resetToDefault();
}

void ParamterComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colour (0xfffafafa));
    if (! rows.empty())
        return;
    g.setColour (juce::Colour (0xff333333));
    g.setFont (makeYaHeiFont (18.0f));
    g.drawText (juce::String (L"本指标没有可设置的参数"), getLocalBounds(), juce::Justification::centred, true);
}

void ParamterComponent::resized()
{
    auto area = getLocalBounds().reduced (10, rowGap);
    for (auto& row : rows)
    {
        auto line = area.removeFromTop (fieldHeight);
        area.removeFromTop (rowGap);
        if (row->box != nullptr)
            row->box->setBounds (line.removeFromLeft (fieldHeight).reduced (7));
        row->name.setBounds (line.removeFromLeft (juce::jmax (50, textWidth (row->name.getFont(), row->name.getText()) + 6)));
        row->editor->setBounds (line.removeFromLeft (90));
        line.removeFromLeft (16);
        row->range.setBounds (line);
    }
}

//======================================================================================================================
MA_Paramter::MA_Paramter (const juce::String& formulaName) : ParamterComponent (formulaName)
{
    if (formula == nullptr || formula->getParams().empty())
        return;
    const auto& params = formula->getParams();
    const int lines = int (params.back().getValue());
    for (int i = 0; i + 1 < int (params.size()); ++i)
    {
        auto box = std::make_unique<SelectButton> (i < lines);
        box->selectionChanged = [this] { store(); tell(); };
        addRow ("MA" + juce::String (i + 1) + ":", params[size_t (i)], std::move (box));
    }
}

// Ticked rows first; the others keep their values behind them.
void MA_Paramter::store()
{
    int place = 0, drawn = 0;
    for (const bool ticked : { true, false })
    {
        for (const auto& row : rows)
            if (row->box->isSelected() == ticked)
            {
                const float value = row->editor->getValue();
                const auto& param = formula->getParams()[size_t (place)];
                // The range is that of the place the value moves to. A value outside leaves the
                // old one there, and place still moves on.
                if (value >= param.minimum && value <= param.maximum)
                    formula->setParamValue (place, value);
                ++place;
            }
        // After the first pass place is the number of ticked rows; the second pass keeps it.
        drawn = ticked ? place : drawn;
    }
    // There is one row fewer than parameters, so rows.size() is the index of the count.
    formula->setParamValue (int (rows.size()), float (drawn));
}

// Stores the rows as a whole, because after a repacking a row's parameter name no longer tells its
// place. An unticked value is stored too but not reported, since its line isn't drawn.
void MA_Paramter::valueChanged (combinButton& editor, float)
{
    const auto row = std::find_if (rows.begin(), rows.end(), [&] (const auto& one) { return one->editor.get() == &editor; });
    store();
    if (row != rows.end() && (*row)->box->isSelected())
        tell();
}

void MA_Paramter::restoreDefaults()
{
    // Also covers a null formula, which has no rows.
    if (rows.empty())
        return;
    const int lines = int (formula->getParams().back().defaultValue);
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i]->box->setSelected (int (i) < lines);
    ParamterComponent::restoreDefaults();
    // Runs once boxes and fields both hold their defaults, so the count and the order belong
    // together.
    store();
    tell();
}
