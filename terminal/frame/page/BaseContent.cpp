#include "frame/page/BaseContent.h"

#include <limits>

#include "data/account/CUserMgr.h"
#include "frame/Commands.h"
#include "frame/PageServices.h"
#include "frame/page/CPageMgr.h"
#include "frame/page/ReadJson.h"
#include "settings/CustomMgr.h"
#include "sys/Log.h"

BaseContent* BaseContent::currentContent = nullptr;

BaseContent::BaseContent (const juce::StringArray& titles) : pageTitle (titles[titles.size() - 1])
{
    setOpaque (true);
    setSize (600, 400);
    setFocusContainerType (FocusContainerType::keyboardFocusContainer);
    setWantsKeyboardFocus (false);
    setMouseClickGrabsKeyboardFocus (false);
}

BaseContent::~BaseContent()
{
    saveKeptState();
    currentContent = nullptr;
    first.reset();
    second.reset();
    panel.reset();

    if (onFloatWindow)
        onFloatWindow (false);
}

BaseContent* BaseContent::getParentNode() const
{
    return dynamic_cast<BaseContent*> (getParentComponent());
}

//==============================================================================
// Building

void BaseContent::buildPage (const juce::var& description, const PageParams& params, const juce::var& pageState)
{
    if (! description.isObject())
    {
        sys::logError (("nullptr. page content:" + juce::JSON::toString (description, true).substring (0, 200)).toStdString());
        return;
    }

    constexpr int farthest = 100000;
    contentName = description["CONTENTNAME"].toString();
    fixedWidth = readInt (description["WIDTH"], 0, farthest);
    fixedHeight = readInt (description["HIGHT"], 0, farthest);
    resizeBar = readInt (description["RESIZEBAR"], -1, 2);
    widthPercent = readFraction (description["WIDTHPERCENT"]);
    heightPercent = readFraction (description["HIGHTPERCENT"]);
    resizedComponent = readInt (description["RESIZEDCOMPONENT"], -1, 3);
    extendButtonType = readInt (description["EXTENDBUTTONTYPE"], 0, 5);
    focusKeyboard = bool (description["FOCUSKEYBOARD"]);

    // Pages that are dark in every theme name the colour of the lines between their parts.
    if (description.hasProperty ("LINECOLOUR"))
        setColour (colours::page, juce::Colour::fromString (description["LINECOLOUR"].toString()));

    if (focusKeyboard)
    {
        if (isShowing())
            grabKeyboardFocus();

        currentContent = this;
    }

    const auto archive = description["Archive"].clone();            // written to below; the page file stays as it was read
    readKeptState (archive);

    if (bool (description["AD"]["floatWindow"]) && onFloatWindow)
        onFloatWindow (true);

    if (isSet (description["FIRSTCOMPONENT"]) && isSet (description["SECONDCOMPONENT"]))
        buildSplit (description, params, pageState);
    else
        buildLeaf (description, archive, params, pageState);
}

void BaseContent::readKeptState (const juce::var& archive)
{
    if (! archive.isObject())
        return;

    archiveName = archive["ArchiveName"].toString();
    keptStateUser = CUserMgr::getInstance()->getUserName();
    auto kept = archive["extendButton"];

    // Several panels keep settings under their own name in the same place: only a part that opens and closes is ours.
    if (archiveName.isNotEmpty() && extendButtonType != 0)
    {
        juce::var stored;
        CustomMgr::getInstance()->getValue (archiveName, stored);

        if (isSet (stored["extendButton"]))
            kept = stored["extendButton"];
    }

    if (isSet (kept))
        extended = bool (kept);
}

void BaseContent::saveKeptState()
{
    // A page closes after the next user has signed in: he has settings of his own.
    if (archiveName.isEmpty() || extendButtonType == 0 || first == nullptr || second == nullptr
        || keptStateUser != CUserMgr::getInstance()->getUserName())
        return;

    const auto stored = CustomMgr::getInstance()->getObject (archiveName);

    if (isSet (stored["extendButton"]) && bool (stored["extendButton"]) == extended)
        return;

    stored.getDynamicObject()->setProperty ("extendButton", extended);
    CustomMgr::getInstance()->setValue (archiveName, stored);
}

void BaseContent::buildSplit (const juce::var& description, const PageParams& params, const juce::var& pageState)
{
    first = std::make_unique<BaseContent>();
    second = std::make_unique<BaseContent>();
    auto* collapsible = extendButtonType == 1 || extendButtonType == 3 ? first.get()
                      : extendButtonType == 2 || extendButtonType == 4 ? second.get() : nullptr;

    for (auto* child : { first.get(), second.get() })
        addChildComponent (child);

    if (! extended)
        collapsedPart = collapsible;

    for (auto& [child, key] : { std::pair { first.get(), "FIRSTCOMPONENT" }, std::pair { second.get(), "SECONDCOMPONENT" } })
    {
        child->pageName = pageName;
        child->pageTitle = pageTitle;
        child->buildPage (description[key], params, pageState);
        child->setVisible (child != collapsedPart);
    }
}

// "KChart_2" is a second K-line chart; a name that starts with "_" is a type of its own.
juce::String panelTypeOf (const juce::String& contentName)
{
    const auto end = contentName.indexOfChar ('_');
    return end > 0 ? contentName.substring (0, end) : contentName;
}

static juce::String fillAddress (juce::String address, const juce::var& pageState, const juce::var& extend)
{
    const auto& source = isSet (pageState) ? pageState : extend;

    if (isSet (source["switch"]))
        address = address.replace ("#switch#", bool (source["switch"]) ? "1" : "0");

    if (isSet (pageState["id"]))
        address = address.replace ("#ID#", pageState["id"].toString());

    if (isSet (pageState["stragetyId"]))
        address = address.replace ("#stragetyID#", pageState["stragetyId"].toString());

    return address;
}

// The tabs of a container follow what the page was opened with.
static void adaptContainer (const juce::var& archive, const PageParams& params)
{
    if (! archive.isObject())
        return;

    if (params.typeLinkage != -1)
        archive.getDynamicObject()->setProperty ("typeLinkage", params.typeLinkage);

    if (auto* tabs = archive["CombineContent"].getArray())
        for (auto& tab : *tabs)
            if (tab.isObject() && tab["ContentName"] == "MyStockList")
                tab.getDynamicObject()->setProperty ("SourceLinkage", params.sourceLinkage);
}

void BaseContent::buildLeaf (const juce::var& description, juce::var archive, const PageParams& params, const juce::var& pageState)
{
    if (auto* object = archive.getDynamicObject())
    {
        if (params.sourceLinkage.isNotEmpty())
            object->setProperty ("defaultBlock", params.sourceLinkage);

        object->setProperty ("TypeLinkage", params.typeLinkage);
        object->setProperty ("SourceLinkage", params.sourceLinkage);
    }

    if (contentName.isEmpty())
        return;

    const auto type = panelTypeOf (contentName);
    auto code = params.code;
    PanelRequest request;
    request.name = contentName;
    request.title = pageTitle.isNotEmpty() ? pageTitle : CPageMgr::getPageTitle (pageName);
    request.pageState = [state = isSet (params.extend) ? params.extend : pageState] { return state; };

    if (type == "WebBrowser")
    {
        if (! archive.isObject())
            return;

        request.address = archive["url"].toString();

        if (onOpenUrl)
        {
            onOpenUrl (request.address);
            return;
        }

        request.address = fillAddress (request.address, pageState, params.extend);

        if (request.address.isEmpty())
        {
            request.address = std::exchange (code, {});
            request.extra = params.sourceLinkage;
        }
    }

    const auto& panels = pageServices().panels;
    const auto maker = panels.find (type);

    if (maker == panels.end() || (panel = maker->second (request)) == nullptr)
    {
        sys::logInfo (("no panel of the type " + type.substring (0, 100)).toStdString());
        return;
    }

    wirePanel (type, request.pageState);
    addAndMakeVisible (*panel);
    panel->setParentContent (this);

    if (type == "CombineComponent")
        adaptContainer (archive, params);

    if (isSet (archive))
        panel->setPageProperties (archive);

    if (auto* entries = description["LINKAGE"].getArray())
        for (auto& entry : *entries)
            if (auto* names = entry["byComponentName"].getArray())
                for (auto& name : *names)
                    panel->subscribe (int (entry["funcno"]), name.toString());

    if (const auto defaultCode = archive["DefaultCode"].toString(); defaultCode.isNotEmpty())
        code = defaultCode;

    if (code.isNotEmpty())
        ComponentRouter::getInstance()->sendMessage (messageText ({
            { "TO_COMPONENT_NAME", contentName }, { "FunctionNo", commands::stockChosen }, { "Code", code }, { "extend", pageState },
            { "TypeLinkage", params.typeLinkage }, { "SourceLinkage", params.sourceLinkage },
            { "StockList", params.stockList } }));
}

// What a panel of these types gets besides its constructor's arguments.
void BaseContent::wirePanel (const juce::String& type, const BaseComponent::PageState& pageState)
{
    juce::Component::SafePointer<BaseContent> leaf (this);
    auto parentOf = [leaf] { return leaf != nullptr ? leaf->getParentNode() : nullptr; };

    isTradePanel = type == "StockTrade";

    if (type == "StockDetail" || type == "CreateStrategy" || type == "CombineComponent")
        panel->callback = pageState;

    const bool hasToggle = type == "MinuteView" || type == "KChart" || type == "TradeStrategyHome" || type == "TradeLogs";

    if (const auto* split = getParentNode(); hasToggle && split != nullptr && split->extendButtonType != 0)
        panel->callbackC = [parentOf] (int onlyAsk)
        {
            auto* parent = parentOf();

            if (parent != nullptr && onlyAsk != -1)
                parent->toggleExtend();

            return parent != nullptr && parent->extended;
        };

    if (isTradePanel)
    {
        panel->callbackC = [leaf, parentOf] (int onlyOpen)
        {
            if (auto* parent = parentOf(); parent != nullptr && (onlyOpen != 1 || ! parent->extended))
                parent->toggleExtend();

            return leaf != nullptr && leaf->extended;
        };

        // A visitor has nothing to trade with: the lists and charts keep the whole page, from the first layout on.
        if (auto* parent = parentOf(); parent != nullptr && CUserMgr::getInstance()->isVisitor())
            parent->splitMode = onlyFirst;

        panel->callbackD = [parentOf] (int mode)
        {
            if (auto* parent = parentOf())
                parent->setSplitMode (mode == 0 && CUserMgr::getInstance()->isVisitor() ? 2 : mode);
        };
    }
}

void BaseContent::saveLayout (juce::var& description)
{
    auto* object = description.getDynamicObject();

    if (object == nullptr)
    {
        sys::logError (("nullptr. page content:" + juce::JSON::toString (description, true).substring (0, 200)).toStdString());
        return;
    }

    const std::pair<const char*, juce::var> keys[] = {
        { "CONTENTNAME", getContentName() }, { "WIDTH", getWidth() }, { "HIGHT", getHeight() },
        { "WIDTHPERCENT", widthPercent }, { "HIGHTPERCENT", heightPercent }, { "RESIZEBAR", resizeBar },
        { "RESIZEDCOMPONENT", resizedComponent }, { "EXTENDBUTTONTYPE", extendButtonType },
        { "FOCUSKEYBOARD", focusKeyboard }, { "LINKAGE", new juce::DynamicObject() }, { "Archive", new juce::DynamicObject() } };

    for (auto& [key, value] : keys)
        object->setProperty (key, value);

    if (first == nullptr || second == nullptr)
        return;

    for (auto& [key, child] : { std::pair { "FIRSTCOMPONENT", first.get() }, std::pair { "SECONDCOMPONENT", second.get() } })
    {
        juce::var part (new juce::DynamicObject());
        object->setProperty (key, part);
        child->saveLayout (part);
    }
}

//==============================================================================
// Keys

void BaseContent::makeCurrent()
{
    focusKeyboard = true;

    if (currentContent != nullptr)
        currentContent->setWantsKeyboardFocus (false);

    currentContent = this;

    if (isShowing())
        grabKeyboardFocus();
}

bool BaseContent::dispatchKey (const juce::KeyPress& key)
{
    if (currentContent != this)
        for (auto* child : { first.get(), second.get() })
            if (child != nullptr && child->dispatchKey (key))
                return true;

    return panel != nullptr && panel->keyPressed (key);
}

//==============================================================================
// All panels

template <typename Accept>
static BaseComponent* findPanel (const BaseContent& node, Accept accept)
{
    for (auto* child : { node.getFirst(), node.getSecond() })
        if (child != nullptr)
            if (auto* found = findPanel (*child, accept))
                return found;

    return node.getPanel() != nullptr && accept (*node.getPanel()) ? node.getPanel() : nullptr;
}

bool BaseContent::goBack()
{
    for (auto* part = getCurrentlyFocusedComponent(); isParentOf (part); part = part->getParentComponent())
        if (auto* inUse = dynamic_cast<BaseComponent*> (part); inUse != nullptr && inUse->goBack())
            return true;

    return findPanel (*this, [] (BaseComponent& p) { return p.goBack(); }) != nullptr;
}

BaseComponent* BaseContent::findInitModulePanel() const
{
    return findPanel (*this, [] (BaseComponent& p) { return p.hasInitModule(); });
}

BaseComponent* BaseContent::findMainModulePanel() const
{
    return findPanel (*this, [] (BaseComponent& p) { return p.isMainModule(); });
}

static void collectStates (const BaseContent& node, const BaseComponent* except, juce::DynamicObject& states)
{
    for (auto* child : { node.getFirst(), node.getSecond() })
        if (child != nullptr)
            collectStates (*child, except, states);

    if (auto* panel = node.getPanel(); panel != nullptr && panel != except)
        if (const auto state = panel->getArchiveData(); state.isObject())
            states.setProperty (panel->getComponentName(), state);
}

juce::var BaseContent::getPageState() const
{
    auto* leading = findInitModulePanel();

    if (leading == nullptr)
        leading = findMainModulePanel();

    auto state = leading != nullptr ? leading->getArchiveData() : juce::var();
    juce::DynamicObject::Ptr others (new juce::DynamicObject());
    collectStates (*this, leading, *others);

    if (others->getProperties().size() == 0)
        return state;

    if (! state.isObject())
        state = new juce::DynamicObject();

    state.getDynamicObject()->setProperty ("panels", others.get());
    return state;
}

// Every panel is told; the answer is that of a node's own panel.
template <typename Tell>
static bool tellPanels (BaseContent& node, Tell tell)
{
    for (auto* child : { node.getFirst(), node.getSecond() })
        if (child != nullptr)
            tellPanels (*child, tell);

    return node.getPanel() != nullptr && tell (*node.getPanel());
}

bool BaseContent::notifyUserChanged()
{
    return tellPanels (*this, [] (BaseComponent& p) { return p.onUserChanged(); });
}

bool BaseContent::refreshPanels()
{
    return tellPanels (*this, [] (BaseComponent& p) { p.refreshData(); return true; });
}

bool BaseContent::setPanelsActive (bool active)
{
    tellPanels (*this, [active] (BaseComponent& p) { return p.setPanelActive (active); });
    return true;
}

int BaseContent::getPanelSizeMode() const
{
    return panel != nullptr ? panel->getSizeMode() : 0;
}

int BaseContent::getPanelExtraHeight() const
{
    return panel != nullptr ? panel->getExtraHeight() : 0;
}
