/*
 * Stores three formula functions in the page services, through which they can be called without
 * the formula headers.
 */
#include "pages/formula/install.h"

#include "frame/PageServices.h"
#include "pages/formula/CFormulaEditorComponent.h"
#include "pages/formula/CFormulaMainComponent.h"

void installFormulaPages()
{
    pageServices().showFormulaManager = showFormulaManager;
    pageServices().showFormulaEditor = showFormulaEditor;
    pageServices().isFormulaUnsaved = isFormulaUnsaved;
}
