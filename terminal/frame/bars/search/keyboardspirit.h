#pragma once

// The popup "键盘精灵" under a search box: what matches the typed text, or what was picked before. Its host owns it,
// forwards every key of the box and is told what the user picked. Message thread.

#include "frame/bars/search/SourceItemListboxContents.h"
#include "frame/page/BaseComponent.h"

class keyboardspirit : public BaseComponent, public SourceItemListboxContents::Listener
{
public:
    enum ColourIds
    {
        frameColour = int (0xa1011101),
        titleBackgroundColour,
        titleTextColour,
        scrollBarColour
    };

    struct Listener
    {
        virtual ~Listener() = default;
        // position from 1
        virtual void spiritItemPicked (v1::ObjInfo item, const juce::String& text, int position, int rowCount) = 0;
        virtual void spiritNothingPicked (const juce::String&) {}
        virtual void spiritReturnWhileHidden (const juce::String&) {}
        virtual bool spiritKeyPressed (const juce::KeyPress&) { return true; }         // a key that went to the popup
    };

    // kind: whose history (SpiritRecordMgr::Kind); searchMask: what is searched, see v1::QNdata_SpiritChange
    keyboardspirit (int kind, bool categoryColumn, int searchMask, juce::Colour, juce::Colour, bool clickableHistory,
                    int maxRows);
    ~keyboardspirit() override;

    void setListener (Listener* l)               { listener = l; }
    void setTitleVisible (bool);

    virtual bool handleEditorKey (const juce::KeyPress&, juce::String textOfTheBox);     // true: the key was used
    virtual void showHelp (bool);
    virtual void showHistory (int typeMask);     // SpiritRecordMgr::TypeMask
    void search (const juce::String& text);
    bool shows (const juce::String& text) const  { return isVisible() && text == lastText; }
    static juce::String nothingFound (const juce::String& text)        { return L"“" + text + L"”未找到匹配项"; }
    void pickSelected (const juce::String& text);

    void paint (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override;
    bool keyPressed (const juce::KeyPress& key) override
    {
        return listener != nullptr && listener->spiritKeyPressed (key);
    }
    void mouseDoubleClick (const juce::MouseEvent&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;

protected:
    void contentsChanged() override;
    void returnKeyPressed() override;
    virtual bool selectsFirstRow() const         { return true; }
    void hoverOver (int row);

    std::unique_ptr<SourceItemListboxContents> contents;
    std::unique_ptr<juce::ListBox> list;
    juce::TextEditor help;
    juce::Label historyLabel;
    juce::String helpText, lastText;
    Listener* listener = nullptr;

private:
    void applyColours();
    void appear();

    const int kind, searchMask;
    const bool clickableHistory;
    bool titleVisible = true;
};
