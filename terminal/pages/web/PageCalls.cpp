// The calls that pages make: names, how their arguments are cut, what each of them does.

#include <algorithm>
#include <map>

#include "data/account/CUserMgr.h"
#include "data/formula/BarTimes.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "frame/window/MessageSwitchDlg.h"
#include "pages/web/CCefBrowser.h"
#include "pages/web/Web_Base.h"
#include "settings/Constants.h"
#include "sys/Log.h"

// An argument may hold the separator itself: the last one takes all that is left.
static juce::StringArray cut (const juce::String& text, int count)
{
    juce::StringArray fields;
    auto rest = text;

    while (fields.size() < count - 1 && rest.containsChar (';'))
    {
        fields.add (rest.upToFirstOccurrenceOf (";", false, false));
        rest = rest.fromFirstOccurrenceOf (";", false, false);
    }

    fields.add (rest.endsWithChar (';') ? rest.dropLastCharacters (1) : rest);
    return fields;
}

static juce::StringArray listOf (const juce::String& text)
{
    juce::StringArray items;
    items.addTokens (text, "@", {});

    if (items.isEmpty())
        items.add ({});

    return items;
}

static PageParams paramsOf (const juce::String& code)
{
    PageParams params;
    params.code = code;
    return params;
}

// A page may call long after the click, when its server has answered. What it opens then would take the keys, in the middle of an order.
static bool isUserElsewhere (Web_Base& owner)
{
    const auto* panel = dynamic_cast<juce::Component*> (&owner);
    const bool isElsewhere = panel != nullptr && isTextTypedBeside (*panel);

    if (isElsewhere)
        sys::logInfo ("a web page opens nothing while the user types elsewhere");

    return isElsewhere;
}

// The second click of a double-click comes when the dialog of the first is open already.
static bool isBlocked (Web_Base& owner)
{
    const auto* panel = dynamic_cast<juce::Component*> (&owner);
    return (panel != nullptr && panel->isCurrentlyBlockedByAnotherModalComponent()) || isUserElsewhere (owner);
}

static void openPopup (Web_Base& owner, const juce::String& text)
{
    if (! isBlocked (owner))
        owner.toPopupWindowModal (text);
}

// All of them or none: a page may name what is no stock.
static void addStocks (Web_Base& owner, juce::StringArray codes)
{
    if (isUserElsewhere (owner) && CUserMgr::getInstance()->isVisitor())        // the login window would come
        return;

    if (codes[codes.size() - 1].isEmpty())
        codes.remove (codes.size() - 1);

    const auto isKnown = [] (auto& code) { return ! goodsInfoOf (code.toStdString()).shortCode.empty(); };

    if (! codes.isEmpty() && std::all_of (codes.begin(), codes.end(), isKnown))
        owner.addMyStockGroup (codes);
    else
        owner.sendToPage ({ { "type", 1 }, { "code", 1 }, { "message", juce::String (L"股票代码不存在！") } });
}

static void runCommonFunction (Web_Base& owner, const juce::String& text)
{
    const auto command = listOf (text)[0];

    if (command == "onClose")
        owner.onClose();
    else if (command == "toPopupWindowModal")
        openPopup (owner, text);
    else if (command == "onOk")
        owner.onOk();
}

// The photo's address and the token hold no separator, a nickname may.
static void updatePersonalInfo (Web_Base& owner, juce::String text)
{
    if (text.retainCharacters (";").length() > 2 && text.endsWithChar (';'))
        text = text.dropLastCharacters (1);

    const auto front = text.upToLastOccurrenceOf (";", false, false);
    owner.updatePersonalInfo (front.upToLastOccurrenceOf (";", false, false), front.fromLastOccurrenceOf (";", false, false),
                              text.fromLastOccurrenceOf (";", false, false));
}

static void openWithFormula (const juce::String& formula)
{
    openStockDetail ("Web_Component", paramsOf (juce::String (DEFAULT_STOCK_CODE)), formula == L"资金流入" ? "FIFLOW" : formula, {}, true);
}

static void openKLinesWithFormula (const juce::String& formula)
{
    juce::DynamicObject::Ptr chart (new juce::DynamicObject());
    chart->setProperty ("Period", dayPeriod);
    chart->setProperty ("Formula", formula);
    openStockDetailType1 ("Web_Component", paramsOf (juce::String (DEFAULT_STOCK_CODE)), juce::var (chart.get()));
}

static void logEvent (const char* call, const juce::StringArray& event)
{
    sys::logInfo (("<Web_Base::" + juce::String (call) + ">::" + event[0] + "/" + event[1]).toStdString());
}

namespace {

// How the arguments of a call come.
enum Form
{
    none,                                               // nothing is needed
    plain,                                              // one text without separators; it may not be empty
    whole,                                              // as it came
    fields                                              // so many arguments
};

struct Call
{
    Form form;
    int count;
    std::function<void (Web_Base&, const juce::StringArray&)> run;
    bool leadsAway = false;                             // to another page, or to a window that may open at any time
};

}

static const std::map<juce::String, Call>& pageCalls()
{
    using W = Web_Base;
    using A = juce::StringArray;

    static const std::map<juce::String, Call> calls {
        { "commonFunction",      { plain, 1, [] (W& w, const A& a) { runCommonFunction (w, a[0]); } } },
        { "toPopupWindowModal",  { whole, 1, [] (W& w, const A& a) { openPopup (w, a[0]); } } },
        { "addMyStockGroup",     { plain, 1, [] (W& w, const A& a) { addStocks (w, listOf (a[0])); } } },
        { "deleteMyStockGroup",  { plain, 1, [] (W& w, const A& a) { w.deleteMyStockGroup (listOf (a[0])); } } },
        { "setStockLinkage",     { fields, 2, [] (W& w, const A& a) { w.setStockLinkage (a[0], listOf (a[1])); } } },
        { "updatePassword",      { whole, 1, [] (W& w, const A& a) { w.updatePassword (cut (a[0], 1)[0]); } } },
        { "updatePersonalInfo",  { whole, 3, [] (W& w, const A& a) { updatePersonalInfo (w, a[0]); } } },
        { "toTimePage2",         { fields, 2, [] (W& w, const A& a) { w.toTimePage (a[0], listOf (a[1])); }, true } },
        { "toTimePage",          { plain, 1, [] (W& w, const A& a) { w.toTimePage (a[0], { a[0] }); }, true } },
        { "toTimeWithFormula",   { plain, 1, [] (W&, const A& a)   { openWithFormula (a[0]); }, true } },
        { "toKPage2",            { fields, 2, [] (W& w, const A& a) { w.toKPage (a[0], listOf (a[1])); }, true } },
        { "toKPage",             { plain, 1, [] (W& w, const A& a) { w.toKPage (a[0], { a[0] }); }, true } },
        { "toKWithFormula",      { plain, 1, [] (W&, const A& a)   { openKLinesWithFormula (a[0]); }, true } },
        { "toF10Page",           { plain, 1, [] (W&, const A& a)   { openStockDetailType2 ("Web_Component", paramsOf (a[0])); }, true } },
        { "toHistoryIncome",     { plain, 1, [] (W& w, const A& a) { w.toHistoryIncome (a[0]); }, true } },
        { "toGraphWithStocks",   { fields, 2, [] (W& w, const A& a) { w.toGraphWithStocks (a[0], listOf (a[1])); }, true } },
        { "createBuried",        { fields, 2, [] (W& w, const A& a) { logEvent ("createBuried", a); w.createBuried (a[0], a[1]); } } },
        { "endBuried",           { fields, 2, [] (W&, const A& a)  { logEvent ("endBuried", a); callService ("usage events", pageServices().endPageEvent, a[0], a[1]); } } },
        { "updateBuried",        { fields, 2, [] (W&, const A& a)  { logEvent ("updateBuried", a); callService ("usage events", pageServices().updatePageEvent, a[0], a[1]); } } },
        { "requestKDataEx",      { fields, 3, [] (W& w, const A& a) { w.requestKData (a[0], a[1].getIntValue(), a[2].getIntValue()); } } },
        { "requestKData",        { fields, 2, [] (W& w, const A& a) { w.requestKData (a[0], a[1].getIntValue(), 0); } } },
        { "requestFormulaData",  { fields, 2, [] (W& w, const A& a) { w.requestFormulaData (a[1], a[0]); } } },
        { "onTabClick",          { fields, 2, [] (W& w, const A& a) { w.onTabClick (a[0], a[1]); } } },
        { "onCommand",           { none, 1, [] (W& w, const A& a)  { w.onCommand (a[0].getIntValue()); } } },
        { "onClose",             { none, 0, [] (W& w, const A&)    { w.onClose(); } } },
        { "closeLiveWindow",     { none, 0, [] (W&, const A&)      {} } },
        { "reloadUserInfo",      { none, 0, [] (W& w, const A&)    { w.reloadUserInfo(); } } },
        { "forbidKeyboardSearch", { none, 0, [] (W& w, const A&)   { w.forbidKeyboardSearch(); } } },
        { "toRegister",          { none, 0, [] (W& w, const A&)    { if (! isBlocked (w)) callService ("registration", pageServices().showRegisterDialog, false); } } },
        { "openMsgSwitch",       { none, 0, [] (W& w, const A&)    { if (! isBlocked (w)) showMessageSwitchDialog(); } } },
        { "setClipboardData",    { none, 1, [] (W& w, const A& a)  { w.setClipboardData (a[0]); } } },
        { "getClipboardData",    { none, 0, [] (W& w, const A&)    { w.getClipboardData(); } } } };
    return calls;
}

bool Web_Base::handleJsMessage (const juce::String& message)
{
    static const juce::String start ("messageId="), separator ("@;");

    // Only the bridge begins so: an address may hold the same text.
    if (! message.startsWith (start) || ! message.contains (separator))
        return false;

    const auto name = message.substring (start.length()).upToFirstOccurrenceOf (separator, false, false);
    const auto text = message.fromFirstOccurrenceOf (separator, false, false);
    const auto found = pageCalls().find (name);

    if (found == pageCalls().end())
        return false;

    const auto& call = found->second;

    if (call.leadsAway && isUserElsewhere (*this))
        return true;

    const int separators = text.retainCharacters (";").length();

    if ((call.form == plain || call.form == whole) && (text.isEmpty() || separators < call.count - 1))
        return false;

    if (call.form == fields && separators < call.count - 1)
        return false;

    call.run (*this, call.form == fields ? cut (text, call.count) : juce::StringArray (call.form == plain ? text.removeCharacters (";") : text));
    return true;
}
