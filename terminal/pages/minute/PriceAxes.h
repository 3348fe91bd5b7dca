#pragma once

// Both axes of the price pane: change in percent on the right, which holds the range that everything in the pane shares, and
// the same levels as prices on the left.

#include "data/minute/CalcMaxMinValue.h"
#include "pages/minute/BasicYCoodinate.h"

class MainPercentY final : public BasicYCoodinate
{
public:
    explicit MainPercentY (const Min_Data& data) : BasicYCoodinate (rightOfChart), minutes (data) {}

    CalcMaxMinValue ranges;                                      // lines and overlays enter theirs; the stock's own is entered here
    bool update();                                               // false: range and levels are as before

    double yOfPrice (double base, double price) const            { return yOf (price / base - 1); }
    float lineYOfPrice (double base, double price) const;        // inside the frame, which would cover a stock at its limit
    double getBasePrice() const                                  { return minutes.getPreClose(); }

private:
    void buildLevels() override;
    juce::String cursorText (double value) const override;

    const Min_Data& minutes;
};

class MainNumberY final : public BasicYCoodinate
{
public:
    explicit MainNumberY (const Min_Data& data) : BasicYCoodinate (leftOfChart), minutes (data) {}
    void follow (const MainPercentY&);

private:
    void buildLevels() override;
    juce::String cursorText (double value) const override;

    const Min_Data& minutes;
};
