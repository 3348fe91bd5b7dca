#pragma once

// Colours of a formula's text. The words are those that the compiler reads, so a fault shows where it will be named.
// Reads line by line, and after a change only from there on and as far as somebody looks. Owned by the editor window, used
// by its code editor; message thread.

#include <juce_gui_extra/juce_gui_extra.h>

class CCodeEditorTokeniser final : public juce::CodeTokeniser, private juce::CodeDocument::Listener
{
public:
    enum Type { error, comment, keyword, symbol, identifier, integer, decimal, string, bracket, punctuation, preprocessor, colonVariable };
    struct Piece { int start = 0, end = 0, type = error; };              // characters of the line

    explicit CCodeEditorTokeniser (juce::CodeDocument&);
    ~CCodeEditorTokeniser() override;

    int readNextToken (juce::CodeDocument::Iterator&) override;
    juce::CodeEditorComponent::ColourScheme getDefaultColourScheme() override;

    const std::vector<Piece>& getPieces (int line);                      // in order; blanks lie between them
    const Piece* pieceAt (const juce::CodeDocument::Position&);          // null between them

private:
    struct Line { std::vector<Piece> pieces; bool endsInComment = false; };

    static Line read (const juce::String&, bool startsInComment);
    void forgetFrom (int position);
    void codeDocumentTextInserted (const juce::String&, int start) override      { forgetFrom (start); }
    void codeDocumentTextDeleted (int start, int) override                       { forgetFrom (start); }

    juce::CodeDocument& document;
    std::vector<Line> lines;                                             // those read so far
};
