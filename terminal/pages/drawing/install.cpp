#include "pages/drawing/install.h"

void installDrawing() {}
