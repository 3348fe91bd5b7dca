/*
 * Cuts the UTF-8 text of a formula into tokens that carry their kind, value and place. A Reader
 * goes through the bytes once: it skips blanks, picks a reading function by the next character,
 * and moves only through advance, which keeps line and column in step with the position.
 * readFormulaTokens drops comments and stops at the first wrong token, while readAllFormulaTokens
 * keeps both and goes on to the end. The helpers for names use the same character rules and count
 * lengths as GBK would.
 */
#include "data/formula/FormulaTokens.h"

#include <algorithm>
#include <charconv>

#include "data/formula/FormulaLimits.h"

namespace {

// These go into the code of a wrong token, the field that holds the symbol's number in a symbol
// token.
enum Error { syntaxError = 3, illegalCharacter = 5, openComment = 7, openQuote = 8, badNumber = 16, longName = 20, longText = 40 };

bool isDigit (char c)        { return c >= '0' && c <= '9'; }
bool isBlank (char c)        { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; }

// Pasted from pages and documents, where nobody sees them: no-break and zero-width spaces, byte-order marks. The last one is
// the blank of a Chinese input method.
constexpr std::string_view invisible[] = { "\u00A0", "\u200B", "\u200C", "\u200D", "\u202F", "\u2060", "\uFEFF", "\u3000" };

size_t blankAt (std::string_view text, size_t at)    // its bytes, 0 where another character stands
{
    // substr throws if it starts beyond the text, hence the limit.
    const auto rest = text.substr (std::min (at, text.size()));
    if (rest.empty() || isBlank (rest[0]))
        return rest.empty() ? 0 : 1;
    for (const auto one : invisible)
        if (rest.starts_with (one))
            return one.size();
    return 0;
}

// Every byte of a Chinese character belongs to a name.
bool isNameCharacter (char c)
{
    // Where char is signed, the bytes of a Chinese character would be negative and fail the
    // comparison with 64.
    const auto byte = static_cast<unsigned char> (c);
    return c == '%' || c == '_' || isDigit (c) || (byte >= 64 && c != '@' && c != '[' && c != ']' && c != '|' && c != '{' && c != '}');
}

// Chinese punctuation, typed where the language has its own: "；" for ";". It looks alike, so it is named as a fault and
// never part of a name. Its bytes, 0 where another character stands.
size_t chineseMarkAt (std::string_view text, size_t at)
{
    const auto byte = [&] (size_t i) { return static_cast<unsigned char> (text[at + i]); };
    // The lowest mark, 0x2014, already begins with the byte E2, so smaller first bytes need no
    // decoding.
    if (at + 3 > text.size() || byte (0) < 0xE2)
        return 0;
    // Puts together a three-byte character: "；" is EF BC 9B, which gives 0xF000 + 0xF00 + 0x1B =
    // 0xFF1B.
    const unsigned c = (byte (0) & 0x0F) << 12 | (byte (1) & 0x3F) << 6 | (byte (2) & 0x3F);
    // 0xFF05 and 0xFF3F, the wide forms of % and _, are left out and so remain name characters, as
    // are wide digits and letters.
    const bool isMark = (c >= 0x2014 && c <= 0x2026) || (c >= 0x3001 && c <= 0x3002) || (c >= 0x3008 && c <= 0x3011)
                     || (c >= 0xFF01 && c <= 0xFF0F && c != 0xFF05) || (c >= 0xFF1A && c <= 0xFF20)
                     || (c >= 0xFF3B && c <= 0xFF40 && c != 0xFF3F) || (c >= 0xFF5B && c <= 0xFF65) || c == 0xFFE5;
    // From F0 on a character has four bytes, and its first three could pass for a mark: F2 80 94
    // would decode to 0x2014.
    return byte (0) < 0xF0 && isMark ? 3 : 0;
}

// readSymbol takes the first entry that fits. With "<" ahead of "<=", the text "<=" would become
// 43 and 39 instead of 44.
struct Symbol { std::string_view text; int code; };
constexpr Symbol symbols[] = {                       // the longer ones first
    { "&&", 45 }, { "||", 46 }, { ":=", formula_symbols::assign }, { "<=", 44 }, { "<>", 40 }, { ">=", 42 },
    { "+", 31 }, { "-", 32 }, { "*", 33 }, { "/", 34 }, { "=", 39 }, { ">", 41 }, { "<", 43 },
    { "(", formula_symbols::open }, { ")", formula_symbols::close }, { ",", formula_symbols::comma },
    { ";", formula_symbols::semicolon }, { ":", formula_symbols::colon }, { ".", formula_symbols::dot },
    { "[", formula_symbols::openIndex }, { "]", formula_symbols::closeIndex }
};

// Keeps only a view, so the source must outlive it. The position is never set back, so one Reader
// serves for one reading.
class Reader
{
public:
    explicit Reader (std::string_view source) : text (source) {}

    std::vector<FormulaToken> read (bool everything)
    {
        std::vector<FormulaToken> tokens;
        do
        {
            while (const size_t bytes = blankAt (text, at))
                advance (bytes);
            FormulaToken token;
            token.line = line;
            token.column = column;
            token.start = at;
            readToken (token);
            // A stray "}" is marked as wrong without being passed. Without this step, reading
            // everything would stay on it forever.
            if (at == token.start && ! finished())
                advance();
            token.endLine = line;
            token.endColumn = column;
            token.finish = at;
            if (token.kind != FormulaToken::comment || everything)
                tokens.push_back (std::move (token));
        }
        while (tokens.empty() || (tokens.back().kind != FormulaToken::end && (everything || tokens.back().kind != FormulaToken::wrong)));
        return tokens;
    }

private:
    char current() const                { return at < text.size() ? text[at] : 0; }
    char following() const              { return at + 1 < text.size() ? text[at + 1] : 0; }
    bool finished() const               { return at >= text.size(); }

    void advance (size_t bytes)
    {
        for (; bytes > 0; --bytes)
            advance();
    }

    // Must not be called at the end of the text. A tab moves to the next multiple of 4: from
    // column 5 to 5 / 4 * 4 + 4 = 8.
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

    void readComment (FormulaToken& token)
    {
        token.kind = FormulaToken::comment;
        const char last = current() == '{' ? '}' : '\n';
        while (! finished() && current() != last)
            advance();
        // A comment after "//" may end with the text, but one in braces needs its "}".
        if (finished() && last == '}')
            fail (token, openComment);
        else if (last == '}')
            advance();
    }

    static void fail (FormulaToken& token, int error)
    {
        token.kind = FormulaToken::wrong;
        token.code = error;
    }

    // The order of the tests matters: "//" has to be seen before "/" is read as a symbol, and
    // digits and Chinese marks before names, since their bytes count as name characters too. At
    // the end of the text the token stays as it was made, which is how read comes to its last one.
    void readToken (FormulaToken& token)
    {
        const char c = current();
        if (finished())
            return;
        if (c == '{' || (c == '/' && following() == '/'))
            readComment (token);
        else if (isDigit (c))
            readNumber (token);
        else if (c == '\'')
            readText (token);
        else if (c == '"')
            readQuoted (token);
        else if (c == '}')
            fail (token, openComment);
        else if (const size_t bytes = chineseMarkAt (text, at); bytes > 0)
        {
            advance (bytes);
            fail (token, illegalCharacter);
        }
        else if (isNameCharacter (c))
            readName (token);
        else
            readSymbol (token);
    }

    // Also stops before Chinese marks and invisible blanks, whose bytes belongs may accept:
    // "CLOSE；" gives CLOSE, and the mark becomes a fault of its own.
    std::string_view take (bool (*belongs) (char))
    {
        const size_t from = at;
        while (! finished() && belongs (current()) && chineseMarkAt (text, at) == 0 && blankAt (text, at) == 0)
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
            // Takes the digits beyond the limit as well, so that they don't begin another token.
            // For 0x1F the loop goes from 1 to 1 * 16 + 15 = 31.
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
            // A point needs a digit behind it, so "3." is a fault.
            if (! isDigit (current()))
                return fail (token, badNumber);
            take (isDigit);
        }
        token.word = std::string (text.substr (from, at - from));
        if (token.word.size() > size_t (formula_limits::numberBytes))
            return fail (token, syntaxError);
        std::from_chars (token.word.data(), token.word.data() + token.word.size(), token.value);
        // Only whole numbers become percentages: "20%" is one token with the value 20, but after
        // "2.5" the % is left to begin a name.
        if (current() == '%' && token.word.find ('.') == std::string::npos)
        {
            advance();
            token.kind = FormulaToken::percent;
        }
    }

    // Ends on its line: without its second quote it would swallow the statements below.
    void readText (FormulaToken& token)
    {
        advance();
        token.kind = FormulaToken::text;
        while (! finished() && current() != '\'' && current() != '\n')
        {
            const char c = current();
            if (c != '\xFF')                         // separates the texts in a formula file, and is no character
                token.word += isBlank (c) ? ' ' : c;
            advance();
        }
        // The line break is not consumed, so reading everything carries on with the next line
        // after the fault.
        if (current() != '\'')
            return fail (token, openQuote);
        advance();
        if (token.word.size() > size_t (formula_limits::literalBytes))
            fail (token, longText);
    }

    void readQuoted (FormulaToken& token)
    {
        advance();
        token.kind = FormulaToken::quoted;
        // Stops at a semicolon as well, so that a missing quote doesn't reach into the next
        // statement.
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
        // fail changes only kind and code, so the word of a name that is too long remains readable
        // in the token.
        if (gbkLength (token.word) > formula_limits::nameBytes)
            fail (token, longName);
    }

    void readSymbol (FormulaToken& token)
    {
        token.kind = FormulaToken::symbol;
        // An unknown character stays a symbol with this code and is not a wrong token, so it
        // doesn't end the reading.
        token.code = formula_symbols::illegal;
        for (const auto& one : symbols)
            if (text.substr (at).starts_with (one.text))
            {
                token.code = one.code;
                // One byte less than the symbol has, because the advance behind the loop takes the
                // last one, or the unknown character if nothing fitted.
                advance (one.text.size() - 1);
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
    return Reader (text).read (false);
}

std::vector<FormulaToken> readAllFormulaTokens (std::string_view text)
{
    return Reader (text).read (true);
}

// An empty text passes too.
bool isFormulaName (std::string_view text)
{
    return std::all_of (text.begin(), text.end(), isNameCharacter);
}

// Touches only a to z, so the bytes of other characters stay whole and the locale plays no part.
std::string upperCaseLetters (std::string_view text)
{
    std::string upper (text);
    for (char& c : upper)
        if (c >= 'a' && c <= 'z')
            c = char (c - 'a' + 'A');
    return upper;
}

// Counts 1 for an ASCII byte, 2 for the first byte of a longer character and nothing for the bytes
// that follow it: "A；" has 4 bytes here and gives 1 + 2 = 3.
int gbkLength (std::string_view utf8)
{
    int length = 0;
    for (const char c : utf8)
        length += (c & 0x80) == 0 ? 1 : (c & 0xC0) != 0x80 ? 2 : 0;
    return length;
}
