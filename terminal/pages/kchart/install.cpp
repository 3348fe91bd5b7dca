#include "pages/kchart/install.h"

void installKChart() {}
