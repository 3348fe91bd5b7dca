#include "pages/minute/install.h"

void installMinuteChart() {}
