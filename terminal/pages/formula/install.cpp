#include "pages/formula/install.h"

void installFormulaPages() {}
