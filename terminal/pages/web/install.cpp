#include "pages/web/install.h"

void installWebPages() {}
