#pragma once

// The dark theme. Also base of the looks of single tables and dialogs.

#include "widgets/looks/LookAndFeelBase.h"

class LookAndFeel_S1 : public LookAndFeelBase
{
public:
    LookAndFeel_S1()    { colours::apply (*this, colours::Theme::dark); }
};
