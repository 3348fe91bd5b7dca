#pragma once

// Makes a panel of type T scroll: as wide as the page, as high as it needs. Owned by its layout node; message thread.

#include "frame/PageServices.h"
#include "frame/page/BaseComponent.h"
#include "widgets/looks/ScrollBars.h"

template <class T>
class BaseScrollPage : public BaseComponent
{
public:
    BaseScrollPage (const juce::String& name, const juce::String& second, PageState state = {})
        : BaseComponent (name, second, state), content (std::make_shared<T> (name, second, state))
    {
        setUpDarkScrollBar (*viewport, 12);
        viewport->setViewedComponent (content.get(), false);
        addAndMakeVisible (*viewport);
        content->callbackA = [this] { resized(); };
        callService ("usage events", pageServices().enterPage, name);
    }

    ~BaseScrollPage() override
    {
        callService ("usage events", pageServices().leavePage);
        viewport->setViewedComponent (nullptr, false);
    }

    juce::Colour background = juce::Colours::black;                 // below a short content

    juce::Viewport& getViewport()                                   { return *viewport; }
    const std::shared_ptr<T>& getContent() const                    { return content; }

    void paint (juce::Graphics& g) override                         { g.fillAll (background); }

    void resized() override
    {
        if (isMeasuring)                                            // with and without the scroll bar its height may differ
            return;

        const juce::ScopedValueSetter<bool> measuring (isMeasuring, true);
        const auto position = viewport->getViewPosition();
        viewport->setBounds (getLocalBounds());
        auto width = getWidth(), height = content->layoutForWidth (width);

        if (height > getHeight())
        {
            width -= viewport->getScrollBarThickness();
            height = content->layoutForWidth (width);
        }

        content->setBounds (0, 0, width, height);
        viewport->setViewPosition (position);

        if (std::exchange (contentHeight, height) != height && callbackA)
            callbackA();
    }

    void setPageProperties (const juce::var& entry) override
    {
        BaseComponent::setPageProperties (entry);
        content->setPageProperties (entry);
    }

    juce::String getCurrentCode() override                          { return content->getCurrentCode(); }
    juce::var getArchiveData() override                             { return content->getArchiveData(); }
    PageParams* getPageParams() override                            { return content->getPageParams(); }

private:
    std::shared_ptr<juce::Viewport> viewport = std::make_shared<juce::Viewport>();
    std::shared_ptr<T> content;
    bool isMeasuring = false;
};
