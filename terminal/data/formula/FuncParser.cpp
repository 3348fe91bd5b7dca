/*
 * Turns the text of one formula into instructions in a single pass, without a syntax tree: the
 * methods emit code while they read. attach, parse and giveTo must run in this order. They share
 * the token position, the variable table and the code made so far, and an index into the table is
 * what the instructions store as a variable's slot. Parameters are collected from the whole text
 * first, so that they take the lowest slots. Forward jumps are emitted without a target and filled
 * in once the loop's end is known.
 */
#include "data/formula/FuncParser.h"

#include "data/formula/FormulaLimits.h"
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

// Also shuts out a step of zero or below.
constexpr float smallestStep = 0.0001f;
constexpr int notOutput = 0x10000;                   // in the variable list; below it the index of the output

// The order counts: signalOf makes its bit from the position.
const char* const signalNames[] = { "ENTERLONG", "EXITLONG", "ENTERSHORT", "EXITSHORT" };

int signalOf (const std::string& name)               // 2, 4, 8, 16; 0: no signal
{
    // EXITSHORT at index 3 gives 2 << 3 = 16.
    for (int i = 0; i < 4; ++i)
        if (name == signalNames[i])
            return 2 << i;
    return 0;
}

}

//==============================================================================
void FuncParser::attach (const CFormula& formula)
{
    kind = formula.kind;
    ownName = formula.name;
    params = formula.params;
    // Other flags do not carry over from the formula; giveTo later writes this value back whole.
    flags = formula.flags & CFormula::dailyOnly;
    // Entry i of the table belongs to params[i]; inputs() relies on it when it uses a slot as an
    // index into params.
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
        // A text that is too long is not read at all. This one token makes statements() report a
        // syntax error at once.
        tokens.emplace_back();
        tokens.back().kind = FormulaToken::wrong;
        tokens.back().code = syntax;
    }
}

int FuncParser::parse()
{
    try
    {
        // attach took the saved parameters without counting them, and inputs() checks the limit
        // only when it adds one.
        if (params.size() > size_t (formula_limits::parameters))
            fail (tooManyParameters);
        // Must come before any statement: a parameter added later would stand behind variables
        // whose slots are already in the code, and finish() takes all entries from params.size()
        // on as variables.
        readInputs();
        statements (false);
        finish();
    }
    catch (const Stop&) {}
    return error;
}

void FuncParser::giveTo (CFormula& formula)
{
    // Flags and reference lines also stay as they were. On success the results are moved out, so
    // this works once per compile.
    if (error != 0)
    {
        formula.compiled = {};
        return;
    }
    formula.compiled = std::move (made);
    formula.params = std::move (params);
    formula.flags = std::uint16_t (flags);
    formula.takeReferenceLines (refLines);
}

int FuncParser::targetVariable()
{
    // Reads the current token without moving on, so callers must ask before next(). A parameter,
    // function or keyword gives -1, and each caller picks its own error for that.
    const auto meaning = meaningOf (token());
    return meaning.kind == Meaning::variable ? meaning.slot
         : meaning.kind == Meaning::unknown && token().kind == FormulaToken::name ? addVariable (token().word) : -1;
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
        // END stays the current word; the BEGIN branch of keywordStatement steps over it.
        if (withinBlock && isKeyword (words::end))
            return;
        // A line style word with ":=" behind it, for example, is reported as reserved, not as a
        // plain syntax error.
        if (! startsStatement())
            fail (assigns() ? reserved : syntax);
        statement();
    }
}

// Judges by the current token alone and takes nothing. finishStatement also uses it to tell a
// missing semicolon from a word that fits nowhere.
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
            // Line styles belong to the statement before them, so they cannot begin one.
            if (meaning.kind == Meaning::function)
                return ! InnerFuncEntry::isLineStyle (meaning.entry->id);
            const int code = meaning.word.code;
            // These comparisons depend on the order of the keyword codes: a renumbered or inserted
            // keyword can change what begins a statement. Unknown names pass, as they may become
            // variables.
            return meaning.kind != Meaning::keyword || code >= words::input || (code >= words::exitWord && code <= words::end)
                || code == words::elseWord || code == words::forWord || (code >= words::whileWord && code <= words::breakWord);
        }
        default:
            return false;
    }
}

void FuncParser::statement()
{
    const Level level (*this);
    const auto meaning = meaningOf (token());
    if (meaning.kind == Meaning::keyword && keywordStatement (meaning.word.code))
        return;

    const bool whole = assigns();
    if (! whole && ! assignsElement())
        return unnamedOutput();

    // With 5:=3 the number gets this far, has no slot and is reported as reserved.
    const int slot = targetVariable();
    if (slot < 0)
        fail (reserved);
    next();
    if (whole)
        return assignment (slot, false);
    // For A[I]:=5 the first next() left the name, this one leaves the bracket. The subscript's
    // code is emitted before the value's, because storeVariable expects it below the value on the
    // stack.
    next();
    if (expression() != numberType)
        fail (syntax);
    expect (symbols::closeIndex, syntax);
    assignment (slot, true);
}

bool FuncParser::keywordStatement (int code)
{
    switch (code)
    {
        case words::input:
            // readInputs() went through these words before and stopped at their semicolon, so the
            // loop finds one.
            while (! is (symbols::semicolon))        // read before all others
                next();
            return true;
        case words::refLine:
        case words::variable:
            next();
            expect (symbols::colon, syntax);
            code == words::refLine ? referenceLines() : variables();
            return true;
        case words::begin:
            emit ({ blockBegin, 0 });
            next();
            // Comes back standing at END. Nothing here asks for a semicolon, so one behind END is
            // optional.
            statements (true);
            emit ({ blockEnd, 0 });
            next();
            return true;
        case words::forWord:
            forLoop();
            return true;
        case words::whileWord:
            whileLoop();
            return true;
        case words::exitWord:
            emit ({ endRun, 0 });
            next();
            return true;
        case words::breakWord:
            // No open loop, nothing to leave.
            if (breaks.empty())
                fail (syntax);
            emit ({ breakMark, 0 });
            // The target is not known yet; loopBody sets it when the innermost loop is complete.
            breaks.back().push_back (emitJump (jump));
            next();
            return true;
        default:
            return false;
    }
}

bool FuncParser::assigns() const
{
    return peek().kind == FormulaToken::symbol && (peek().code == symbols::assign || peek().code == symbols::colon);
}

// X[I] := ... ; anything else with a subscript is an expression.
bool FuncParser::assignsElement() const
{
    const auto isSymbol = [this] (size_t ahead, int code)
    {
        return peek (ahead).kind == FormulaToken::symbol && peek (ahead).code == code;
    };
    if (token().kind != FormulaToken::name || ! isSymbol (1, symbols::openIndex))
        return false;

    // Looks for the bracket that closes the first one, counting nested ones. In A[B[1]]:=2 the
    // depth goes 1, 2, 2, 1, 0 and ahead ends at 7, the ":=".
    size_t ahead = 2;
    for (int open = 1; open > 0; ++ahead)
    {
        // A subscript that is never closed counts as no assignment; the expression parser then
        // meets it.
        if (at + ahead >= tokens.size())
            return false;
        open += isSymbol (ahead, symbols::openIndex) ? 1 : isSymbol (ahead, symbols::closeIndex) ? -1 : 0;
    }
    return isSymbol (ahead, symbols::assign) || isSymbol (ahead, symbols::colon);
}

// Behind the name, at ":=" or ":".
void FuncParser::assignment (int slot, bool subscript)
{
    const bool output = is (symbols::colon);
    // A name can become an output only once, but may be assigned with ":=" before and after that.
    if (output && table[size_t (slot)].output)
        fail (defined);
    // A trader may still use other names for helper variables with ":=".
    if (output && kind == CFormula::trader && signalOf (table[size_t (slot)].name) == 0)
        fail (signalsOnly);
    // Only ever switched on: a later ":=" leaves the name an output.
    table[size_t (slot)].output |= output;
    next();

    const int type = expression();
    // Taken only now, since a reference from before expression() could dangle if the table grew
    // meanwhile.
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
    // Kept so that the error below points at the beginning of the expression, which has been read
    // by then. Faults inside the expression are reported first.
    const auto start = token();
    const int type = expression();
    if (kind == CFormula::trader)
        failAt (signalsOnly, start.line, start.column);
    // Each bare expression gets an entry of its own with an empty name.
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
    // The store can go out before the attributes, as these change only the table entry, which
    // finish() reads at the end.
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
        // A line style is found as a function and has no keyword record, so one is made up from
        // its id.
        words::applyAttribute (style ? words::Word { code, 0 } : meaning.word, entry);
        next();
    }

    // ELSE may follow directly, without a semicolon.
    if (token().kind == FormulaToken::end || is (symbols::semicolon) || isKeyword (words::elseWord))
        return;
    if (! startsStatement())
        fail (syntax);
    const auto& last = tokens[at - 1];
    // A:1,FOO with an unknown FOO is a bad attribute. In A:1,B:2 the B begins an assignment, so
    // there the semicolon is missing.
    if (last.kind == FormulaToken::symbol && last.code == symbols::comma && meaningOf (token()).kind == Meaning::unknown && ! assigns())
        fail (badAttribute);
    // The line that lacks it, not the one where that shows.
    failAt (noSemicolon, last.endLine, last.endColumn);
}

//==============================================================================
void FuncParser::forLoop()
{
    next();
    const int slot = targetVariable();
    if (slot < 0)
        fail (syntax);
    // Set before the limit is read, where the loop variable may already occur. An existing
    // variable is reused and becomes a number.
    table[size_t (slot)].type = numberType;
    next();
    if (! is (operators::equal) && ! is (symbols::assign))
        fail (syntax);
    next();
    if (expression() != numberType)
        fail (syntax);
    emit (FormulaInstruction::indexed (storeVariable, slot, 1));

    // The jump back lands here, in front of the load and the limit, so the limit is calculated
    // anew on every pass. The start value lies before it and is stored once.
    const size_t top = made.code.size();
    const bool up = isKeyword (words::to);
    if (! up && ! isKeyword (words::downTo))
        fail (syntax);
    next();
    emit (FormulaInstruction::indexed (loadVariable, slot));
    if (expression() != numberType)
        fail (syntax);
    // TO goes on while the variable is not greater than the limit, DOWNTO while it is not less.
    // FOR I:=5 TO 3 therefore never runs its body.
    emit ({ up ? operators::notGreater : operators::notLess, 0 });
    if (! isKeyword (words::doWord))
        fail (syntax);
    next();
    emit ({ loopMark, 0 });
    const int exitJump = emitJump (jumpIfFalse);
    // Stands behind the exit jump; loopBody emits the matching blockEnd where it gets a count.
    emit ({ blockBegin, 0 });
    const auto count = FormulaInstruction::indexed (up ? countUp : countDown, slot);
    loopBody (top, exitJump, &count);
}

void FuncParser::whileLoop()
{
    next();
    // In front of the condition, which must be calculated again on every pass.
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

// Expects the word behind DO as the current token and the exit jump already emitted. The body is a
// single statement; BEGIN and END make a longer one.
void FuncParser::loopBody (size_t top, int exitJump, const FormulaInstruction* count)
{
    // Limits how deep loops are nested, not how many a formula has.
    if (breaks.size() >= size_t (formula_limits::loops))
        fail (syntax);
    breaks.emplace_back();
    if (! startsStatement())
        fail (syntax);
    if (! is (symbols::semicolon))                   // a loop without a body
        statement();
    // FOR counts behind the body; WHILE passes null and has neither count nor block marks.
    if (count != nullptr)
    {
        emit (*count);
        emit ({ blockEnd, 0 });
    }
    setTarget (emitJump (jump), top);
    // Both exits lead just behind the jump back: if that is instruction 20, they go to 21. A BREAK
    // thus skips the count too, and the loop variable keeps its value.
    setTarget (exitJump, made.code.size());
    for (const int leave : breaks.back())
        setTarget (leave, made.code.size());
    breaks.pop_back();
}

//==============================================================================
double FuncParser::signedNumber()
{
    // The minus is a token of its own. A leading plus is a syntax error here.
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
    // Finds INPUT anywhere, even inside blocks, so a fault in a declaration is reported before
    // faults in statements above it.
    for (size_t i = 0; i < tokens.size(); ++i)
        if (tokens[i].kind == FormulaToken::name && tokens[i].word == "INPUT")
        {
            at = i;
            next();
            expect (symbols::colon, syntax);
            inputs();
        }
    // Back to the first word for statements().
    at = 0;
}

// N(5,1,100,1), M(10);
void FuncParser::inputs()
{
    while (true)
    {
        const auto name = token();
        const auto meaning = meaningOf (name);
        // A known parameter may be declared again, whether it was saved with the formula or stands
        // earlier in the text. Functions and keywords may not.
        if (meaning.kind != Meaning::parameter && meaning.kind != Meaning::unknown)
            fail (reserved);
        if (name.kind != FormulaToken::name)
            fail (syntax);
        next();
        auto param = readParameter (name);

        if (meaning.kind == Meaning::parameter)
        {
            auto& old = params[size_t (meaning.slot)];
            // With a saved value of 20, N(5,1,100,1) keeps 20, as it lies within the new limits.
            if (old.value >= param.minimum && old.value <= param.maximum)
                param.value = old.value;             // what the user set
            old = std::move (param);
        }
        else
        {
            if (params.size() >= size_t (formula_limits::parameters))
                failAt (tooManyParameters, name.line, name.column);
            // Both lists grow together, which keeps their indexes equal.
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

FormulaParam FuncParser::readParameter (const FormulaToken& name)
{
    expect (symbols::open, syntax);
    float numbers[4] {};
    int count = 0;
    while (true)
    {
        // Checked before the write, so a fifth number never lands behind the array.
        if (count == 4)
            fail (tooManyNumbers);
        numbers[count++] = float (signedNumber());
        if (! is (symbols::comma))
            break;
        next();
    }
    expect (symbols::close, syntax);

    FormulaParam param;
    param.name = name.word;
    param.defaultValue = numbers[0];
    // Limits left out always include the default: M(10) runs from 0 to 100, M(-5) from -5 to 100,
    // M(250) from 0 to 250.
    param.minimum = count > 1 ? numbers[1] : std::min (0.0f, numbers[0]);
    param.maximum = count > 2 ? numbers[2] : std::max (100.0f, numbers[0]);
    param.step = count > 3 ? numbers[3] : 1.0f;
    // Also catches a minimum above the maximum, since no default fits between them.
    if (param.defaultValue < param.minimum || param.defaultValue > param.maximum)
        failAt (badDefault, name.line, name.column);
    if (param.step < smallestStep)
        failAt (badStep, name.line, name.column);
    return param;
}

// Words between the numbers say nothing, but one that begins a line or an assignment belongs to the next statement.
void FuncParser::referenceLines()
{
    // A second declaration replaces the lines of the first.
    refLines.clear();
    while (! is (symbols::semicolon))
    {
        const auto& last = tokens[at - 1];
        if (token().kind == FormulaToken::end || (token().kind == FormulaToken::name && (token().line != last.endLine || assigns())))
            failAt (noSemicolon, last.endLine, last.endColumn);
        // A minus without a number behind it is passed over like any other word.
        if (token().kind == FormulaToken::number || (is (operators::subtract) && peek().kind == FormulaToken::number))
            refLines.push_back (float (signedNumber()));
        else
            next();
    }
}

// VARIABLE: A=0, B[10]=0;
void FuncParser::variables()
{
    emit ({ variablesBegin, 0 });
    while (true)
    {
        const int slot = targetVariable();
        if (slot < 0)
            fail (syntax);
        next();

        int declaration = -1;
        if (is (symbols::openIndex))
        {
            next();
            // Only a size written as a plain number can be checked here, so 0 and 65536 fail at
            // once. A calculated one such as B[N+1] is known only when the formula runs.
            const auto size = token();
            if (size.kind == FormulaToken::number && peek().kind == FormulaToken::symbol && peek().code == symbols::closeIndex
                && (size.value < 1 || size.value > 65'535))
                fail (syntax);
            if (expression() != numberType)
                fail (syntax);
            expect (symbols::closeIndex, syntax);
            // Whether the array holds texts shows only in its first value, which comes later. The
            // place is kept so that the instruction can be replaced there without moving the code
            // behind it.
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
            // A series cannot fill an array.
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
void FuncParser::finish()
{
    // For A:=1; B:2; C:=3; D:4 the list becomes 0x10000, 0, 0x10001, 1, and nameList holds A and
    // C, each followed by the byte FF, which UTF-8 text never contains.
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
        // For a trader the thickness carries the signal's bit, 8 for ENTERSHORT. It cannot be 0,
        // as other names were refused as outputs.
        output.line->thickness = float (kind == CFormula::trader ? signalOf (entry.name) : entry.width);
        output.line->colour = entry.colour;
        output.line->attributes[0] = std::uint16_t (entry.shift);
        made.outputs.push_back (std::move (output));
    }

    // Counted only after the whole text was read, so faults in statements come first.
    if (made.outputs.empty())
        fail (noOutput);
    if (kind == CFormula::selector && made.outputs.size() > 1)
        fail (oneOutputOnly);
}
