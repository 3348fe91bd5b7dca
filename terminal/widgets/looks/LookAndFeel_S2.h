#pragma once

// The light theme. Also base of the looks of dialogs that are white in both themes.

#include "widgets/looks/LookAndFeelBase.h"

class LookAndFeel_S2 : public LookAndFeelBase
{
public:
    LookAndFeel_S2()
    {
        imageFolder += "/white";
        colours::apply (*this, colours::Theme::light);
    }
};
