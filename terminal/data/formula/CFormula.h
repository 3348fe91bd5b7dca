#pragma once

// A formula of the user's or the system's: names, source text, parameters, compiled code. Shared by the store and
// whoever shows or runs it. Changed on the message thread; any thread may ask for its program.

#include <array>
#include <atomic>
#include <cstdint>
#include <limits>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "data/formula/FormulaProgram.h"

class FormulaReader;
class FormulaWriter;

struct FormulaParam
{
    static constexpr float unset = std::numeric_limits<float>::lowest();

    std::string name;
    float defaultValue = unset, minimum = unset, maximum = unset;
    float value = unset;                             // what the user set
    float step = unset;

    float getValue() const                            { return value > unset ? value : defaultValue; }
};

class CFormula
{
public:
    enum Kind { indicator = 0, selector = 1, trader = 2, colouredBars = 3 };

    explicit CFormula (int kind = colouredBars);
    virtual ~CFormula();
    CFormula (const CFormula&) = delete;
    CFormula& operator= (const CFormula&) = delete;

    static std::shared_ptr<CFormula> create (int kind);     // the class of that kind; none for another kind
    std::shared_ptr<CFormula> clone() const;

    virtual void copyFrom (const CFormula&);
    virtual bool load (FormulaReader&);              // false: the file ends or lies
    virtual void save (FormulaWriter&) const;

    // Texts and flags. All texts are UTF-8. Setters mark the formula changed and the user's own.
    const std::string& getName() const                { return name; }
    const std::string& getNameInitials();            // search key; made from the name where none was given
    const std::string& getAlias() const               { return alias; }
    const std::string& getDescription() const         { return description; }
    const std::string& getSourceText() const          { return sourceText; }
    int getKind() const                              { return kind; }
    bool isMainChart() const                         { return mainChart; }
    bool areKLinesShown() const                      { return kLinesShown; }
    bool isCommon() const                            { return common; }
    bool isSystem() const                            { return system; }
    bool isChanged() const                           { return changed; }
    bool isIndicator() const;                        // one of the maker's indicator groups
    std::int64_t getModificationTime() const         { return modified; }

    void setName (const std::string&);
    void setNameInitials (const std::string&);
    void setAlias (const std::string&);
    void setDescription (const std::string&);
    void setSourceText (const std::string&);
    void setMainChart (bool);
    void setKLinesShown (bool);
    void setCommon (bool should)                     { common = should; }
    void setSystem (bool should)                     { system = should; }
    void setDailyOnly (bool);
    void touch();

    // Parameters. Setting a value keeps a system formula the system's.
    const std::vector<FormulaParam>& getParams() const { return params; }
    void setParams (std::vector<FormulaParam>);
    void setParamValue (int index, float value);
    void clearChanged()                              { changed = false; }
    void forgetCode()                                { compileError = -1; }      // compiled again when it is asked for

    // 0 or an error code; line and column count from 0. Any pointer may be null.
    int compile (int* column, int* reserved, int* line);

    // The compiled formula, null while the text has an error. Any thread, once compiled; the store compiles what it takes.
    std::shared_ptr<const FormulaProgram> getProgram() const;
    std::uint64_t getRevision() const                { return revision.load (std::memory_order_acquire); }
    const CResults& getOutputs() const               { return compiled.outputs; }
    int getCompileError() const                      { return compileError; }
    int getFlags() const                             { return flags; }

    enum Flags { dailyOnly = 0x10, marketBreadth = 0x20, tickData = 0x40, overlayData = 0x80, usesVolume = 0x100 };

    // What the compiler writes.
    struct Compiled
    {
        std::vector<FormulaInstruction> code;
        std::vector<std::int32_t> variables;
        std::vector<FormulaReference> references;
        std::vector<std::string> literals;
        std::string nameList;                        // variables that are no outputs
        CResults outputs;
    };

protected:
    friend class FuncParser;

    virtual void takeReferenceLines (const std::vector<float>&) {}
    std::string cipherKey() const;
    template <typename Change> void change (Change&&);       // of anything that the program is made from

    int kind;
    std::string name, initials, alias, description, sourceText;
    std::string identification;                      // kept for the stored form, as are the reserved ones
    std::array<std::string, 2> reservedTexts;
    std::array<std::int32_t, 4> reservedWords {};
    std::array<std::uint8_t, 20> reservedBlock {};
    std::int64_t modified = 0;
    std::uint16_t flags = 0;
    bool mainChart = false, kLinesShown = true, common = false, system = false, changed = false;
    std::vector<FormulaParam> params;
    Compiled compiled;
    int compileError = -1;                           // -1: not compiled since the text changed

private:
    mutable std::mutex programLock;
    mutable std::shared_ptr<const FormulaProgram> program;
    std::atomic<std::uint64_t> revision;
};

class CIndicator : public CFormula
{
public:
    CIndicator() : CFormula (indicator) {}

    void copyFrom (const CFormula&) override;
    bool load (FormulaReader&) override;
    void save (FormulaWriter&) const override;

    const std::vector<float>& getReferenceLines() const { return referenceLines; }   // REFLINE

private:
    void takeReferenceLines (const std::vector<float>& lines) override { referenceLines = lines; }

    std::vector<float> referenceLines;
    std::uint8_t reservedFlag = 0;
};

class CSelector : public CFormula
{
public:
    CSelector() : CFormula (selector) { mainChart = true; }
};

struct CTradeStopSet { std::array<std::int32_t, 3> words {}; };

class CTrader : public CFormula
{
public:
    CTrader() : CFormula (trader) { mainChart = true; }

    void copyFrom (const CFormula&) override;
    bool load (FormulaReader&) override;
    void save (FormulaWriter&) const override;

    // By keyword: "ENTERLONG", "EXITLONG", "ENTERSHORT", "EXITSHORT"; another text counts as the first.
    int getSignalStyle (const std::string& keyword) const;
    std::uint32_t getSignalColour (const std::string& keyword) const;      // red in the low byte

    std::array<std::int32_t, 4> signalStyles { 5, 5, 5, 5 };
    std::array<std::uint32_t, 4> signalColours { 0xFF, 0xFF00, 0xFF00FF, 0xFF0000 };
    CTradeStopSet stops;
};
