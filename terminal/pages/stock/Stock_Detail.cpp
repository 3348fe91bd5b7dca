#include "pages/stock/Stock_Detail.h"

#include "data/quotes/CRecentBrowseDataMgr.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Commands.h"
#include "frame/page/ReadJson.h"
#include "widgets/looks/Colours.h"

Stock_Detail::Stock_Detail (const juce::String& name, const juce::String& second) : BaseComponent (name, second)
{
    setFocusContainerType (FocusContainerType::keyboardFocusContainer);
    setWantsKeyboardFocus (true);
}

void Stock_Detail::setPageProperties (const juce::var& entry)
{
    BaseComponent::setPageProperties (entry);
    if (! entry["siderBar"].isObject())
        return;

    const auto state = callback ? callback() : juce::var();
    if (auto* parts = state["parts"].getDynamicObject())
        left = parts->getProperties();
    const int first = readInt (state.hasProperty ("DetailType") ? state["DetailType"] : entry["content"]["DetailType"], -1, 100, -1);
    auto items = entry["siderBar"].clone();
    if (first >= 0)
        items.getDynamicObject()->setProperty ("current", first);        // else the way back would lead to a part nobody saw
    makeSideBar (items);
    showKind (first, {}, state);
}

void Stock_Detail::makeSideBar (const juce::var& entry)
{
    sideBar = std::make_unique<SidebarComponent> ("siderBar", L"个股详情页");
    sideBar->fontHeight = 16.0f;
    sideBar->setPageProperties (entry);
    sideBar->onSelected = [this] (const SidebarItem& item, const juce::String&)
    {
        kind = sideBar->getSelectedIndex();
        return loadPage (item.function);
    };
    addAndMakeVisible (*sideBar);
}

void Stock_Detail::showKind (int index, const juce::String& code, const juce::var& extend)
{
    if (index < 0 || sideBar == nullptr)
        return;
    wanted = { code, extend };
    sideBar->selectItem (index, true);
    wanted = {};
}

bool Stock_Detail::loadPage (const juce::String& name)
{
    juce::var description;
    if (! readPageFile (name + ".json", description))
        return false;

    pageParams = *getPageParams();                  // of the part that goes now
    if (wanted.code.isNotEmpty())
        pageParams.code = wanted.code;
    const bool hadFocus = hasKeyboardFocus (true);
    if (content != nullptr)
        left.set (content->getPageName(), content->getPageState());
    content.reset();                                // two charts of one name never live side by side
    content = std::make_unique<BaseContent> (juce::StringArray { secondName });
    addAndMakeVisible (*content);
    content->setPageName (name + ".json");
    const auto state = stateOf (content->getPageName());
    untold = pageParams.code.isEmpty() ? state : juce::var();
    content->buildPage (description, pageParams, state);
    resized();
    if (hadFocus && isShowing())
        grabKeyboardFocus();
    return true;
}

// As it was left, but for what is asked for now.
juce::var Stock_Detail::stateOf (const juce::String& part) const
{
    auto* asked = wanted.extend.getDynamicObject();
    if (asked == nullptr)
        return left[part];
    auto* state = new juce::DynamicObject();
    for (auto* source : { left[part].getDynamicObject(), asked })
        if (source != nullptr)
            for (const auto& property : source->getProperties())
                if (property.name != juce::Identifier ("parts"))
                    state->setProperty (property.name, property.value);
    return state;
}

juce::var Stock_Detail::getArchiveData()
{
    if (content == nullptr)
        return {};
    left.set (content->getPageName(), content->getPageState());
    auto* parts = new juce::DynamicObject();
    for (const auto& part : left)
        parts->setProperty (part.name, part.value);
    auto* state = new juce::DynamicObject();
    state->setProperty ("DetailType", kind);
    state->setProperty ("parts", parts);
    return state;
}

//==============================================================================
// The stock

// The part that is shown knows best: the user may have gone on to another stock there.
PageParams* Stock_Detail::getPageParams()
{
    if (auto* panel = activePanel(); panel != nullptr && panel->getPageParams()->code.isNotEmpty())
        return panel->getPageParams();
    return &pageParams;
}

juce::String Stock_Detail::getCurrentCode()         { return getPageParams()->code; }

juce::String Stock_Detail::getSecondaryText()
{
    auto* panel = activePanel();
    return panel != nullptr ? panel->getSecondaryText() : juce::String();
}

void Stock_Detail::takeText (const juce::String& code)
{
    noteStock (code);
    if (auto* panel = activePanel())
        panel->takeText (code);
}

void Stock_Detail::noteStock (const juce::String& code)
{
    if (code.isEmpty() || code == pageParams.code)
        return;
    pageParams.code = code;
    CRecentBrowseDataMgr::getInstance()->addRecentBrowse (goodsInfoOf (code.toStdString()));
}

void Stock_Detail::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;
    if (! getMessageData (command))
        return;

    auto* panel = activePanel();
    const int function = command["FunctionNo"];
    if (function == commands::showDetailPart)
    {
        noteStock (command["stock"].toString());
        return showKind (readInt (command["DetailType"], -1, 100, -1), command["stock"].toString(), command["extend"]);
    }

    if (function == commands::stockChosen)
    {
        noteStock (command["Code"].toString());
        if (command["BY_COMPONENT_NAME"] == "KEYBOARDSPIRIT")
            left.clear();                           // typed anew: no part opens where another look at it ended
        if (panel != nullptr && command["BY_COMPONENT_NAME"] == panel->getComponentName())
            return;                                 // it told us itself
        if (const auto state = std::exchange (untold, {}); state.isObject())
            command.getDynamicObject()->setProperty ("extend", state);
    }
    const CallsMessage told (messageText (command));
    if (sideBar != nullptr)
        sideBar->handleMessage (told);
    if (panel != nullptr)
        panel->handleMessage (told);
}

//==============================================================================
// What the page around asks is the business of the part that is shown

void Stock_Detail::refreshData()                    { if (content != nullptr) content->refreshPanels(); }
bool Stock_Detail::onUserChanged()                  { return content != nullptr && content->notifyUserChanged(); }
bool Stock_Detail::setPanelActive (bool active)     { return content != nullptr && content->setPanelsActive (active); }
bool Stock_Detail::keyPressed (const juce::KeyPress& key)       { return content != nullptr && content->dispatchKey (key); }

void Stock_Detail::paint (juce::Graphics& g)        { g.fillAll (findColour (colours::page)); }

void Stock_Detail::resized()
{
    BaseComponent::resized();
    auto area = getLocalBounds();
    if (sideBar != nullptr)
        sideBar->setBounds (area.removeFromLeft (31).withTrimmedRight (1));
    if (content != nullptr)
        content->setBounds (area);
}
