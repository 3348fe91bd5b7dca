#pragma once

// A long text in many colours that scrolls and is laid out page by page, as far as the user reads. Message thread.

#include <functional>
#include <memory>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

using LogPage = std::shared_ptr<juce::AttributedString>;

juce::String textOf (const std::vector<LogPage>&);

struct TextEntry
{
    void layout (int width);                    // lines also end between Chinese characters

    LogPage text;
    float height = 0.0f;
    int width = -1;                             // of the last layout
    juce::TextLayout lines;
};

class LogView final : public juce::Component
{
public:
    void setEntry (const LogPage&);             // the only one; laid out by layoutEntries
    void appendEntry (const LogPage&);
    int layoutEntries (int width);              // the height that they need
    int getEntryCount() const                   { return int (entries.size()); }
    std::vector<int> getLineTops() const;       // of all that is laid out

    void paint (juce::Graphics&) override;

private:
    static constexpr int entryGap = 20;
    int layoutWidth = 0;
    std::vector<std::unique_ptr<TextEntry>> entries;
};

class LogViewport final : public juce::Component
{
public:
    LogViewport();

    // None: the old text stays. With new lines on top of the old ones, those that are read stay in place, unless it is the top.
    void setPages (std::vector<LogPage>);
    int getShownPages() const                   { return view.getEntryCount(); }
    juce::Viewport& getViewport()               { return viewport; }

    void resized() override;

private:
    struct MyViewport final : juce::Viewport
    {
        void visibleAreaChanged (const juce::Rectangle<int>&) override  { if (onMoved) onMoved(); }
        std::function<void()> onMoved;
    };

    void showMore();

    LogView view;                               // outlives the viewport
    MyViewport viewport;
    std::vector<LogPage> pages;
    size_t nextPage = 0;
    bool growing = false;
};
