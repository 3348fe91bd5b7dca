#include "data/formula/ExpressionParser.h"

#include "data/formula/CFormulaMgr.h"
#include "data/formula/InnerFunctions.h"
#include "data/formula/Instructions.h"
#include "data/formula/Operators.h"

using namespace formula_instructions;
using namespace compile_errors;
using namespace compile_types;
namespace words = formula_keywords;
namespace symbols = formula_symbols;
namespace operators = formula_operators;

namespace {

bool isNumeric (int type)        { return type == numberType || type == seriesType; }

int maskOf (char letter)
{
    switch (letter)
    {
        case 'N': return numberType;
        case 'S': return seriesType;
        case 'A': return numberType | seriesType;
        case 'T': return textType;
        case 'U': return numberType | textType;
        case 'X': return numberType | seriesType | textType;
        default:  return 0;
    }
}

// What a call tells about the formula, for those who feed it.
int flagsOf (const InnerFuncEntry& function)
{
    const std::string_view name = function.name;
    const auto isOneOf = [name] (std::initializer_list<std::string_view> names)
    {
        return std::find (names.begin(), names.end(), name) != names.end();
    };
    return (isOneOf ({ "BUYVOL", "SELLVOL", "ISBUYORDER", "BIDPRICE", "BIDVOL", "ASKPRICE", "ASKVOL" }) ? CFormula::tickData : 0)
         | (isOneOf ({ "ADVANCE", "DECLINE" }) ? CFormula::marketBreadth : 0)
         | (isOneOf ({ "VOL", "AMOUNT", "BUYVOL", "SELLVOL" }) ? CFormula::usesVolume : 0);
}

}

// Not by compiling it: formulas may refer to each other.
static bool hasOutput (const CFormula& formula, const std::string& line)
{
    if (formula.getCompileError() == 0)
        return std::any_of (formula.getOutputs().begin(), formula.getOutputs().end(),
                            [&] (const FormulaResult& one) { return one.line != nullptr && one.line->name == line; });
    const auto tokens = readFormulaTokens (formula.getSourceText());
    for (size_t i = 0; i + 1 < tokens.size(); ++i)
        if (tokens[i].kind == FormulaToken::name && tokens[i].word == line
            && tokens[i + 1].kind == FormulaToken::symbol && tokens[i + 1].code == symbols::colon)
            return true;
    return false;
}

//==============================================================================
int ExpressionParser::combine (int opcode, int left, int right, bool texts)
{
    emit ({ opcode, 0 });
    if (texts && left == textType && right == textType)
        return textType;
    if (! isNumeric (left) || ! isNumeric (right))
        fail (wrongType);
    return left == numberType && right == numberType ? numberType : seriesType;
}

int ExpressionParser::expression()
{
    int type = conjunction();
    while (is (operators::either) || isKeyword (words::orWord))
    {
        next();
        type = combine (operators::either, type, conjunction(), false);
    }
    return type;
}

int ExpressionParser::conjunction()
{
    int type = relation();
    while (is (operators::both) || isKeyword (words::andWord))
    {
        next();
        type = combine (operators::both, type, relation(), false);
    }
    return type;
}

int ExpressionParser::relation()
{
    const int type = sum();
    if (token().kind != FormulaToken::symbol || token().code < operators::equal || token().code > operators::notGreater)
        return type;
    const int opcode = token().code;
    next();
    const int right = sum();
    return combine (opcode, type, right, true) == textType ? int (numberType) : type == numberType && right == numberType ? numberType : seriesType;
}

int ExpressionParser::sum()
{
    int type = noneType;
    if (is (operators::subtract))
    {
        emit (FormulaInstruction::number (pushNumber, 0.0f));
        next();
        type = negated (product());
    }
    else
    {
        if (is (operators::add))
            next();
        type = product();
    }

    while (is (operators::add) || is (operators::subtract))
    {
        const int opcode = token().code;
        next();
        type = combine (opcode, type, product(), true);
    }
    return type;
}

int ExpressionParser::negated (int type)
{
    if (! isNumeric (type))
        fail (wrongType);
    emit ({ operators::subtract, 0 });
    return type;
}

int ExpressionParser::product()
{
    int type = primary();
    while (is (operators::multiply) || is (operators::divide))
    {
        const int opcode = token().code;
        next();
        type = combine (opcode, type, primary(), false);
    }
    return type;
}

int ExpressionParser::primary()
{
    const Level level (*this);

    const auto& first = token();
    switch (first.kind)
    {
        case FormulaToken::number:
            emitNumber (first.value, first.word);
            next();
            return numberType;
        case FormulaToken::percent:
            emit (FormulaInstruction::number (pushPercent, float (first.value)));
            next();
            return percentType;
        case FormulaToken::text:
            emit (FormulaInstruction::indexed (pushText, literal (first.word)));
            next();
            return textType;
        case FormulaToken::quoted:
            return quotedReference();
        case FormulaToken::name:
            return nameOperand();
        case FormulaToken::symbol:
            if (is (operators::subtract))
            {
                next();
                if (token().kind == FormulaToken::number)
                {
                    emitNumber (-token().value, "-" + token().word);
                    next();
                    return numberType;
                }
                emit (FormulaInstruction::number (pushNumber, 0.0f));
                return negated (primary());
            }
            if (is (symbols::open))
            {
                next();
                const int type = expression();
                expect (symbols::close, bracket);
                return type;
            }
            break;
        default:
            break;
    }
    fail (syntax);
}

int ExpressionParser::nameOperand()
{
    const auto meaning = meaningOf (token());
    switch (meaning.kind)
    {
        case Meaning::function:
            if (InnerFuncEntry::isLineStyle (meaning.entry->id))
                fail (wrongType);
            next();
            return call (*meaning.entry);
        case Meaning::parameter:
            emit (FormulaInstruction::indexed (pushParameter, meaning.slot));
            next();
            return numberType;
        case Meaning::variable:
            next();
            return variableOperand (meaning.slot);
        case Meaning::unknown:
        {
            const auto name = token();
            next();                                  // "A：C": the mark behind it is the fault
            failAt (undefined, name.line, name.column);
        }
        case Meaning::keyword:
            if (meaning.word.code >= words::data2 && meaning.word.code <= words::data10)
                return overlayField (meaning.word.code);
            break;
    }
    fail (syntax);
}

int ExpressionParser::variableOperand (int slot)
{
    const auto type = table[size_t (slot)].type;
    const bool array = table[size_t (slot)].array;
    if (! is (symbols::openIndex))
    {
        if (array)
            fail (syntax);
        emit (FormulaInstruction::indexed (loadVariable, slot));
        return type;
    }

    if (! array && type != seriesType)
        fail (noSubscript);
    next();
    if (expression() != numberType)
        fail (syntax);
    expect (symbols::closeIndex, syntax);
    emit (FormulaInstruction::indexed (loadVariable, slot, 1));
    return array && type == textType ? textType : numberType;
}

int ExpressionParser::overlayField (int code)
{
    next();
    expect (symbols::dot, syntax);
    const int field = token().kind == FormulaToken::name ? words::fieldOf (token().word) : -1;
    if (field < 0 || field > 5)
        fail (syntax);
    next();
    flags |= CFormula::overlayData;
    emit ({ formula_instructions::overlayField, (code - words::data2) | field << 8 });
    return seriesType;
}

//==============================================================================
int ExpressionParser::call (const InnerFuncEntry& function)
{
    flags |= flagsOf (function);
    const int count = function.getArgumentCount();
    std::vector<int> types;
    if (count > 0)
    {
        expect (symbols::open, wrongArguments);
        for (int i = 0; i < count; ++i)
        {
            if (i > 0)
                expect (symbols::comma, wrongArguments);
            if (is (symbols::close))
                fail (wrongArguments);
            const auto start = token();
            if (function.arguments[i] == 'V')
            {
                const auto meaning = meaningOf (token());
                if (meaning.kind != Meaning::variable)
                    fail (noSeriesVariable);
                const auto& entry = table[size_t (meaning.slot)];
                if (std::string_view (function.name) != "SETLBOUND" && ! entry.array && entry.type != seriesType)
                    fail (wrongType);
                emit (FormulaInstruction::number (pushNumber, float (meaning.slot)));
                next();
                types.push_back (noneType);
                continue;
            }
            types.push_back (expression());
            if ((types.back() & maskOf (function.arguments[i])) == 0)
                failAt (wrongType, start.line, start.column);
        }
        expect (symbols::close, bracket);
    }
    emit ({ function.id, 0 });
    return resultOf (function, types);
}

int ExpressionParser::resultOf (const InnerFuncEntry& function, const std::vector<int>& types)
{
    const bool numbers = std::all_of (types.begin(), types.end(), [] (int type) { return type == numberType; });
    switch (function.result)
    {
        case 's': return seriesType;
        case 'n': return numberType;
        case 't': return textType;
        case 'a': return numbers ? numberType : seriesType;
        case 'i':
            if (types[1] == textType || types[2] == textType)
            {
                if (types[1] != types[2])
                    fail (wrongType);
                return textType;
            }
            return numbers ? numberType : seriesType;
        default:  return noneType;
    }
}

// "NAME.LINE#WEEK"(1,2), "SH600000$CLOSE", "LIBRARY@FUNCTION"(1)
int ExpressionParser::quotedReference()
{
    const auto place = token();
    const auto stop = [&] (int code) { failAt (code, place.line, place.column); };
    std::string_view rest = place.word;

    const auto trimmed = [] (std::string_view text)
    {
        while (! text.empty() && text.front() == ' ') text.remove_prefix (1);
        while (! text.empty() && text.back() == ' ')  text.remove_suffix (1);
        return std::string (text);
    };
    const auto take = [&] (std::string_view ends)
    {
        const size_t end = std::min (rest.find_first_of (ends), rest.size());
        const auto part = trimmed (rest.substr (0, end));
        rest.remove_prefix (end);
        return part;
    };

    int type = 0, which = 0;
    std::string name = take (".#$@"), line;
    FormulaPtr formula;
    if (rest.starts_with ('$'))
    {
        type = 64;
        which = words::fieldOf (upperCaseLetters (trimmed (rest.substr (1))));
        if (which < 0)
            stop (noField);
        name = upperCaseLetters (name);
    }
    else if (rest.starts_with ('@'))
    {
        type = 128;
        line = upperCaseLetters (trimmed (rest.substr (1)));
        if (line.empty())
            stop (noFunctionName);
    }
    else
    {
        for (const auto& [word, code] : { std::pair ("EXPLORER ", 2), std::pair ("SYSTEM ", 4) })
            if (upperCaseLetters (name).starts_with (word))
            {
                type = code;
                name = trimmed (std::string_view (name).substr (std::string_view (word).size()));
            }
        if (rest.starts_with ('.'))
        {
            rest.remove_prefix (1);
            line = upperCaseLetters (take ("#"));
            if (line.empty())
                stop (syntax);
            if (! isFormulaName (line))              // parameters stand behind the quotes
                stop (quote);
        }
        if (rest.starts_with ('#'))
        {
            const bool later = rest.starts_with ("##");
            rest.remove_prefix (later ? 2 : 1);
            type += later ? 1 : 0;
            which = words::periodOf (upperCaseLetters (trimmed (rest))) + 1;
            if (which <= 0)
                stop (badPeriod);
        }

        if (! ownName.empty() && (name == ownName || upperCaseLetters (name) == ownName))
            stop (itself);
        formula = CFormulaMgr::getInstance()->findWritten (name);
        if (formula == nullptr)
            stop (unknownFormula);
        name = formula->getName();
        if (! line.empty() && ! hasOutput (*formula, line))
            stop (unknownLine);
    }
    next();

    const int count = referenceArguments();
    if (count >= 0 && formula != nullptr && count != int (formula->getParams().size()))
        stop (wrongArguments);

    auto& references = made.references;
    const auto known = std::find_if (references.begin(), references.end(), [&] (const FormulaReference& one)
                                     { return one.name == name && one.line == line; });
    const int index = int (known - references.begin());
    if (index > 255)
        stop (syntax);
    if (known == references.end())
        references.push_back ({ name, line });
    emit ({ formula_instructions::reference, std::int32_t (std::uint32_t (index) | std::uint32_t (which) << 8 | std::uint32_t (std::max (count, 0)) << 16
                                                         | std::uint32_t (type) << 24) });
    return seriesType;
}

// -1 without brackets: the formula's own values.
int ExpressionParser::referenceArguments()
{
    if (! is (symbols::open))
        return -1;
    next();
    int count = 0;
    while (! is (symbols::close))
    {
        if (count > 0)
            expect (symbols::comma, wrongArguments);
        if (expression() != numberType)
            fail (wrongType);
        if (++count > 255)
            fail (wrongArguments);
    }
    next();
    return count;
}
