#include "pages/formula/CCodeEditorTokeniser.h"

#include "data/formula/FormulaTokens.h"
#include "pages/formula/FormulaKeywords.h"

CCodeEditorTokeniser::CCodeEditorTokeniser (juce::CodeDocument& read)
    : document (read)
{
    document.addListener (this);
}

CCodeEditorTokeniser::~CCodeEditorTokeniser()
{
    document.removeListener (this);
}

static int typeOf (const FormulaToken& token, const FormulaToken& next)
{
    namespace symbols = formula_symbols;
    using Tokeniser = CCodeEditorTokeniser;
    switch (token.kind)
    {
        case FormulaToken::comment:  return Tokeniser::comment;
        case FormulaToken::percent:  return Tokeniser::integer;
        case FormulaToken::number:   return token.word.find ('.') != std::string::npos ? Tokeniser::decimal : Tokeniser::integer;
        case FormulaToken::text:
        case FormulaToken::quoted:   return Tokeniser::string;
        case FormulaToken::name:
            if (lookUpKeyword (juce::String::fromUTF8 (token.word.c_str())) != nullptr)
                return Tokeniser::keyword;
            return next.kind == FormulaToken::symbol && (next.code == symbols::colon || next.code == symbols::assign)
                       ? Tokeniser::colonVariable : Tokeniser::identifier;
        case FormulaToken::symbol:
            switch (token.code)
            {
                case symbols::illegal:       return Tokeniser::error;
                case symbols::open:
                case symbols::close:         return Tokeniser::bracket;
                case symbols::openIndex:
                case symbols::closeIndex:    return Tokeniser::keyword;
                case symbols::comma:
                case symbols::semicolon:
                case symbols::colon:
                case symbols::assign:
                case symbols::dot:           return Tokeniser::punctuation;
                default:                     return Tokeniser::symbol;
            }
        default:                     return Tokeniser::error;
    }
}

// Only a comment reaches from one line into the next.
CCodeEditorTokeniser::Line CCodeEditorTokeniser::read (const juce::String& content, bool startsInComment)
{
    constexpr int openComment = 7;
    const auto text = std::string (startsInComment ? 1 : 0, '{') + content.toStdString();
    const auto tokens = readAllFormulaTokens (text);
    size_t at = 0;
    int position = startsInComment ? -1 : 0;
    const auto charactersUntil = [&] (size_t byte)
    {
        for (; at < byte; ++at)
            position += (text[at] & 0xC0) != 0x80;
        return juce::jmax (0, position);
    };
    Line line;
    for (size_t i = 0; i + 1 < tokens.size(); ++i)
    {
        line.endsInComment = tokens[i].kind == FormulaToken::wrong && tokens[i].code == openComment && text[tokens[i].start] == '{';
        const int start = charactersUntil (tokens[i].start);
        line.pieces.push_back ({ start, charactersUntil (tokens[i].finish), line.endsInComment ? int (comment) : typeOf (tokens[i], tokens[i + 1]) });
    }
    return line;
}

void CCodeEditorTokeniser::forgetFrom (int position)
{
    const auto line = size_t (juce::CodeDocument::Position (document, position).getLineNumber());
    if (lines.size() > line)
        lines.resize (line);
}

const std::vector<CCodeEditorTokeniser::Piece>& CCodeEditorTokeniser::getPieces (int line)
{
    while (int (lines.size()) <= line)
        lines.push_back (read (document.getLine (int (lines.size())), ! lines.empty() && lines.back().endsInComment));
    return lines[size_t (line)].pieces;
}

const CCodeEditorTokeniser::Piece* CCodeEditorTokeniser::pieceAt (const juce::CodeDocument::Position& at)
{
    for (const auto& piece : getPieces (at.getLineNumber()))
        if (piece.start <= at.getIndexInLine() && at.getIndexInLine() < piece.end)
            return &piece;
    return nullptr;
}

// The blanks before a word belong to it.
int CCodeEditorTokeniser::readNextToken (juce::CodeDocument::Iterator& source)
{
    while (! source.isEOF())
    {
        const juce::CodeDocument::Position at (document, source.getPosition());
        for (const auto& piece : getPieces (at.getLineNumber()))
            if (piece.end > at.getIndexInLine())
            {
                for (int i = at.getIndexInLine(); i < piece.end; ++i)
                    source.skip();
                return piece.type;
            }
        source.skipToEndOfLine();
    }
    return error;
}

juce::CodeEditorComponent::ColourScheme CCodeEditorTokeniser::getDefaultColourScheme()
{
    static const struct { const char* name; juce::uint32 colour; } types[] = {
        { "Error", 0xffcc0000 },       { "Comment", 0xff00aa00 },       { "Keyword", 0xff0000cc },
        { "Operator", 0xff225500 },    { "Identifier", 0xff000000 },    { "Integer", 0xff880000 },
        { "Float", 0xff885500 },       { "String", 0xff990099 },        { "Bracket", 0xff000055 },
        { "Punctuation", 0xff004400 }, { "Preprocessor Text", 0xff660000 }, { "Colon Variable", 0xffff0000 } };
    juce::CodeEditorComponent::ColourScheme scheme;
    for (const auto& one : types)
        scheme.set (one.name, juce::Colour (one.colour));
    return scheme;
}
