#include "pages/formula/CTipDialog.h"

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

CTipDialog::CTipDialog (int newKind, const juce::String& head, const juce::String& text, bool highlight,
                        const juce::String& marked, const juce::String& rest)
    : kind (newKind), icon (loadPicture (newKind == success ? "success" : newKind == failure ? "fail" : "warn")), headline (head),
      detail (text), highlighted (highlight ? marked : juce::String()), tail (highlight ? rest : juce::String()),
      yes (newKind == question ? juce::String (L"是") : juce::String (L"确 定"))
{
    yes.onClick = [this] { endDialog (*this, 1); };
    yes.setExplicitFocusOrder (1);
    no.onClick = [this] { endDialog (*this, -1); };
    addAndMakeVisible (yes);
    addChildComponent (no);
    no.setVisible (kind == question);
}

void CTipDialog::resized()
{
    no.setTopLeftPosition (getWidth() - no.getWidth() - 10, getHeight() - no.getHeight() - 10);
    yes.setTopLeftPosition (no.isVisible() ? no.getX() - yes.getWidth() - 10 : no.getX(), no.getY());
}

void CTipDialog::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);

    constexpr int size = 28, gap = 10, lineHeight = 20;
    const auto headFont = makeYaHeiFont (kind == question ? 16.0f : float (size + 2)), font = makeYaHeiFont (16.0f);
    const int headWidth = headline.isEmpty() ? 0 : textWidth (headFont, headline) + gap;
    const int x = (getWidth() - headWidth - size) / 2, y = getHeight() / 2 - size - (detail.isNotEmpty() ? lineHeight : 0);
    g.drawImage (icon, juce::Rectangle<int> (x, y, size, size).toFloat());
    g.setFont (headFont);
    g.setColour (kind == success ? juce::Colour (1, 213, 106) : kind == failure ? juce::Colour (255, 45, 75) : juce::Colours::black);
    g.drawText (headline, x + size + gap, y - gap, headWidth, size + 2 * gap, juce::Justification::centredLeft, false);

    juce::AttributedString line;
    line.append (detail, font, juce::Colours::black);
    line.append (highlighted, font, juce::Colour (255, 144, 0));
    line.append (tail, font, juce::Colours::black);
    line.setJustification (juce::Justification::horizontallyCentred);
    line.draw (g, juce::Rectangle<int> (0, y + size + gap, getWidth(), yes.getY() - y - size - gap).toFloat());
}

int showTipDialog (const juce::String& title, int kind, const juce::String& headline, const juce::String& detail,
                   bool highlight, const juce::String& highlighted, const juce::String& tail)
{
    CTipDialog content (kind, headline, detail, highlight, highlighted, tail);
    content.setSize (360, 170);
    return showComponentDialog (content, title);
}
