#pragma once

// Gives the colours of the theme to the outputs of formulas, which know no look of their own.

void useThemeForFormulas();
