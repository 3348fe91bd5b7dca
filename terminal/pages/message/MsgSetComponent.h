/*
 * Shows message options as a table whose model is the dialog itself. The options vector starts as
 * what getMessageOptions returns and gives one row per element. The cell components are told their
 * row in show and pass it back through onChanged, so a change can be matched to its option.
 */
#pragma once

// The dialog "消息设置": for each kind of message whether it is received, whether it comes up, and for how long. Every change
// holds at once. Message thread.

#include "data/message/MessageOptions.h"
#include "pages/message/ListViewHeadLookAndFeel.h"
#include "widgets/buttons/CHvButtonVariants.h"
#include "widgets/buttons/CToggleButton.h"
#include "widgets/inputs/MarkedField.h"

class SelectIcon : public juce::Component
{
public:
    SelectIcon();

    std::function<void (int row, bool on)> onChanged;
    void show (int row, bool on);

    void resized() override;

private:
    std::shared_ptr<CToggleButton> toggle;
    int row = 0;
};

// Seconds, 1 to 10.
class InputEditor : public juce::Component
{
public:
    InputEditor();

    std::function<void (int row, const juce::String& text)> onChanged;
    void show (int row, const juce::String& text);

    void resized() override         { editor.setBounds (getLocalBounds().withSizeKeepingCentre (48, getHeight() - 4)); }
    void focusOfChildComponentChanged (FocusChangeType) override;

private:
    void finish();

    MarkedField editor;
    juce::String accepted;
    int row = 0;
};

class MsgSetComponent : public juce::Component,
                        private juce::TableListBoxModel
{
public:
    MsgSetComponent();
    ~MsgSetComponent() override;

    void paint (juce::Graphics& g) override         { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    // Starts at 1 because a JUCE table header does not take 0 as a column id.
    enum Column { number = 1, type, receive, popup, seconds };

    int getNumRows() override                       { return int (options.size()); }
    void paintRowBackground (juce::Graphics&, int row, int width, int height, bool) override;
    void paintCell (juce::Graphics&, int, int, int, int, bool) override {}
    // JUCE hands over the existing cell component: the method returns it for reuse, or deletes it
    // and returns another one or null.
    juce::Component* refreshComponentForCell (int row, int column, bool, juce::Component*) override;
    juce::Component* updateTextCell (int row, int column, juce::Component*);
    juce::Component* updateTickCell (int row, bool MessageOption::* field, juce::Component*);
    juce::Component* updateSecondsCell (int row, juce::Component*);

    void restoreDefaults();
    void store();
    void reload();

    // Stands before table, as does headLookAndFeel: members are built in this order and destroyed
    // in reverse, so the table finds its rows at construction and goes before both.
    std::vector<MessageOption> options = getMessageOptions();
    ListViewHeadLookAndFeel headLookAndFeel;
    juce::TableListBox table { {}, this };
    CHvButtonEx restoreButton;
    int hoverRow = -1;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (MsgSetComponent)
};

void showMessageSettingsDialog();
