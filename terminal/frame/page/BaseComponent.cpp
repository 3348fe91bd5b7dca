/*
 * Common ground for pages: each is registered with the router under its name, takes in messages
 * and builds the optional parts its page file asks for. handleMessage() stores the last parsed
 * message for getMessageData(), and setPageProperties() creates the tab bar, hint strip and
 * secondary bar. The bars and strips come from page services and may be absent, so the code tests
 * for null before using them.
 */
#include "frame/page/BaseComponent.h"

#include "frame/Commands.h"
#include "frame/PageServices.h"
#include "frame/page/BaseContent.h"
#include "frame/page/ReadJson.h"

BaseComponent::BaseComponent (const juce::String& name, const juce::String& second, PageState state)
    : callback (std::move (state)), componentName (name), secondName (second)
{
    setOpaque (true);
    ComponentRouter::getInstance()->registerComponent (componentName, this);
    setWantsKeyboardFocus (false);
}

BaseComponent::~BaseComponent()
{
    // The router was given a bare pointer, so it must forget the page before the page is gone.
    ComponentRouter::getInstance()->unregisterComponent (componentName, this);
    // Weak references to the page read null from here on.
    masterReference.clear();
}

juce::String BaseComponent::getCurrentTabName() const
{
    return tabBar != nullptr && tabBar->isVisible() ? tabBar->getCurrentTabName() : juce::String();
}

// lastParseOk speaks for the latest message only. One of another kind sets it to false but leaves
// the older lastMessage in place, so callers of getMessageData() must look at its result before
// using the message.
void BaseComponent::handleMessage (const juce::Message& message)
{
    lastParseOk = false;

    if (auto* calls = dynamic_cast<const CallsMessage*> (&message))
        lastParseOk = readJson (calls->text, lastMessage);

    if (lastParseOk && int (lastMessage["FunctionNo"]) == commands::closePanel)
    {
        // Set before the layout is asked for, so that the layout finds the new mode.
        sizeMode = 3;

        if (parentContent != nullptr)
            parentContent->relayoutPage();
    }
}

bool BaseComponent::getMessageData (juce::var& message) const
{
    message = lastMessage;
    return lastParseOk;
}

void BaseComponent::subscribe (int functionNo, const juce::String& senderName)
{
    subscriptions[functionNo].insert (senderName);
}

bool BaseComponent::isSubscribed (int functionNo, const juce::String& senderName) const
{
    // find() and not [], which would add an empty entry for every number asked about.
    const auto found = subscriptions.find (functionNo);
    return found != subscriptions.end() && found->second.count (senderName) > 0;
}

void BaseComponent::mouseDown (const juce::MouseEvent&)
{
    if (auto* node = findParentComponentOfClass<BaseContent>())
        node->makeCurrent();
}

void BaseComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
}

void BaseComponent::resized()
{
    if (secondaryBar != nullptr)
        secondaryBar->setBounds (getLocalBounds().removeFromBottom (60));
}

void BaseComponent::setPageProperties (const juce::var& entry)
{
    pageParams.typeLinkage = readInt (entry["TypeLinkage"], -1, 1000);
    pageParams.sourceLinkage = entry["SourceLinkage"].toString();

    // The kind, gap and owner name are set before the bar reads its own properties. Without this
    // entry no tab bar is made.
    if (const auto bar = entry["TabBar"]; isSet (bar))
    {
        tabBar = std::make_unique<CTabBarComponent> (this);

        if (bar["TabBarButtonStyle"].toString().getIntValue() == 1)
        {
            tabBar->tabKind = 1;
            tabBar->gap = 0;
        }

        tabBar->setOwnerName (componentName);
        tabBar->setPageProperties (bar);
        addAndMakeVisible (*tabBar);
    }

    // A missing entry leaves the flag as it was; only one that is present can switch it on or off.
    if (isSet (entry["WarmPrompt"]))
        if ((warmPromptOn = bool (entry["WarmPrompt"])))
            createWarmPrompt();

    if (isSet (entry["SecondaryMarket"]))
        if ((secondaryBarOn = bool (entry["SecondaryMarket"])))
            if ((secondaryBar = callService ("secondary bar", pageServices().makeSecondaryBar)) != nullptr)
            {
                // Added hidden, unlike the tab bar and the hint strip; resized() gives it its 60
                // pixels all the same.
                addChildComponent (*secondaryBar);
                secondaryBar->toFront (false);
            }

    mainModule = bool (entry["mainModule"]);
    initModule = isSet (entry["initModule"]);
    archiveName = entry["ArchiveName"].toString();
}

bool BaseComponent::onUserChanged()
{
    // The cast gives null both without a bar and with one of another type; either way the answer
    // is false.
    auto* bar = dynamic_cast<SecondaryBar*> (secondaryBar.get());
    return bar != nullptr && bar->requestData();
}

// The width has to be stored before resized() runs, and contentHeight is read after it, so a page
// that works out its height there returns the new one.
int BaseComponent::layoutForWidth (int width)
{
    widthHint = width;
    resized();
    return contentHeight;
}

void BaseComponent::createWarmPrompt()
{
    warmPrompt = callService ("hint strip", pageServices().makeWarmPrompt);

    if (warmPrompt != nullptr)
        addAndMakeVisible (*warmPrompt);
}

void BaseComponent::showWarmPrompt (std::function<void()>, const juce::String& text)
{
    warmPromptOn = true;
    createWarmPrompt();

    // An empty text leaves the strip with the text it came with.
    if (auto* strip = dynamic_cast<PromptStrip*> (warmPrompt.get()); strip != nullptr && text.isNotEmpty())
        strip->setText (text);

    resized();
}
