#include "data/formula/CParser.h"

#include "data/formula/FormulaLimits.h"
#include "data/formula/InnerFunctions.h"
#include "data/formula/Instructions.h"

using namespace formula_instructions;
using namespace compile_errors;
using namespace compile_types;
namespace words = formula_keywords;

CParser::Level::Level (CParser& p)
    : parser (p)
{
    if (++parser.depth > formula_limits::nesting)
        parser.fail (syntax);
}

CParser::Level::~Level()
{
    --parser.depth;
}

void CParser::fail (int code)
{
    // What is missing at the end is missing behind the last word, not on the empty lines below.
    if (token().kind == FormulaToken::end && at > 0)
        failAt (code, tokens[at - 1].endLine, tokens[at - 1].endColumn);
    failAt (code, token().line, token().column);
}

void CParser::failAt (int code, int line, int column)
{
    error = code;
    errorLine = line;
    errorColumn = column;
    throw Stop();
}

void CParser::next()
{
    if (token().kind == FormulaToken::wrong)
        fail (token().code);
    if (at + 1 < tokens.size())
        ++at;
    if (token().kind == FormulaToken::wrong)
        fail (token().code);
}

void CParser::expect (int symbol, int code)
{
    if (! is (symbol))
        fail (code);
    next();
}

bool CParser::isKeyword (int code)
{
    return token().kind == FormulaToken::name && meaningOf (token()).kind == Meaning::keyword
        && meaningOf (token()).word.code == code;
}

CParser::Meaning CParser::meaningOf (const FormulaToken& name)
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

int CParser::addVariable (const std::string& name)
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

//==============================================================================
void CParser::emit (FormulaInstruction step)
{
    if (made.code.size() >= size_t (formula_limits::instructions))
        fail (syntax);
    made.code.push_back (step);
}

int CParser::emitJump (int opcode)
{
    emit ({ opcode, 0 });
    return int (made.code.size()) - 1;
}

void CParser::setTarget (int jump, size_t target)
{
    made.code[size_t (jump)].operand = std::int32_t (target);
}

//==============================================================================
int CParser::literal (const std::string& text)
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
void CParser::emitNumber (double value, const std::string& digits)
{
    if (double (float (value)) == value || digits.empty() || digits == "-")
        emit (FormulaInstruction::number (pushNumber, float (value)));
    else
        emit (FormulaInstruction::indexed (pushExact, literal (digits)));
}
