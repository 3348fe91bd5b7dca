/*
 * Installs two callbacks that ask the look for a colour at each call, so a changed theme takes
 * effect without installing them again.
 */
#include "pages/kchart/indicator/FormulaColours.h"

#include "data/kline/CFormula_Data.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Colours.h"

void useThemeForFormulas()
{
    CFormula_Data::theme.colour = [] (std::uint32_t id) { return juce::LookAndFeel::getDefaultLookAndFeel().findColour (int (id)).getARGB(); };
    CFormula_Data::theme.formulaColour = [] (int rgb) { return CLookAndFeelMgr::getInstance()->mapFormulaColour (rgb).getARGB(); };
}
