#pragma once

// Numbered buttons for the pages of a list, with arrows and a box to jump when there are many.

#include <functional>
#include <memory>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

class CHvButton;

class CPageNumberBar : public juce::Component
{
public:
    enum Style { light, dark };

    CPageNumberBar();
    ~CPageNumberBar() override;

    // of what is shown from now on
    void setStyle (int newStyle) { style = newStyle; }
    void setNavTexts (const juce::String& previous, const juce::String& next);
    void setPageCount (int pages, int wantedPage);                  // 0 pages: nothing happens
    void clearPages();
    void setCurrentPage (int page, bool notify, bool force);        // pages count from 1
    int getCurrentPage() const                                      { return currentPage; }
    int getPageCount() const                                        { return pageCount; }

    juce::StringArray getButtonTexts() const;
    bool hasNavigation() const                                      { return prevButton != nullptr; }

    std::function<void (int page)> onPageChanged;

    void resized() override;

    std::vector<std::unique_ptr<CHvButton>> numberButtons;
    std::unique_ptr<CHvButton> prevButton, nextButton, jumpButton;  // null while all pages have a button
    std::unique_ptr<juce::TextEditor> jumpEditor;

protected:
    virtual std::unique_ptr<CHvButton> createNavButton (const juce::String& text);
    virtual void rebuildNavigation();
    int layOut (int reservedWidth, int gapBeforeJump);              // gives the left edge of what is reserved

    int style = light;
    int pageCount = 0;

private:
    std::vector<juce::String> buttonTexts() const;
    void showNumbers();
    std::unique_ptr<CHvButton> createNumberButton();
    std::unique_ptr<juce::Label> createLabel (const juce::String& text);
    std::unique_ptr<juce::TextEditor> createJumpEditor();
    void goLater (int page);

    std::unique_ptr<juce::Label> pageLabelBefore, pageLabelAfter;
    int currentPage = 0;
    juce::String prevText, nextText;
};
