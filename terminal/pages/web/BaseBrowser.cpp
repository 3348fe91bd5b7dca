/*
 * Steps a page's id and hands its listener over.
 */
#include "pages/web/BaseBrowser.h"

void BaseBrowser::advanceBrowserId()
{
    // 4129 becomes 4120; 0 stays.
    if (id != 0)
        id = getBaseId() + (id + 1) % 10;
}

void BaseBrowser::setListener (BrowserListener* owner)
{
    if (auto* before = std::exchange (listener, owner); before != nullptr && owner != nullptr && before != owner)
        before->browserTaken();
}
