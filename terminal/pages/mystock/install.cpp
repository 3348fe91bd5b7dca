#include "pages/mystock/install.h"

#include "frame/PageServices.h"
#include "pages/mystock/CStockSelect.h"

void installMyStocks()
{
    auto& services = pageServices();
    services.chooseStock = [] (const juce::String& title)
    {
        CStockSelect::Choice choice;
        std::vector<std::string> codes;
        CStockSelect::runModal (title, choice, codes);
        return choice.code;
    };
}
