#pragma once

// A small picture that explains the heading beside it while the mouse is over it.

#include "pictures/Pictures.h"
#include "widgets/tips/TipComponent.h"

class ImageWithTipComponent : public juce::ImageButton
{
public:
    ImageWithTipComponent (pictures::Id, const juce::String& tipText);

    void setTipText (const juce::String& text)                      { tipText = text; }
    void setNoShift()                                               { noShift = true; }
    void setDarkTip (int wrapWidth);                                // as on pages that are dark in every theme
    TipComponentEx& getTip()                                        { return tip; }

    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;

private:
    TipComponentEx tip;
    juce::String tipText;
    bool noShift = false;                                           // the bubble may pass the right edge of its panel
};

class QuestionComponent : public ImageWithTipComponent
{
public:
    explicit QuestionComponent (const juce::String& tipText) : ImageWithTipComponent (pictures::question, tipText) {}
};
