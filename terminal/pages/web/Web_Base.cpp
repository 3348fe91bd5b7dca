#include "pages/web/Web_Base.h"

#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/Commands.h"
#include "frame/ComponentRouter.h"
#include "mdlink/mdlink.h"
#include "settings/Constants.h"
#include "sys/Clock.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/OwnPages.h"
#include "widgets/looks/CLookAndFeelMgr.h"

static juce::String serviceAddress()
{
    return juce::String (std::get<0> (mdlink::readCfg ("servers", "baseWeb")));
}

static bool isOwnAddress (const juce::String& address)
{
    return sys::OwnPages { serviceAddress().toStdString(), sys::programFile ("Page/html") }.contains (address.toStdString());
}

static juce::String encoded (const juce::String& value)
{
    return juce::URL::addEscapeChars (value, true);
}

static juce::String localAddress()
{
    return sys::addressOf (sys::programFile ("Page/html"));
}

static juce::String marketTime()
{
    return juce::Time (sys::now() * 1000).formatted ("%Y-%m-%d %H:%M:%S");
}

// The program's own pages follow the theme, whoever wrote their address.
static juce::String withStyle (const juce::String& address)
{
    if (! address.startsWith ("file:") || address.contains ("style=") || ! isOwnAddress (address))
        return address;

    const auto anchor = address.fromFirstOccurrenceOf ("#", true, false);
    const auto plain = address.upToFirstOccurrenceOf ("#", false, false);
    return plain + (plain.containsChar ('?') ? "&" : "?") + "style=" + CLookAndFeelMgr::getInstance()->getStyleName() + anchor;
}

juce::String Web_Base::buildUrl (const juce::String& addressTemplate, const juce::String& stockCode)
{
    auto address = addressTemplate;

    if (address.contains ("#localfile#"))
        address = address.replace ("#localfile#", localAddress());

    if (address.contains ("#addr#"))
        address = address.replace ("#addr#", serviceAddress());

    address = address.replace ("#stock#", stockCode.isEmpty() ? juce::String ("0") : encoded (stockCode));

    if (addressTemplate.contains ("#mystocks#"))
        address = address.replace ("#mystocks#", encoded (my_stock_interface_mgr::getInstance()->getStockListString (defaultGroupName())));

    if (addressTemplate.contains ("#token#"))
    {
        const juce::String token (CUserMgr::getInstance()->getToken());

        if (token.isEmpty())
            return {};

        address = address.replace ("#token#", encoded (token));
    }

    const std::pair<const char*, juce::String (*)()> others[] {
        { "#Time#", [] { return marketTime(); } }, { "#channel#", [] { return juce::String (sys::brokerChannel().id); } },
        { "#style#", [] { return CLookAndFeelMgr::getInstance()->getStyleName(); } } };

    for (auto& [place, value] : others)
        if (addressTemplate.contains (place))
            address = address.replace (place, encoded (value()));

    // What only the program's own pages may learn. The whole address tells whose it is: "#addr##token#.elsewhere.com" leads elsewhere.
    if ((addressTemplate.contains ("#token#") || addressTemplate.contains ("#mystocks#")) && ! isOwnAddress (address))
    {
        sys::logError ("refused to a web page: user data in a foreign address");
        return {};
    }

    return withStyle (address);
}

juce::String Web_Base::buildUrlFromPage (const juce::String& addressTemplate)
{
    const auto address = buildUrl (addressTemplate, {});

    if (address.isEmpty() || address.startsWithIgnoreCase ("http://") || address.startsWithIgnoreCase ("https://") || isOwnAddress (address))
        return address;

    sys::logError ("refused to a web page: an address that is no web page");
    return {};
}

//==============================================================================

static juce::var objectOf (std::initializer_list<std::pair<const char*, juce::var>> members)
{
    auto* object = new juce::DynamicObject();

    for (auto& [name, value] : members)
        object->setProperty (name, value);

    return object;
}

juce::String Web_Base::getClientInfo()
{
    auto* users = CUserMgr::getInstance();
    const auto* user = users->getCurrentUser();

    if (user == nullptr)
        return {};

    const auto text = [] (const std::string& value) { return juce::String::fromUTF8 (value.c_str()); };
    const auto info = objectOf ({
        { "product", objectOf ({ { "productName", PRODUCT_FAMILY_NAME }, { "version", PROGRAM_VERSION },
                                 { "channel", text (sys::brokerChannel().id) }, { "macAddr", text (users->getDeviceId()) } }) },
        { "user", objectOf ({ { "userName", user->name }, { "unionid", user->wx_unionid }, { "userId", text (user->id) },
                              { "nickName", text (user->nickname) }, { "portrait", text (user->avatar) },
                              { "token", text (users->getToken()) }, { "isVisitor", users->isVisitor() },
                              { "distinctId", text (users->isVisitor() ? users->getDeviceId() : user->id) } }) } });

    juce::Array<juce::var> accounts;

    for (auto& account : users->getTradeAccounts())
        accounts.add (objectOf ({ { "account", text (account.account) }, { "name", text (account.name) }, { "brokerName", text (account.brokerName) },
                                  { "atoken", text (account.token) }, { "mainAccount", account.main } }));

    if (! accounts.isEmpty())
        info.getDynamicObject()->setProperty ("account", accounts);

    info.getDynamicObject()->setProperty ("login_detail", objectOf ({ { "detail", text (user->loginReply) } }));
    return messageText (info);
}

//==============================================================================

void Web_Base::addMyStockGroup (const juce::StringArray& codes)
{
    my_stock_interface_mgr::getInstance()->addStocks (L"web页面", codes, defaultGroupName(), -1);
}

void Web_Base::deleteMyStockGroup (const juce::StringArray& codes)
{
    my_stock_interface_mgr::getInstance()->removeStocks (CodeList (codes.begin(), codes.end()), defaultGroupName(), -1);
}

void Web_Base::updatePassword (const juce::String& password)
{
    if (auto* user = CUserMgr::getInstance()->getCurrentUser(); user != nullptr && password.isNotEmpty())
        user->password = password.toStdString();
}

void Web_Base::updatePersonalInfo (const juce::String& nickname, const juce::String& photo, const juce::String& token)
{
    ComponentRouter::getInstance()->sendMessage (messageText ({
        { "BY_COMPONENT_NAME", "Web_Component" }, { "TO_COMPONENT_NAME", "MAINCOMPONENT" }, { "FunctionNo", commands::profileChanged },
        { "NickName", nickname }, { "Photo", photo }, { "token", token } }));
}
