#include "pages/formula/CParamComponent.h"

#include <charconv>

#include "data/formula/CFormula.h"
#include "widgets/inputs/NumberText.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

namespace {

constexpr int headerHeight = 26, paramHeight = 24;
const juce::Colour gridLine (204, 204, 204);

// Columns are as wide as their titles are long.
const juce::String titles[] = { L"序号", L"参数名", L"缺省", L"最大", L"最小", L"测试步长" };

struct CParamNameInputFilter final : juce::TextEditor::InputFilter
{
    juce::String filterNewText (juce::TextEditor& field, const juce::String& input) override
    {
        constexpr int longest = 21;
        const int kept = field.getTotalNumChars() - field.getHighlightedRegion().getLength();
        return input.substring (0, juce::jmax (0, longest - kept)).toUpperCase();
    }
};

struct CParamValueInputFilter final : juce::TextEditor::LengthAndCharacterRestriction
{
    CParamValueInputFilter() : LengthAndCharacterRestriction (15, "0123456789.-") {}

    juce::String filterNewText (juce::TextEditor& field, const juce::String& typed) override
    {
        constexpr int decimals = 6;
        const auto input = plainDigits (typed);
        const auto marked = field.getHighlightedRegion();
        const auto text = field.getText().replaceSection (marked.getStart(), marked.getLength(), input);
        if (text.containsChar ('.') && text.length() - text.indexOfChar ('.') - 1 > decimals)
            return {};
        return LengthAndCharacterRestriction::filterNewText (field, input);
    }
};

std::optional<double> readNumber (const juce::String& text)
{
    const auto digits = text.toStdString();
    double value = 0;
    const auto [end, error] = std::from_chars (digits.data(), digits.data() + digits.size(), value);
    return error == std::errc() && end == digits.data() + digits.size() ? std::optional (value) : std::nullopt;
}

}

juce::String formatParamValue (double value)
{
    if (std::abs (value - std::trunc (value)) < 1e-6)
        return juce::String::formatted ("%.f", value);
    return juce::String::formatted ("%f", value).trimCharactersAtEnd ("0").trimCharactersAtEnd (".");
}

CParamComponent::CParamComponent (int kind)
    : columns (kind == CFormula::trader ? 6 : 5)
{
    for (int i = 0; i < rows * (columns - 1); ++i)
    {
        auto* field = fields.add (new Marked<CCustomTextEditor>());
        field->setFont (makeYaHeiFont (16.0f));
        field->setIndents (3, 0);
        field->setJustification (juce::Justification::centredLeft);
        field->setColour (juce::TextEditor::outlineColourId, juce::Colours::transparentWhite);
        field->setColour (juce::TextEditor::focusedOutlineColourId, juce::Colours::transparentWhite);
        field->setColour (juce::TextEditor::backgroundColourId, juce::Colours::white);
        field->setColour (juce::TextEditor::textColourId, juce::Colour (51, 51, 51));
        if (i % (columns - 1) == 0)
            field->setInputFilter (new CParamNameInputFilter(), true);
        else
            field->setInputFilter (new CParamValueInputFilter(), true);
        addAndMakeVisible (field);
    }
    juce::Desktop::getInstance().addFocusChangeListener (this);
}

CParamComponent::~CParamComponent()
{
    juce::Desktop::getInstance().removeFocusChangeListener (this);
}

bool CParamComponent::hasName (const juce::String& name) const
{
    for (int row = 0; row < rows; ++row)
        if (fieldAt (row, 0).getText().equalsIgnoreCase (name))
            return true;
    return false;
}

void CParamComponent::clearAll()
{
    for (auto* field : fields)
        field->clear();
}

void CParamComponent::setRow (int row, const ParamRow& param)
{
    if (! juce::isPositiveAndBelow (row, rows))
        return;
    const juce::String texts[] = { param.name, formatParamValue (param.defaultValue), formatParamValue (param.maximum),
                                   formatParamValue (param.minimum), formatParamValue (param.step) };
    for (int column = 0; column < columns - 1; ++column)
    {
        fieldAt (row, column).setText (texts[column]);
        fieldAt (row, column).setCaretPosition (0);
    }
}

std::optional<std::vector<ParamRow>> CParamComponent::collectParams() const
{
    std::vector<ParamRow> params;
    const auto isFilled = [this] (int row)
    {
        for (int column = 0; column < columns - 1; ++column)
            if (fieldAt (row, column).isEmpty())
                return false;
        return true;
    };
    int row = 0;
    for (; row < rows && isFilled (row); ++row)
    {
        double numbers[4] {};
        for (int column = 1; column < columns - 1; ++column)
            if (const auto number = readNumber (fieldAt (row, column).getText()))
                numbers[column - 1] = *number;
            else
                return {};
        params.push_back ({ fieldAt (row, 0).getText(), numbers[0], numbers[2], numbers[1], numbers[3] });
    }
    for (; row < rows; ++row)
        for (int column = 0; column < columns - 1; ++column)
            if (! fieldAt (row, column).isEmpty())
                return {};
    return params;
}

//==============================================================================
// The row that is being typed into is grey.
void CParamComponent::globalFocusChanged (juce::Component*)
{
    for (int row = 0; row < rows; ++row)
    {
        bool focused = false;
        for (int column = 0; column < columns - 1; ++column)
            focused |= fieldAt (row, column).hasKeyboardFocus (true);
        for (int column = 0; column < columns - 1; ++column)
        {
            fieldAt (row, column).setColour (juce::TextEditor::backgroundColourId, focused ? juce::Colour (229, 229, 229) : juce::Colours::white);
            fieldAt (row, column).repaint();
        }
    }
    if (auto* parent = getParentComponent())
        parent->repaint();                                       // draws the frame
}

// Tab leads on from the first cell that stays empty.
bool CParamComponent::keyPressed (const juce::KeyPress& key)
{
    const auto here = std::find_if (fields.begin(), fields.end(), [] (auto* field) { return field->hasKeyboardFocus (false); });
    if (key == juce::KeyPress::tabKey && std::all_of (here, fields.end(), [] (auto* field) { return field->isEmpty(); }))
        fields.getLast()->grabKeyboardFocus();
    return false;
}

int CParamComponent::columnX (int column) const
{
    if (column >= columns)
        return getWidth();
    int weight = 0, x = 0;
    for (int i = 0; i < columns; ++i)
        weight += titles[i].length();
    for (int i = 0; i < column; ++i)
        x += int (float (titles[i].length()) * float (getWidth()) / float (weight));
    return x;
}

void CParamComponent::resized()
{
    for (int row = 0; row < rows; ++row)
        for (int column = 1; column < columns; ++column)
            fieldAt (row, column - 1).setBounds (juce::Rectangle<int>::leftTopRightBottom (
                columnX (column) + 1, headerHeight + row * paramHeight + 1,
                columnX (column + 1) - 1, headerHeight + (row + 1) * paramHeight - 1));
}

void CParamComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (findColour (colours::formulaParameters));
    g.fillRect (0, 0, getWidth(), headerHeight);
    g.setColour (findColour (colours::formulaParametersLine));
    g.fillRect (0, headerHeight, getWidth(), 1);
    g.setFont (makeYaHeiFont (16.0f));

    for (int column = 0; column < columns; ++column)
    {
        const int x = columnX (column), next = columnX (column + 1);
        g.setColour (findColour (colours::formulaParametersText));
        g.drawText (titles[column], x, 0, next - x, headerHeight, juce::Justification::centred, false);
        if (column + 1 == columns)
            break;
        g.setColour (findColour (colours::formulaParametersSeparator));
        g.fillRect (next, 0, 1, headerHeight);
        g.setColour (gridLine);
        g.fillRect (next, headerHeight, 1, getHeight() - headerHeight);
    }
    for (int row = 0; row < rows; ++row)
    {
        const int y = headerHeight + row * paramHeight;
        g.setColour (juce::Colour (153, 153, 153));
        g.drawText (juce::String (row + 1), 0, y, columnX (1), paramHeight, juce::Justification::centred, false);
        g.setColour (gridLine);
        if (row > 0)
            g.fillRect (0, y, getWidth(), 1);
    }
}
