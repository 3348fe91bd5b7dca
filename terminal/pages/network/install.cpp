#include "pages/network/install.h"

void installNetworkPages() {}
