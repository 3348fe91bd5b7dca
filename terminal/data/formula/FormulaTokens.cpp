#include "data/formula/FormulaTokens.h"

#include <algorithm>
#include <charconv>

#include "data/formula/FormulaLimits.h"

namespace {

enum Error { syntaxError = 3, openComment = 7, openQuote = 8, badNumber = 16, longName = 20, longText = 40 };

bool isDigit (char c)        { return c >= '0' && c <= '9'; }
bool isBlank (char c)        { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; }

// Every byte of a Chinese character belongs to a name.
bool isNameCharacter (char c)
{
    const auto byte = static_cast<unsigned char> (c);
    return c == '%' || c == '_' || isDigit (c) || (byte >= 64 && c != '@' && c != '[' && c != ']' && c != '|' && c != '{' && c != '}');
}

struct Symbol { std::string_view text; int code; };
constexpr Symbol symbols[] = {                       // the longer ones first
    { "&&", 45 }, { "||", 46 }, { ":=", formula_symbols::assign }, { "<=", 44 }, { "<>", 40 }, { ">=", 42 },
    { "+", 31 }, { "-", 32 }, { "*", 33 }, { "/", 34 }, { "=", 39 }, { ">", 41 }, { "<", 43 },
    { "(", formula_symbols::open }, { ")", formula_symbols::close }, { ",", formula_symbols::comma },
    { ";", formula_symbols::semicolon }, { ":", formula_symbols::colon }, { ".", formula_symbols::dot },
    { "[", formula_symbols::openIndex }, { "]", formula_symbols::closeIndex }
};

class Reader
{
public:
    explicit Reader (std::string_view source) : text (source) {}

    std::vector<FormulaToken> read()
    {
        std::vector<FormulaToken> tokens;
        do
        {
            FormulaToken token;
            const bool closed = skipBlanks (token);
            if (closed)
            {
                token.line = line;
                token.column = column;
                readToken (token);
            }
            token.endLine = line;
            token.endColumn = column;
            tokens.push_back (std::move (token));
        }
        while (tokens.back().kind != FormulaToken::end && tokens.back().kind != FormulaToken::wrong);
        return tokens;
    }

private:
    char current() const                { return at < text.size() ? text[at] : 0; }
    char following() const              { return at + 1 < text.size() ? text[at + 1] : 0; }
    bool finished() const               { return at >= text.size(); }

    void advance()
    {
        const char c = text[at++];
        if (c == '\n')
        {
            ++line;
            column = 0;
        }
        else if (c == '\t')
            column = column / 4 * 4 + 4;
        else if (c != '\r' && (c & 0xC0) != 0x80)    // a character counts once, however many bytes it has
            ++column;
    }

    // False: a comment without an end, which the token then reports.
    bool skipBlanks (FormulaToken& token)
    {
        while (! finished())
        {
            if (isBlank (current()))
                advance();
            else if (current() == '/' && following() == '/')
                while (! finished() && current() != '\n')
                    advance();
            else if (current() == '{')
            {
                token.line = line;
                token.column = column;
                while (! finished() && current() != '}')
                    advance();
                if (finished())
                {
                    fail (token, openComment);
                    return false;
                }
                advance();
            }
            else
                break;
        }
        return true;
    }

    static void fail (FormulaToken& token, int error)
    {
        token.kind = FormulaToken::wrong;
        token.code = error;
    }

    void readToken (FormulaToken& token)
    {
        const char c = current();
        if (finished())
            return;
        if (isDigit (c))
            readNumber (token);
        else if (c == '\'')
            readText (token);
        else if (c == '"')
            readQuoted (token);
        else if (c == '}')
            fail (token, openComment);
        else if (isNameCharacter (c))
            readName (token);
        else
            readSymbol (token);
    }

    std::string_view take (bool (*belongs) (char))
    {
        const size_t from = at;
        while (! finished() && belongs (current()))
            advance();
        return text.substr (from, at - from);
    }

    void readNumber (FormulaToken& token)
    {
        token.kind = FormulaToken::number;
        if (following() == 'x' || following() == 'X')
        {
            advance();
            advance();
            constexpr size_t digitsThatCount = 38;
            const auto digits = take (isNameCharacter);
            for (const char c : digits.substr (0, digitsThatCount))
                token.value = token.value * 16 + (isDigit (c) ? c - '0' : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                                               : c >= 'a' && c <= 'f' ? c - 'a' + 10 : 0);
            return;
        }

        const size_t from = at;
        take (isDigit);
        if (current() == '.')
        {
            advance();
            if (! isDigit (current()))
                return fail (token, badNumber);
            take (isDigit);
        }
        token.word = std::string (text.substr (from, at - from));
        if (token.word.size() > size_t (formula_limits::numberBytes))
            return fail (token, syntaxError);
        std::from_chars (token.word.data(), token.word.data() + token.word.size(), token.value);
        if (current() == '%' && token.word.find ('.') == std::string::npos)
        {
            advance();
            token.kind = FormulaToken::percent;
        }
    }

    void readText (FormulaToken& token)
    {
        advance();
        token.kind = FormulaToken::text;
        while (! finished() && current() != '\'')
        {
            const char c = current();
            if (c != '\xFF')                         // separates the texts in a formula file, and is no character
                token.word += isBlank (c) ? ' ' : c;
            advance();
        }
        if (! finished())
            advance();
        if (token.word.size() > size_t (formula_limits::literalBytes))
            fail (token, longText);
    }

    void readQuoted (FormulaToken& token)
    {
        advance();
        token.kind = FormulaToken::quoted;
        while (! finished() && current() != '"' && current() != '\n' && current() != ';')
        {
            token.word += current();
            advance();
        }
        if (current() != '"')
            return fail (token, openQuote);
        advance();
        if (token.word.size() > size_t (formula_limits::literalBytes))
            fail (token, syntaxError);
    }

    void readName (FormulaToken& token)
    {
        token.kind = FormulaToken::name;
        token.word = upperCaseLetters (take (isNameCharacter));
        if (gbkLength (token.word) > formula_limits::nameBytes)
            fail (token, longName);
    }

    void readSymbol (FormulaToken& token)
    {
        token.kind = FormulaToken::symbol;
        token.code = formula_symbols::illegal;
        for (const auto& one : symbols)
            if (text.substr (at).starts_with (one.text))
            {
                token.code = one.code;
                for (size_t i = 1; i < one.text.size(); ++i)
                    advance();
                break;
            }
        advance();
    }

    std::string_view text;
    size_t at = 0;
    int line = 0, column = 0;
};

}

std::vector<FormulaToken> readFormulaTokens (std::string_view text)
{
    return Reader (text).read();
}

bool isFormulaName (std::string_view text)
{
    return std::all_of (text.begin(), text.end(), isNameCharacter);
}

std::string upperCaseLetters (std::string_view text)
{
    std::string upper (text);
    for (char& c : upper)
        if (c >= 'a' && c <= 'z')
            c = char (c - 'a' + 'A');
    return upper;
}

int gbkLength (std::string_view utf8)
{
    int length = 0;
    for (const char c : utf8)
        length += (c & 0x80) == 0 ? 1 : (c & 0xC0) != 0x80 ? 2 : 0;
    return length;
}
