/*
 * Holds what the painting chooses from: the style is fixed at construction, while the pictures and
 * the arrow can change later and then need a repaint.
 */
#pragma once

// A button in one of several shapes, with a picture or an arrow beside its text. Message thread.

#include "widgets/buttons/CHvButton.h"

class SubHvButton : public CHvButton
{
public:
    enum Style { plain = 1, pill, roundBelow, separator, underline, rectangle };
    enum Placement { imageLeft = 1, imageRight };
    enum Arrow { triangle = 1, comboArrow };

    explicit SubHvButton (const juce::String& text, int style = plain);

    void setImages (const juce::Image& normal, const juce::Image& hover, int placement = imageLeft);
    // The normal picture alone decides; a hover picture without it isn't drawn.
    bool hasImage() const                                       { return normalImage.isValid(); }
    void setShowArrow (bool show)                               { arrowShown = show; repaint(); }
    // Assigned directly, so unlike setShowArrow it asks for no repaint.
    int arrowKind = triangle;

    void paintButton (juce::Graphics&, bool over, bool down) override;
    int getIdealWidth() override;

private:
    void drawWithImage (juce::Graphics&, juce::Rectangle<float>, bool lit) const;
    void drawWithArrow (juce::Graphics&, juce::Rectangle<float>) const;

    juce::Image normalImage, hoverImage;
    const int style;
    int placement = imageLeft;
    bool arrowShown = false;
};
