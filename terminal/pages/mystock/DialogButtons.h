#pragma once

// The looks that the buttons of the stock group dialogs share: blue for what goes on, white for what goes back.

#include "widgets/buttons/CHvButton.h"

void makeBlueButton (CHvButton&, float fontHeight);
void makeWhiteButton (CHvButton&, float fontHeight);
