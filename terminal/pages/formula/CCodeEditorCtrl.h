#pragma once

// Where a formula is written: coloured words, completion, a tip for the keyword under the mouse, the line of a fault
// marked. The framework's code editor gives every character one column; Chinese ones take two, so this one places text,
// caret and mouse itself. Owned by the editor window with document and tokeniser; message thread.

#include "pages/formula/CCodeEditorTokeniser.h"
#include "pages/formula/CKeyWordTip.h"
#include "pages/formula/CompletionList.h"

class CCodeEditorCtrl final : public juce::CodeEditorComponent, private juce::CodeDocument::Listener
{
public:
    CCodeEditorCtrl (juce::CodeDocument&, CCodeEditorTokeniser&);
    ~CCodeEditorCtrl() override;

    void attachSuggestionList();                                 // to the parent, once this has one
    void setPlaceholderVisible (bool);
    void markErrorLine (int line);                               // from 0, until the text changes; below 0: none
    void hideKeywordTip();

    std::function<bool (const juce::String& name)> isParameter;   // declared elsewhere than in the text

    bool keyPressed (const juce::KeyPress&) override;
    bool keyStateChanged (bool isDown) override;
    void insertTextAtCaret (const juce::String&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override            { hideKeywordTip(); }
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;
    void focusGained (FocusChangeType) override;
    void focusLost (FocusChangeType) override;
    void resized() override;
    void paint (juce::Graphics&) override;
    void addPopupMenuItems (juce::PopupMenu&, const juce::MouseEvent*) override;
    void caretPositionMoved() override;
    void editorViewportPositionChanged() override                { hideKeywordTip(); }
    juce::Rectangle<int> getCaretRectangleForCharIndex (int index) const override;

private:
    using Position = juce::CodeDocument::Position;

    void updateCaretPosition() override;
    int columnsOf (const juce::String& line, int characters) const;
    float firstColumnX() const;
    juce::Rectangle<int> placeOf (const Position&) const;
    Position positionAt (juce::Point<int>, bool nearest) const;  // nearest gap, or the character there
    juce::MouseEvent inFrameworkColumns (const juce::MouseEvent&) const;
    int wordStart() const;                                       // of the letters left of the caret, in the document
    juce::String typedWord() const;                              // these letters
    juce::String selectedName() const;                           // in the list
    bool isOwnName (const Position& start, const juce::String& word);
    void updateSuggestions();
    void insertSelectedSuggestion();
    void codeDocumentTextInserted (const juce::String&, int) override    { markErrorLine (-1); }
    void codeDocumentTextDeleted (int, int) override                     { markErrorLine (-1); }

    CCodeEditorTokeniser& tokeniser;
    const std::unique_ptr<juce::LookAndFeel> look;
    juce::Label placeholder;
    CompletionList suggestionList;
    std::unique_ptr<CKeyWordTip> keywordTip;
    int tipStart = -1;                                           // the word it was made for
    int hiddenColumns = 0;                                       // scrolled beyond what the framework allows
    int errorLine = -1;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CCodeEditorCtrl)
};
