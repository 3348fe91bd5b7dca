#include "pages/formula/EditorLabels.h"

#include "widgets/looks/Fonts.h"

static const juce::Colour red (255, 45, 75), pale (204, 204, 204);

void CTestFormulaLabel::setMessage (const juce::String& fault)
{
    message = fault.isEmpty() ? juce::String (L"正确：编译测试通过") : juce::String (L"错误：") + fault;
    colour = fault.isEmpty() ? juce::Colour (1, 213, 106) : red;
    repaint();
}

void CTestFormulaLabel::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    auto area = getLocalBounds().withTrimmedLeft (4);
    juce::AttributedString hint;
    hint.append (L"提示", makeYaHeiFont (15.0f), juce::Colour (51, 51, 51));
    hint.append (juce::String (L"  (测试后方知结果)"), makeYaHeiFont (15.0f), juce::Colour (153, 153, 153));
    hint.setJustification (juce::Justification::centredLeft);
    hint.draw (g, area.removeFromTop (getHeight() / 2).toFloat());
    g.setFont (makeYaHeiFont (16.0f));
    g.setColour (colour);
    g.drawText (message, area, juce::Justification::centredLeft);
}

void CInputTipLabel::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    const auto font = makeYaHeiFont (16.0f);
    juce::AttributedString line;
    line.append (L"您还可以输入", font, pale);
    line.append (juce::String (remaining), font, red);
    line.append (L"个字符", font, pale);
    line.setJustification (juce::Justification::centredRight);
    line.draw (g, getLocalBounds().withTrimmedRight (14).toFloat());
}

void CInputTipBox::paint (juce::Graphics& g)
{
    juce::Path shape;
    shape.addTriangle (10.0f, float (arrow), 19.0f, float (arrow), 14.0f, 0.0f);
    shape.addRectangle (getLocalBounds().withTrimmedTop (arrow));
    g.setColour (juce::Colour (255, 65, 74));
    g.fillPath (shape);
    g.setColour (juce::Colours::white);
    g.setFont (makeYaHeiFont (16.0f));
    g.drawFittedText (text, getLocalBounds().withTrimmedTop (arrow).withTrimmedLeft (5), juce::Justification::centredLeft, 1);
}

juce::String CGroupInputFilter::filterNewText (juce::TextEditor& field, const juce::String& input)
{
    static const juce::String forbidden (L" `-=[]\\;',./~!@#$%^&*()_+{}:<>?\"|…￥！—【】、：，。《》？”；’（）“‘");
    if (input.containsAnyOf (forbidden))
        return {};
    return input.substring (0, juce::jmax (0, longest + 1 - field.getTotalNumChars() + field.getHighlightedRegion().getLength()));
}
