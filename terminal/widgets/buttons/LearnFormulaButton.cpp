/*
 * Sets up a small button whose mode picks its text and pair of pictures, and whose colours come
 * from the current look. The constructor applies the mode once, which ends by copying the colours;
 * a later change of look copies them again.
 */
#include "widgets/buttons/LearnFormulaButton.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

LearnFormulaButton::LearnFormulaButton (int m) : SubHvButton ({}, rectangle), mode (m)
{
    setFont (makeYaHeiFont (16.0f));
    setWantsKeyboardFocus (false);
    applyMode();
}

void LearnFormulaButton::applyMode()
{
    // Indexed by the mode, so the rows must stay in the order of the Mode enum.
    static const struct { juce::String text; pictures::Builtin::Id normal, hover; } modes[] = {
        { juce::String (L"学指标"), pictures::Builtin::learn, pictures::Builtin::learnHover }, { juce::String (L"换指标"), pictures::Builtin::change, pictures::Builtin::changeHover } };
    // The constructor takes a plain int. A value other than 0 or 1 leaves the button without text
    // and pictures, but it still gets its colours.
    if (juce::isPositiveAndBelow (mode, int (std::size (modes))))
    {
        const int theme = CLookAndFeelMgr::getInstance()->getStyleIndex();
        setImages (getBuiltinImage (theme, modes[mode].normal), getBuiltinImage (theme, modes[mode].hover), imageLeft);
        setButtonText (modes[mode].text);
    }
    LearnFormulaButton::lookAndFeelChanged();
}

void LearnFormulaButton::lookAndFeelChanged()
{
    static constexpr int copies[][2] = { { juce::TextButton::textColourOnId,    colours::learnButtonTextOn },
                                         { colours::buttonText,                 colours::learnButtonText },
                                         { colours::buttonTextOver,             colours::learnButtonTextOver },
                                         { colours::buttonBackground,           colours::learnButton },
                                         { colours::buttonBackgroundOver,       colours::learnButtonOver },
                                         { colours::buttonBackgroundOn,         colours::learnButtonOn },
                                         { colours::buttonOutline,              colours::learnButtonOutline } };
    // Each colour made for this button is stored under the general id, on this button alone, so
    // other buttons sharing the look keep theirs.
    for (const auto& copy : copies)
        setColour (copy[0], getLookAndFeel().findColour (copy[1]));
    // Not taken from the look: this one is transparent in all themes.
    setColour (colours::buttonOutlineOver, juce::Colours::transparentBlack);
}
