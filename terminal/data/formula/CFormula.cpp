#include "data/formula/CFormula.h"

#include <charconv>
#include <ctime>

#include "data/formula/FuncParser.h"
#include "data/formula/NameInitials.h"

namespace {

std::uint64_t nextRevision()
{
    static std::atomic<std::uint64_t> last { 0 };
    return ++last;
}

// The number that the user wrote: a float of 0.1 is a little more than that.
double exactly (float value)
{
    char digits[64];
    const auto end = std::to_chars (digits, digits + sizeof (digits), value).ptr;
    double exact = value;
    std::from_chars (digits, end, exact);
    return exact;
}

int signalIndex (const std::string& keyword)
{
    return keyword == "EXITLONG" ? 1 : keyword == "ENTERSHORT" ? 2 : keyword == "EXITSHORT" ? 3 : 0;
}

}

CFormula::CFormula (int newKind)
    : kind (newKind), revision (nextRevision())
{
}

CFormula::~CFormula() = default;

std::shared_ptr<CFormula> CFormula::create (int kind)
{
    switch (kind)
    {
        case indicator:     return std::make_shared<CIndicator>();
        case selector:      return std::make_shared<CSelector>();
        case trader:        return std::make_shared<CTrader>();
        case colouredBars:  return std::make_shared<CFormula>();
        default:            return {};
    }
}

std::shared_ptr<CFormula> CFormula::clone() const
{
    auto made = create (kind);
    if (made != nullptr)
        made->copyFrom (*this);
    return made;
}

// A run on another thread may be making its program from these members right now.
template <typename Change>
void CFormula::change (Change&& write)
{
    const std::lock_guard hold (programLock);
    write();
    program.reset();
    revision.store (nextRevision(), std::memory_order_release);
}

void CFormula::copyFrom (const CFormula& other)
{
    if (&other == this)
        return;

    change ([&]
    {
        name = other.name;
        initials = other.initials;
        alias = other.alias;
        description = other.description;
        sourceText = other.sourceText;
        identification = other.identification;
        reservedTexts = other.reservedTexts;
        reservedWords = other.reservedWords;
        reservedBlock = other.reservedBlock;
        modified = other.modified;
        flags = other.flags;
        mainChart = other.mainChart;
        kLinesShown = other.kLinesShown;
        common = other.common;
        system = other.system;
        changed = other.changed;
        params = other.params;
        compiled = other.compiled;
        compileError = other.compileError;
    });
}

//==============================================================================
const std::string& CFormula::getNameInitials()
{
    if (initials.empty())
        initials = pinyinInitials (name);
    return initials;
}

bool CFormula::isIndicator() const
{
    return alias == "星衡指标" || alias == "指标";
}

void CFormula::touch()
{
    system = false;
    modified = std::time (nullptr);
    changed = true;
}

void CFormula::setNameInitials (const std::string& text)   { initials = text; touch(); }
void CFormula::setAlias (const std::string& text)          { alias = text; touch(); }
void CFormula::setMainChart (bool should)                  { mainChart = should; touch(); }
void CFormula::setKLinesShown (bool should)                { kLinesShown = should; touch(); }
void CFormula::setDescription (const std::string& text)    { change ([&] { description = text; touch(); }); }

void CFormula::setName (const std::string& text)
{
    if (initials == pinyinInitials (name))           // made from the old name: who searches by them would miss it
        initials.clear();
    change ([&] { name = text; touch(); });
}

void CFormula::setSourceText (const std::string& text)
{
    change ([&] { sourceText = text; compileError = -1; touch(); });
}

void CFormula::setDailyOnly (bool should)
{
    change ([&] { flags = std::uint16_t (should ? flags | dailyOnly : flags & ~dailyOnly); touch(); });
}

void CFormula::setParams (std::vector<FormulaParam> newParams)
{
    change ([&] { params = std::move (newParams); compileError = -1; touch(); });    // their names are part of the code
}

void CFormula::setParamValue (int index, float value)
{
    if (index >= 0 && index < int (params.size()))
        change ([&] { params[size_t (index)].value = value; changed = true; });
}

//==============================================================================
int CFormula::compile (int* column, int* reserved, int* line)
{
    FuncParser parser;
    parser.attach (*this);
    const int error = parser.parse();
    change ([&] { parser.giveTo (*this); compileError = error; });

    if (column != nullptr)   *column = parser.getErrorColumn();
    if (reserved != nullptr) *reserved = 0;
    if (line != nullptr)     *line = parser.getErrorLine();
    return error;
}

std::shared_ptr<const FormulaProgram> CFormula::getProgram() const
{
    bool isCompiled = false;
    {
        const std::lock_guard hold (programLock);
        if (program != nullptr)
            return program;
        isCompiled = compileError >= 0;
    }

    if (! isCompiled)
        const_cast<CFormula*> (this)->compile (nullptr, nullptr, nullptr);

    const std::lock_guard hold (programLock);
    if (program == nullptr && compileError == 0)
    {
        auto made = std::make_shared<FormulaProgram>();
        made->revision = getRevision();
        made->name = name;
        made->description = description;
        made->kind = kind;
        made->dailyOnly = (flags & dailyOnly) != 0;
        made->code = compiled.code;
        made->literals = compiled.literals;
        made->references = compiled.references;
        made->variables = compiled.variables;
        made->outputs = compiled.outputs;
        for (const auto& one : params)
            made->parameters.push_back (exactly (one.getValue()));
        if (made->link())
            program = std::move (made);
    }
    return program;
}

//==============================================================================
void CIndicator::copyFrom (const CFormula& other)
{
    CFormula::copyFrom (other);
    if (const auto* same = dynamic_cast<const CIndicator*> (&other))
    {
        referenceLines = same->referenceLines;
        reservedFlag = same->reservedFlag;
    }
}

void CTrader::copyFrom (const CFormula& other)
{
    CFormula::copyFrom (other);
    if (const auto* same = dynamic_cast<const CTrader*> (&other))
    {
        signalStyles = same->signalStyles;
        signalColours = same->signalColours;
        stops = same->stops;
    }
}

int CTrader::getSignalStyle (const std::string& keyword) const
{
    return signalStyles[size_t (signalIndex (keyword))];
}

std::uint32_t CTrader::getSignalColour (const std::string& keyword) const
{
    return signalColours[size_t (signalIndex (keyword))];
}
