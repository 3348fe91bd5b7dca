#include "pages/login/install.h"

#include "pages/login/CLoginWindow.h"

void installLogin()
{
    pageServices().runLoginWindowModal = runLoginWindowModal;
    pageServices().showLoginWindow = showLoginWindow;
}
