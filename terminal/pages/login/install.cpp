/*
 * Enters the functions of the login pages into the shared page services, through which the frame
 * reaches them.
 */
#include "pages/login/install.h"

#include "pages/login/CExitLoginComponent.h"
#include "pages/login/CLoginWindow.h"
#include "pages/login/CPremarketComponent.h"
#include "pages/login/CRegister.h"
#include "pages/login/UserAgreementComponent.h"

void installLogin()
{
    auto& services = pageServices();
    services.runLoginWindowModal = runLoginWindowModal;
    services.showLoginWindow = showLoginWindow;
    services.showRegisterDialog = showRegisterDialog;
    services.showExitLoginDialog = showExitLoginDialog;
    services.makeAgreements = makeAgreements;
    // The wrapper drops the viewer's result, as there is nothing to sign in reading mode.
    services.showAgreements = [] { showAgreementViewer(); };
    // Each call makes a new panel, which the caller owns.
    services.makePremarketPanel = [] { return std::make_unique<CPremarketComponent>(); };
    services.releases["PreMarket_Data"] = &PreMarket_Data::releaseInstance;
}
