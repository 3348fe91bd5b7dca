#include "frame/Messages.h"

#include "analytics/Analytics.h"
#include "frame/Commands.h"
#include "frame/ComponentRouter.h"
#include "frame/page/CPageMgr.h"

namespace {

const char* const mainContent = "MAINCOMPONENT";

void send (std::initializer_list<std::pair<const char*, juce::var>> keys)
{
    ComponentRouter::getInstance()->sendMessage (messageText (keys));
}

// A copy of what the caller gave, with the part of the page to open.
juce::var withDetailType (int type, const juce::var& extend = {})
{
    juce::DynamicObject::Ptr object = extend.getDynamicObject();
    object = object != nullptr ? object->clone() : juce::DynamicObject::Ptr (new juce::DynamicObject());
    object->setProperty ("DetailType", type);
    return juce::var (object.get());
}

}

void postLinkageMessage (const juce::String& senderName, const juce::String& code, const juce::String& blockPath,
                         const juce::String& sourceLinkage, int typeLinkage, juce::int64 time, const juce::var& extend)
{
    send ({ { "FunctionNo", commands::stockChosen }, { "BY_COMPONENT_NAME", senderName }, { "TO_COMPONENT_NAME", mainContent },
            { "Code", code }, { "BlockPath", blockPath }, { "TypeLinkage", typeLinkage },
            { "SourceLinkage", sourceLinkage }, { "Time", time }, { "extend", extend } });
}

void postOpenLoginDialog (const juce::String& source, int loginDialogType, bool backToHome, bool directlyLogin)
{
    send ({ { "TO_COMPONENT_NAME", mainContent }, { "FunctionNo", commands::openLogin }, { "LoginDialogType", loginDialogType },
            { "BackToHome", backToHome }, { "DirectlyLogin", directlyLogin }, { "Source", source } });
}

void postOpenStockPage (const juce::String& senderName, const juce::String& page, const juce::String& code,
                        int typeLinkage, const juce::String& sourceLinkage, const juce::StringArray& stockList,
                        const juce::var& extend, const OpenSource& openSource)
{
    juce::DynamicObject::Ptr object (new juce::DynamicObject());
    object->setProperty ("BY_COMPONENT_NAME", senderName);
    object->setProperty ("TO_COMPONENT_NAME", mainContent);
    object->setProperty ("FunctionNo", commands::openPage);
    object->setProperty ("Page", page);
    object->setProperty ("Code", code);
    object->setProperty ("TypeLinkage", typeLinkage);
    object->setProperty ("SourceLinkage", sourceLinkage);
    object->setProperty ("extend", extend);
    object->setProperty ("openSource", openSource);

    if (! stockList.isEmpty())
        object->setProperty ("StockList", stockList);

    ComponentRouter::getInstance()->sendMessage (messageText (juce::var (object.get())));
}

void postOpenPageMessage (const juce::String& senderName, const juce::String& page, const juce::String& url,
                          const juce::String& pageTitle, const OpenSource& openSource)
{
    send ({ { "BY_COMPONENT_NAME", senderName }, { "TO_COMPONENT_NAME", mainContent }, { "FunctionNo", commands::openAddress },
            { "Page", page }, { "URL", url }, { "PageTitle", pageTitle }, { "openSource", openSource } });
}

void openWebPage (const juce::String& senderName, const juce::String& url, const juce::String& pageTitle, bool secondBlank)
{
    postOpenPageMessage (senderName, secondBlank ? "web_blank2.json" : "web_blank.json", url, pageTitle, {});
}

void openMin4Page (const juce::String& senderName, const juce::String& code, int typeLinkage,
                   const juce::String& sourceLinkage, const juce::StringArray& stockList)
{
    postOpenStockPage (senderName, "min4.json", code, typeLinkage, sourceLinkage, stockList, {}, {});
}

void openMyStockPage (const juce::String& senderName, const juce::String& code, int typeLinkage, const juce::String& sourceLinkage)
{
    postOpenStockPage (senderName, "mystock.json", code, typeLinkage, sourceLinkage, {}, {}, {});
}

void openMyStrategyPage (const juce::String& senderName)
{
    postOpenStockPage (senderName, "myStrategy.json", "SH600000", 0, {}, {}, {}, {});
}

void openCreateStrategyPage (const juce::String& senderName, const juce::String& strategyId)
{
    juce::DynamicObject::Ptr extend (new juce::DynamicObject());
    if (strategyId.isNotEmpty())                                // else a new one, or what he has not saved yet
    {
        extend->setProperty ("strategy_id", strategyId);
        CPageMgr::getInstance()->savePageState ("createStrategy.json", {});
    }
    postOpenStockPage (senderName, "createStrategy.json", "SH600000", 0, {}, {}, juce::var (extend.get()), {});
}

void openStockDetailPage (const juce::String& senderName, const PageParams& params, const juce::var& extend, const OpenSource& openSource)
{
    postOpenStockPage (senderName, "stock_detail.json", params.code, params.typeLinkage, params.sourceLinkage,
                       params.stockList, extend, openSource);
}

void openStockDetail (const juce::String& senderName, const PageParams& params, const juce::String& formula,
                      const OpenSource& openSource, bool isWeal)
{
    const auto extend = withDetailType (0);

    if (formula.isNotEmpty())
        extend.getDynamicObject()->setProperty ("Formula", formula);

    if (isWeal)
        extend.getDynamicObject()->setProperty ("isWeal", true);

    openStockDetailPage (senderName, params, extend, openSource);
}

void openStockDetailType1 (const juce::String& senderName, const PageParams& params, const juce::var& extend, const OpenSource& openSource)
{
    openStockDetailPage (senderName, params, withDetailType (1, extend), openSource);
}

void openStockDetailType2 (const juce::String& senderName, const PageParams& params, const OpenSource& openSource)
{
    openStockDetailPage (senderName, params, withDetailType (2), openSource);
}

void openStockDetailType4 (const juce::String& senderName, const PageParams& params, const OpenSource& openSource)
{
    openStockDetailPage (senderName, params, withDetailType (4), openSource);
}

void openStockDetailType5 (const juce::String& senderName, const PageParams& params, const OpenSource& openSource)
{
    openStockDetailPage (senderName, params, withDetailType (5), openSource);
}

void postOpenStockDetail (int detailType, const juce::String& code, const juce::var& extend)
{
    juce::DynamicObject::Ptr object (new juce::DynamicObject());
    object->setProperty ("TO_COMPONENT_NAME", "StockDetail");
    object->setProperty ("FunctionNo", commands::showDetailPart);
    object->setProperty ("DetailType", detailType);

    if (code.isNotEmpty())
        object->setProperty ("stock", code);

    if (! extend.isVoid())
        object->setProperty ("extend", extend);

    ComponentRouter::getInstance()->sendMessage (messageText (juce::var (object.get())));
    send ({ { "TO_COMPONENT_NAME", "StockTrade" }, { "FunctionNo", commands::showDetailPart } });       // which may cover it
}

void trackPageView (const juce::String& pageName)
{
    sys::analytics::track ("General_PageView", { { "page_name", pageName.toStdString() } });
}

void trackElementClick (const juce::String& pageName, const juce::String& elementName,
                        const juce::String& firstModule, const juce::String& secondModule)
{
    sys::analytics::track ("General_ElementClick", { { "page_name", pageName.toStdString() },
                                                     { "first_module", firstModule.toStdString() },
                                                     { "second_module", secondModule.toStdString() },
                                                     { "element_name", elementName.toStdString() } });
}
