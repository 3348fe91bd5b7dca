// Keys that no focused field has used: to the form that was typed in, to the search box, to the page, then the program's own.

#include "data/quotes/GoodsInfo.h"
#include "frame/Messages.h"
#include "frame/TypedForm.h"
#include "frame/page/CPageMgr.h"
#include "frame/window/MainContentComponent.h"
#include "settings/Constants.h"

using juce::KeyPress;

// With Tab, whoever fills in a form goes on to its next field: what he types there, such as a password, is nothing to search for.
static bool leadsToNextField (const KeyPress& key, const juce::Component* searchBox)
{
    auto* field = juce::Component::getCurrentlyFocusedComponent();
    return key.isKeyCode (KeyPress::tabKey) && field != searchBox
        && (dynamic_cast<juce::TextEditor*> (field) != nullptr || dynamic_cast<juce::ComboBox*> (field) != nullptr
            || dynamic_cast<juce::Button*> (field) != nullptr);
}

bool MainContentComponent::keyPressed (const KeyPress& key, juce::Component*)
{
    if (leadsToNextField (key, statusBar != nullptr ? &statusBar->getSearchBox() : nullptr))
        return false;

    const auto modifiers = key.getModifiers();
    const bool capital = key.getTextCharacter() >= 'A' && key.getTextCharacter() <= 'Z';          // initials, typed with Shift
    const bool plain = (capital || ! modifiers.isShiftDown()) && ! modifiers.isCtrlDown() && ! modifiers.isAltDown();

    if (typeIntoForm (key))
        return true;

    // Without a text to move in, or to go on with, these are for the page: no code or name starts with a bracket.
    const bool continuesText = key.isKeyCode (KeyPress::leftKey) || key.isKeyCode (KeyPress::rightKey)
                            || key.isKeyCode (KeyPress::homeKey) || key.isKeyCode (KeyPress::endKey)
                            || key.isKeyCode ('[') || key.isKeyCode (']') || key.isKeyCode (KeyPress::escapeKey);

    if (plain && statusBar != nullptr && ! (continuesText && statusBar->getSearchBox().isEmpty())
        && statusBar->getSearchBox().keyPressed (key))
        return true;

    if (key.isKeyCode (KeyPress::escapeKey) && changeNotice != nullptr)
    {
        changeNotice.reset();
        return true;
    }

    // Nobody would see what a key does to the page that the trading terminal covers.
    if (content->isCovered())
    {
        if (key.isKeyCode (KeyPress::escapeKey) || key.isKeyCode (KeyPress::returnKey))
            return true;
    }
    else if (content->dispatchKey (key))
        return true;

    auto openIndex = [this] (const char* code)
    {
        PageParams params;
        params.code = code;
        openStockDetail (getComponentName(), params);
    };

    auto* panel = content->findMainModulePanel();
    const bool hasStock = panel != nullptr && panel->getCurrentCode().isNotEmpty();

    if (key.isKeyCode (KeyPress::escapeKey))
        goBack();
    else if (key.isKeyCode (KeyPress::F3Key))
        openIndex ("SH000001");
    else if (key.isKeyCode (KeyPress::F4Key))
        openIndex ("SZ399001");
    else if (key.isKeyCode (KeyPress::F5Key) || (hasStock && key.isKeyCode (KeyPress::returnKey)))        // F5 leads to one from anywhere
        switchStockView();
    else if (key.isKeyCode (KeyPress::F6Key))
        openMyStocks (getComponentName());
    else if (hasStock && key.isKeyCode (KeyPress::F10Key))
        showCompany();
    else if (key == KeyPress ('v', juce::ModifierKeys::ctrlModifier, 0) && statusBar != nullptr)
    {
        statusBar->getSearchBox().grabKeyboardFocus();
        statusBar->getSearchBox().paste();
    }

    return true;
}

juce::TextEditor* MainContentComponent::getFieldForText()
{
    return statusBar != nullptr && ! isFormAwaited() ? &statusBar->getSearchBox() : nullptr;
}

// Between the minutes and the K-lines of a stock.
void MainContentComponent::switchStockView()
{
    auto* panel = content->findMainModulePanel();

    if (panel == nullptr)
        return;

    if (CPageMgr::isStockDetailPage (backQueue.current().page))
    {
        if (auto* page = dynamic_cast<StockDetailView*> (panel))
            postOpenStockDetail (page->getViewKind() == 0 ? 1 : 0);

        return;
    }

    auto params = *panel->getPageParams();

    if (params.code.isEmpty())
        params.code = juce::String (DEFAULT_STOCK_CODE);

    openStockDetail (getComponentName(), params);
}

void MainContentComponent::showCompany()
{
    auto* panel = content->findMainModulePanel();

    if (panel == nullptr || goodsInfoOf (panel->getPageParams()->code.toStdString()).isIndex())
        return;

    if (CPageMgr::isStockDetailPage (backQueue.current().page))
        postOpenStockDetail (2);
    else
        openStockDetailType2 (getComponentName(), *panel->getPageParams());
}
