/*
 * Declares the component that shows, searches and clears the notices, with the look of its
 * category box. The owner sets the two callbacks; after that the component runs by itself, since
 * its constructor already sends the first request.
 */
#pragma once

// The message center: the user's notices by kind and by what they say. Message thread.

#include "data/message/MesssageCenterData.h"
#include "data/trade/TradeLock.h"
#include "frame/bars/search/ReportEditor.h"
#include "pages/message/RiskListView.h"
#include "widgets/buttons/CHvButtonVariants.h"

// White in both themes, as its page.
class ComboBoxLookAndFeel : public LookAndFeel_S2
{
public:
    juce::Font getComboBoxFont (juce::ComboBox&) override;
    juce::Font getPopupMenuFont() override;
    void drawComboBox (juce::Graphics&, int width, int height, bool down, int x, int y, int w, int h, juce::ComboBox&) override;
    void positionComboBoxText (juce::ComboBox&, juce::Label&) override;
    void drawPopupMenuBackground (juce::Graphics&, int width, int height) override;
    void drawPopupMenuItem (juce::Graphics&, const juce::Rectangle<int>& area, bool separator, bool active, bool highlighted, bool ticked,
                            bool hasSubMenu, const juce::String& text, const juce::String& shortcut, const juce::Drawable*, const juce::Colour*) override;
};

class MessageCenterComponent : public juce::Component,
                               private ReportEditor::Listener
{
public:
    explicit MessageCenterComponent (const juce::String& title);
    ~MessageCenterComponent() override;

    // Either may be empty. The component may be deleted from within them.
    std::function<void()> onClose, onSettings;

    void requestMessages();

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseMove (const juce::MouseEvent&) override;

private:
    void buildControls();
    void clearMessages();
    void showMessages();
    // Ignores the text it is given: requestMessages() reads the editor and the category box
    // together, so both filters hold for each request.
    bool searchRequested (const juce::String&) override         { requestMessages(); return true; }

    juce::Label titleLabel, categoryLabel;
    juce::ImageButton settingsButton, closeButton;
    // Must stay above categoryBox: members are destroyed in reverse order, so the look outlives
    // the box that uses it.
    ComboBoxLookAndFeel categoryLookAndFeel;
    juce::ComboBox categoryBox;
    ReportEditor searchEditor { true };
    CHvButtonEx clearButton;
    RiskListView listView;
    MesssageCenterData data;
    // Last on purpose: its callback uses the list, the data and the box, so it must be made after
    // them and destroyed before them.
    const TradeLock tradeLock { [this] { showMessages(); } };

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (MessageCenterComponent)
};
