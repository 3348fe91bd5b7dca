#include "pages/web/install.h"

#include "frame/PageServices.h"
#include "pages/web/CWebComponentMgr.h"
#include "pages/web/WebDialog.h"
#include "pages/web/Web_Component.h"

void installWebPages()
{
    auto& services = pageServices();
    services.panels["WebBrowser"] = [] (auto& r) { return std::make_unique<Web_Component> (r.name, r.title, r.pageState, r.address); };

    services.showWebDialog = [] (auto& address, auto& title) { WebDialog::getInstance()->showUrl (address, false, title); };
    services.isWebDialogUsed = [] { return CWebComponentMgr::getInstance()->isDialogShown; };
    services.tellWebDialog = [] (int code, auto& text) { WebDialog::getInstance()->handleCopyData (code, text); };
    services.handleBrowserMessage = [] (int functionNo, auto& message) { return CWebComponentMgr::getInstance()->handleBrowserMessage (functionNo, message); };
    services.onBrowserWindow = [] (int id, juce::int64 window) { CWebComponentMgr::getInstance()->onBrowserWindow (id, window); };

    services.releases["WebDialog"] = WebDialog::releaseInstance;
    services.releases["CWebComponentMgr"] = CWebComponentMgr::releaseInstance;
    CWebComponentMgr::getInstance()->keepOneReady();
}
