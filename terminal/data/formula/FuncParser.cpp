#include "data/formula/FuncParser.h"

#include <algorithm>
#include <cmath>

#include "data/formula/CFormulaMgr.h"
#include "data/formula/FormulaCall.h"
#include "data/formula/FormulaLimits.h"
#include "data/formula/InnerFunctions.h"
#include "data/formula/Instructions.h"
#include "data/formula/Operators.h"

namespace {

using namespace formula_instructions;
namespace words = formula_keywords;
namespace symbols = formula_symbols;
namespace operators = formula_operators;

enum Error : int
{
    noOutput = 2, syntax = 3, noSemicolon = 4, bracket = 6, tooManyParameters = 11, wrongType = 15, wrongArguments = 17,
    reserved = 19, undefined = 22, defined = 23, badPeriod = 27, unknownFormula = 29, badDefault = 31, badStep = 32,
    oneOutputOnly = 34, noFunctionName = 35, signalsOnly = 38, noField = 39, drawingElsewhere = 41, textOutput = 42,
    tooManyTexts = 43, tooManyOutputs = 45, tooManyNumbers = 46, elementNumber = 48, noSubscript = 49, noSeriesVariable = 50,
    itself = 51
};

enum Type : int
{
    none = FormulaValue::none, numberType = FormulaValue::number, seriesType = FormulaValue::series,
    textType = FormulaValue::text, percentType = FormulaValue::percent
};

constexpr float smallestStep = 0.0001f;
constexpr int notOutput = 0x10000;                   // in the variable list; below it the index of the output

const char* const signalNames[] = { "ENTERLONG", "EXITLONG", "ENTERSHORT", "EXITSHORT" };

int signalOf (const std::string& name)               // 2, 4, 8, 16; 0: no signal
{
    for (int i = 0; i < 4; ++i)
        if (name == signalNames[i])
            return 2 << i;
    return 0;
}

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

// One level deeper, until the end of the scope.
struct Deeper
{
    explicit Deeper (int& counter) : depth (counter) { ++depth; }
    ~Deeper() { --depth; }
    int& depth;
};

}

//==============================================================================
void FuncParser::attach (const CFormula& formula)
{
    kind = formula.kind;
    ownName = formula.name;
    params = formula.params;
    flags = formula.flags & CFormula::dailyOnly;
    for (const auto& one : params)
    {
        CVariableTable entry;
        entry.name = upperCaseLetters (one.name);
        entry.kind = CVariableTable::parameter;
        table.push_back (std::move (entry));
    }

    if (formula.sourceText.size() <= size_t (formula_limits::textBytes))
        tokens = readFormulaTokens (formula.sourceText);
    else
        {
        tokens.emplace_back();
        tokens.back().kind = FormulaToken::wrong;
        tokens.back().code = syntax;
    }
}

int FuncParser::parse()
{
    try
    {
        if (params.size() > size_t (formula_limits::parameters))
            fail (tooManyParameters);
        readInputs();
        statements (false);
        finish();
    }
    catch (const Stop&) {}
    return error;
}

void FuncParser::giveTo (CFormula& formula)
{
    if (error != 0)
    {
        formula.compiled = {};
        return;
    }
    formula.compiled = std::move (made);
    formula.params = std::move (params);
    formula.flags = std::uint16_t (flags);
    if (hasRefLines)
        formula.takeReferenceLines (refLines);
}

void FuncParser::fail (int code)
{
    // What is missing at the end is missing behind the last word, not on the empty lines below.
    if (token().kind == FormulaToken::end && at > 0)
        failAt (code, tokens[at - 1].endLine, tokens[at - 1].endColumn);
    failAt (code, token().line, token().column);
}

void FuncParser::failAt (int code, int line, int column)
{
    error = code;
    errorLine = line;
    errorColumn = column;
    throw Stop();
}

void FuncParser::next()
{
    if (token().kind == FormulaToken::wrong)
        fail (token().code);
    if (at + 1 < tokens.size())
        ++at;
    if (token().kind == FormulaToken::wrong)
        fail (token().code);
}

void FuncParser::expect (int symbol, int code)
{
    if (! is (symbol))
        fail (code);
    next();
}

bool FuncParser::isKeyword (int code)
{
    return token().kind == FormulaToken::name && meaningOf (token()).kind == Meaning::keyword
        && meaningOf (token()).word.code == code;
}

FuncParser::Meaning FuncParser::meaningOf (const FormulaToken& name)
{
    Meaning meaning;
    if (name.kind != FormulaToken::name)
        return meaning;

    meaning.entry = CInnerFuncInfo::findByName (name.word);
    if (meaning.entry != nullptr)
    {
        meaning.kind = Meaning::function;
        if (meaning.entry->isDrawing() && kind != CFormula::indicator)
            failAt (drawingElsewhere, name.line, name.column);
        return meaning;
    }

    meaning.word = words::find (name.word);
    if (meaning.word.code != words::noWord && (meaning.word.code < words::firstPeriod || meaning.word.code > words::lastPeriod))
    {
        meaning.kind = Meaning::keyword;
        return meaning;
    }

    for (size_t i = 0; i < params.size(); ++i)
        if (table[i].name == name.word)
        {
            meaning.kind = Meaning::parameter;
            meaning.slot = int (i);
            return meaning;
        }

    const auto known = variableSlots.find (name.word);
    if (known != variableSlots.end())
    {
        meaning.kind = Meaning::variable;
        meaning.slot = known->second;
    }
    return meaning;
}

int FuncParser::addVariable (const std::string& name)
{
    if (table.size() >= size_t (formula_limits::variables))
        fail (tooManyOutputs);
    const int slot = int (table.size());
    table.emplace_back();
    table.back().name = name;
    table.back().kind = CVariableTable::assigned;
    if (! name.empty())
        variableSlots.emplace (name, slot);
    return slot;
}

int FuncParser::targetVariable()
{
    const auto meaning = meaningOf (token());
    return meaning.kind == Meaning::variable ? meaning.slot : meaning.kind == Meaning::unknown ? addVariable (token().word) : -1;
}

//==============================================================================
void FuncParser::emit (FormulaInstruction step)
{
    if (made.code.size() >= size_t (formula_limits::instructions))
        fail (syntax);
    made.code.push_back (step);
}

int FuncParser::emitJump (int opcode)
{
    emit ({ opcode, 0 });
    return int (made.code.size()) - 1;
}

void FuncParser::setTarget (int jump, size_t target)
{
    made.code[size_t (jump)].operand = std::int32_t (target);
}

//==============================================================================
// Until the end of the text, or until END.
void FuncParser::statements (bool withinBlock)
{
    while (true)
    {
        while (is (symbols::semicolon))
            next();
        if (token().kind == FormulaToken::wrong)
            fail (token().code);
        if (token().kind == FormulaToken::end)
        {
            if (withinBlock)
                fail (syntax);
            return;
        }
        if (withinBlock && isKeyword (words::end))
            return;
        if (! startsStatement())
            fail (syntax);
        statement();
    }
}

bool FuncParser::startsStatement()
{
    const auto& first = token();
    switch (first.kind)
    {
        case FormulaToken::number:
        case FormulaToken::quoted:
        case FormulaToken::text:
            return true;
        case FormulaToken::symbol:
            return is (symbols::open) || is (operators::subtract) || is (operators::add) || is (symbols::semicolon);
        case FormulaToken::name:
        {
            const auto meaning = meaningOf (first);
            if (meaning.kind == Meaning::function)
                return ! InnerFuncEntry::isLineStyle (meaning.entry->id);
            const int code = meaning.word.code;
            return meaning.kind != Meaning::keyword || code >= words::input || (code >= words::exitWord && code <= words::end)
                || code == words::elseWord || code == words::forWord || (code >= words::whileWord && code <= words::breakWord);
        }
        default:
            return false;
    }
}

void FuncParser::statement()
{
    const Deeper level (depth);
    if (depth > formula_limits::nesting)
        fail (syntax);

    const auto meaning = meaningOf (token());
    const bool before = peek().kind == FormulaToken::symbol;
    const bool assigns = before && (peek().code == symbols::assign || peek().code == symbols::colon);

    if (meaning.kind == Meaning::keyword)
        switch (meaning.word.code)
        {
            case words::input:
            case words::refLine:
            case words::variable:
                next();
                expect (symbols::colon, syntax);
                if (meaning.word.code == words::input)
                    while (! is (symbols::semicolon))        // read already
                        next();
                else if (meaning.word.code == words::refLine)
                    referenceLines();
                else
                    variables();
                return;
            case words::begin:
                emit ({ blockBegin, 0 });
                next();
                statements (true);
                emit ({ blockEnd, 0 });
                next();
                return;
            case words::forWord:
                return forLoop();
            case words::whileWord:
                return whileLoop();
            case words::exitWord:
                emit ({ endRun, 0 });
                next();
                return;
            case words::breakWord:
                if (breaks.empty())
                    fail (syntax);
                emit ({ breakMark, 0 });
                breaks.back().push_back (emitJump (jump));
                next();
                return;
            default:
                break;
        }

    if (assigns)
    {
        if (meaning.kind != Meaning::variable && (meaning.kind != Meaning::unknown || token().kind != FormulaToken::name))
            fail (reserved);
        const int slot = targetVariable();
        next();
        return assignment (slot, false);
    }

    // X[I] := ... ; anything else with a subscript is an expression.
    if (token().kind == FormulaToken::name && before && peek().code == symbols::openIndex
        && (meaning.kind == Meaning::variable || meaning.kind == Meaning::unknown))
    {
        size_t ahead = 2;
        for (int open = 1; open > 0 && peek (ahead).kind != FormulaToken::end && peek (ahead).kind != FormulaToken::wrong; ++ahead)
            if (peek (ahead).kind == FormulaToken::symbol)
                open += peek (ahead).code == symbols::openIndex ? 1 : peek (ahead).code == symbols::closeIndex ? -1 : 0;
        if (peek (ahead).kind == FormulaToken::symbol && (peek (ahead).code == symbols::assign || peek (ahead).code == symbols::colon))
        {
            const int slot = targetVariable();
            next();
            next();
            if (expression() != numberType)
                fail (syntax);
            expect (symbols::closeIndex, syntax);
            return assignment (slot, true);
        }
    }

    unnamedOutput();
}

// Behind the name, at ":=" or ":".
void FuncParser::assignment (int slot, bool subscript)
{
    const bool output = is (symbols::colon);
    if (output && table[size_t (slot)].output)
        fail (defined);
    if (output && kind == CFormula::trader && signalOf (table[size_t (slot)].name) == 0)
        fail (signalsOnly);
    table[size_t (slot)].output |= output;
    next();

    const int type = expression();
    auto& entry = table[size_t (slot)];
    if (! subscript)
        entry.type = type;
    else if (type == numberType)
        entry.type = seriesType;
    else if (type == textType)
        entry.type = textType;
    else
        fail (elementNumber);
    finishStatement (slot, subscript);
}

void FuncParser::unnamedOutput()
{
    const auto start = token();
    const int type = expression();
    if (kind == CFormula::trader)
        failAt (signalsOnly, start.line, start.column);
    const int slot = addVariable ({});
    table[size_t (slot)].output = true;
    table[size_t (slot)].type = type;
    finishStatement (slot, false);
}

void FuncParser::finishStatement (int slot, bool subscript)
{
    auto& entry = table[size_t (slot)];
    if (entry.output && entry.type == textType)
        fail (textOutput);
    if (entry.output && kind == CFormula::colouredBars)
        entry.colour = 0xFF0000;
    emit (FormulaInstruction::indexed (storeVariable, slot, entry.output ? 0 : 1, subscript ? 1 : 0));

    while (true)
    {
        if (is (symbols::comma))
        {
            next();
            continue;
        }
        const auto meaning = meaningOf (token());
        const int code = meaning.kind == Meaning::function ? meaning.entry->id : meaning.word.code;
        const bool style = meaning.kind == Meaning::function && InnerFuncEntry::isLineStyle (code);
        if (! style && ! (meaning.kind == Meaning::keyword && words::isAttribute (code)))
            break;
        words::applyAttribute (style ? words::Word { code, 0 } : meaning.word, entry);
        next();
    }

    if (token().kind == FormulaToken::end || is (symbols::semicolon) || isKeyword (words::elseWord))
        return;
    if (! startsStatement())
        fail (syntax);
    // The line that lacks it, not the one where that shows.
    const auto& last = tokens[at - 1];
    failAt (noSemicolon, last.endLine, last.endColumn);
}

//==============================================================================
void FuncParser::forLoop()
{
    next();
    const int slot = token().kind == FormulaToken::name ? targetVariable() : -1;
    if (slot < 0)
        fail (syntax);
    table[size_t (slot)].type = numberType;
    next();
    if (! is (operators::equal) && ! is (symbols::assign))
        fail (syntax);
    next();
    if (expression() != numberType)
        fail (syntax);
    emit (FormulaInstruction::indexed (storeVariable, slot, 1));

    const size_t top = made.code.size();
    const bool up = isKeyword (words::to);
    if (! up && ! isKeyword (words::downTo))
        fail (syntax);
    next();
    emit (FormulaInstruction::indexed (loadVariable, slot));
    if (expression() != numberType)
        fail (syntax);
    emit ({ up ? operators::notGreater : operators::notLess, 0 });
    if (! isKeyword (words::doWord))
        fail (syntax);
    next();
    emit ({ loopMark, 0 });
    const int exitJump = emitJump (jumpIfFalse);
    emit ({ blockBegin, 0 });
    const auto count = FormulaInstruction::indexed (up ? countUp : countDown, slot);
    loopBody (top, exitJump, &count);
}

void FuncParser::whileLoop()
{
    next();
    const size_t top = made.code.size();
    if (expression() != numberType)
        fail (syntax);
    emit ({ loopMark, 0 });
    const int exitJump = emitJump (jumpIfFalse);
    if (! isKeyword (words::doWord))
        fail (syntax);
    next();
    loopBody (top, exitJump, nullptr);
}

void FuncParser::loopBody (size_t top, int exitJump, const FormulaInstruction* count)
{
    if (breaks.size() >= size_t (formula_limits::loops))
        fail (syntax);
    breaks.emplace_back();
    if (! startsStatement())
        fail (syntax);
    if (! is (symbols::semicolon))                   // a loop without a body
        statement();
    if (count != nullptr)
    {
        emit (*count);
        emit ({ blockEnd, 0 });
    }
    setTarget (emitJump (jump), top);
    setTarget (exitJump, made.code.size());
    for (const int leave : breaks.back())
        setTarget (leave, made.code.size());
    breaks.pop_back();
}

//==============================================================================
double FuncParser::signedNumber()
{
    const bool minus = is (operators::subtract);
    if (minus)
        next();
    if (token().kind != FormulaToken::number)
        fail (syntax);
    const double value = token().value;
    next();
    return minus ? -value : value;
}

// Wherever they are declared, parameters stand in front of all variables.
void FuncParser::readInputs()
{
    for (size_t i = 0; i + 2 < tokens.size(); ++i)
        if (tokens[i].kind == FormulaToken::name && tokens[i].word == "INPUT" && tokens[i + 1].kind == FormulaToken::symbol
            && tokens[i + 1].code == symbols::colon && (i == 0 || tokens[i - 1].code == symbols::semicolon))
        {
            at = i + 2;
            inputs();
        }
    at = 0;
}

// INPUT: N(5,1,100,1), M(10);
void FuncParser::inputs()
{
    while (true)
    {
        const auto meaning = meaningOf (token());
        if (token().kind != FormulaToken::name || (meaning.kind != Meaning::parameter && meaning.kind != Meaning::unknown))
            fail (token().kind == FormulaToken::name ? reserved : syntax);
        const auto name = token();
        next();
        expect (symbols::open, syntax);

        float numbers[4] {};
        int count = 0;
        while (true)
        {
            if (count == 4)
                fail (tooManyNumbers);
            numbers[count++] = float (signedNumber());
            if (! is (symbols::comma))
                break;
            next();
        }
        if (! is (symbols::close))
            fail (syntax);

        FormulaParam param;
        param.name = name.word;
        param.defaultValue = numbers[0];
        param.minimum = count > 1 ? numbers[1] : std::min (0.0f, numbers[0]);
        param.maximum = count > 2 ? numbers[2] : std::max (100.0f, numbers[0]);
        param.step = count > 3 ? numbers[3] : 1.0f;
        if (param.defaultValue < param.minimum || param.defaultValue > param.maximum)
            failAt (badDefault, name.line, name.column);
        if (param.step < smallestStep)
            failAt (badStep, name.line, name.column);
        next();

        if (meaning.kind == Meaning::parameter)
        {
            auto& old = params[size_t (meaning.slot)];
            if (old.value >= param.minimum && old.value <= param.maximum)
                param.value = old.value;             // what the user set
            old = std::move (param);
        }
        else
        {
            if (params.size() >= size_t (formula_limits::parameters))
                failAt (tooManyParameters, name.line, name.column);
            params.push_back (std::move (param));
            table.emplace_back();
            table.back().name = name.word;
            table.back().kind = CVariableTable::parameter;
        }

        if (is (symbols::semicolon))
            return;
        expect (symbols::comma, syntax);
    }
}

void FuncParser::referenceLines()
{
    refLines.clear();
    hasRefLines = true;
    while (true)
    {
        refLines.push_back (float (signedNumber()));
        if (is (symbols::semicolon))
            return;
        expect (symbols::comma, syntax);
    }
}

// VARIABLE: A=0, B[10]=0;
void FuncParser::variables()
{
    emit ({ variablesBegin, 0 });
    while (true)
    {
        const int slot = token().kind == FormulaToken::name ? targetVariable() : -1;
        if (slot < 0)
            fail (syntax);
        next();

        int declaration = -1;
        if (is (symbols::openIndex))
        {
            next();
            const auto size = token();
            if (size.kind == FormulaToken::number && peek().kind == FormulaToken::symbol && peek().code == symbols::closeIndex
                && (size.value < 1 || size.value > 65'535))
                fail (syntax);
            if (expression() != numberType)
                fail (syntax);
            expect (symbols::closeIndex, syntax);
            declaration = int (made.code.size());
            emit (FormulaInstruction::indexed (declare, slot));
        }
        if (! is (operators::equal) && ! is (symbols::assign))
            fail (syntax);
        next();

        const int type = expression();
        auto& entry = table[size_t (slot)];
        entry.type = type;
        if (declaration >= 0)
        {
            if (type != numberType && type != textType)
                fail (syntax);
            entry.array = true;
            emit (FormulaInstruction::indexed (fillDeclared, slot, 1));
            if (type == textType)
                made.code[size_t (declaration)] = FormulaInstruction::indexed (declare, slot, 0, 1);
        }
        else
            emit (FormulaInstruction::indexed (storeVariable, slot, 1));

        if (is (symbols::semicolon))
            break;
        expect (symbols::comma, syntax);
    }
    emit ({ variablesEnd, 0 });
}

//==============================================================================
int FuncParser::expression()
{
    return disjunction();
}

int FuncParser::combine (int opcode, int left, int right, bool texts)
{
    emit ({ opcode, 0 });
    if (texts && left == textType && right == textType)
        return textType;
    if (! isNumeric (left) || ! isNumeric (right))
        fail (wrongType);
    return left == numberType && right == numberType ? numberType : seriesType;
}

int FuncParser::disjunction()
{
    int type = conjunction();
    while (is (operators::either) || isKeyword (words::orWord))
    {
        next();
        type = combine (operators::either, type, conjunction(), false);
    }
    return type;
}

int FuncParser::conjunction()
{
    int type = relation();
    while (is (operators::both) || isKeyword (words::andWord))
    {
        next();
        type = combine (operators::both, type, relation(), false);
    }
    return type;
}

int FuncParser::relation()
{
    const int type = sum();
    if (token().kind != FormulaToken::symbol || token().code < operators::equal || token().code > operators::notGreater)
        return type;
    const int opcode = token().code;
    next();
    const int right = sum();
    return combine (opcode, type, right, true) == textType ? int (numberType) : type == numberType && right == numberType ? numberType : seriesType;
}

int FuncParser::sum()
{
    int type = none;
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

int FuncParser::negated (int type)
{
    if (! isNumeric (type))
        fail (wrongType);
    emit ({ operators::subtract, 0 });
    return type;
}

int FuncParser::product()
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

int FuncParser::primary()
{
    const Deeper level (depth);
    if (depth > formula_limits::nesting)
        fail (syntax);

    const auto& first = token();
    switch (first.kind)
    {
        case FormulaToken::number:
            number (first.value, first.word);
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
                    number (-token().value, "-" + token().word);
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

int FuncParser::nameOperand()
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
            fail (undefined);
        case Meaning::keyword:
            if (meaning.word.code >= words::data2 && meaning.word.code <= words::data10)
                return overlayField (meaning.word.code);
            break;
    }
    fail (syntax);
}

int FuncParser::variableOperand (int slot)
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

int FuncParser::overlayField (int code)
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
int FuncParser::call (const InnerFuncEntry& function)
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
                types.push_back (none);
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

int FuncParser::resultOf (const InnerFuncEntry& function, const std::vector<int>& types)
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
        default:  return none;
    }
}

// "NAME.LINE#WEEK"(1,2), "SH600000$CLOSE", "LIBRARY@FUNCTION"(1)
int FuncParser::quotedReference()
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
        auto* store = CFormulaMgr::getInstance();
        formula = store->findFormula (upperCaseLetters (name));
        if (formula == nullptr)
            formula = store->findFormula (name);
        if (formula == nullptr)
            stop (unknownFormula);
        name = formula->getName();
    }
    next();

    int count = 0;
    if (is (symbols::open))
    {
        next();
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
        if (formula != nullptr && count != int (formula->getParams().size()))
            stop (wrongArguments);
    }

    auto& references = made.references;
    const auto known = std::find_if (references.begin(), references.end(), [&] (const FormulaReference& one)
                                     { return one.name == name && one.line == line; });
    const int index = int (known - references.begin());
    if (index > 255)
        stop (syntax);
    if (known == references.end())
        references.push_back ({ name, line });
    emit ({ formula_instructions::reference, std::int32_t (std::uint32_t (index) | std::uint32_t (which) << 8 | std::uint32_t (count) << 16
                                                         | std::uint32_t (type) << 24) });
    return seriesType;
}

//==============================================================================
int FuncParser::literal (const std::string& text)
{
    const auto [entry, isNew] = literalIndexes.emplace (text, int (made.literals.size()));
    if (isNew)
    {
        if (made.literals.size() >= size_t (formula_limits::literals))
            fail (tooManyTexts);
        made.literals.push_back (text);
    }
    return entry->second;
}

// An instruction holds a float. A price of 123.4 would no longer equal itself, so it is kept as it was written.
void FuncParser::number (double value, const std::string& digits)
{
    if (double (float (value)) == value || digits.empty() || digits == "-")
        emit (FormulaInstruction::number (pushNumber, float (value)));
    else
        emit (FormulaInstruction::indexed (pushExact, literal (digits)));
}

void FuncParser::finish()
{
    int others = 0;
    for (size_t i = params.size(); i < table.size(); ++i)
    {
        const auto& entry = table[i];
        if (! entry.output)
        {
            made.variables.push_back (notOutput | others++);
            made.nameList += entry.name + '\xFF';
            continue;
        }

        made.variables.push_back (std::int32_t (made.outputs.size()));
        FormulaResult output;
        output.line = std::make_shared<FormulaLine>();
        output.line->name = entry.name;
        output.line->style = entry.style;
        output.line->thickness = float (kind == CFormula::trader ? signalOf (entry.name) : entry.width);
        output.line->colour = entry.colour;
        output.line->attributes[0] = std::uint16_t (entry.shift);
        made.outputs.push_back (std::move (output));
    }

    if (made.outputs.empty())
        fail (noOutput);
    if (kind == CFormula::selector && made.outputs.size() > 1)
        fail (oneOutputOnly);
}
