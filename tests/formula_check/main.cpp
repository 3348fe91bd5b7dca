// formula_check FILE...: runs the formula of each text file through the real compiler and engine and prints what differs
// from the expected output; 0 where nothing does. Without "expect" it prints the output in the same form.
//
//   # comment
//   code SH600000                  these four may be missing
//   period 5
//   capital 10000000
//   param N 2 1 10 1               name, default, minimum, maximum, step
//   bars bars-a.csv                beside the file: time,open,high,low,close,volume,amount, oldest first
//   formula
//   M:MA(C,N);
//   expect
//   M: - 10.5 11.5                 a line an output, a value a bar, "-" where there is none; or: error 行1, 语法错误

#include <charconv>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "data/formula/CFormulaExecuter.h"
#include "data/formula/CFormulaMgr.h"
#include "data/formula/FormulaErrors.h"
#include "sys/Zone.h"

namespace {

// One file as read. The initial values stand where the file has no such line. Checker only refers
// to it, so it has to outlive the run.
struct Case
{
    std::string code = "SH600000";
    int period = 5;
    double capital = 0;
    std::vector<FormulaParam> params;
    std::vector<v1::HisQuote> bars;
    std::string source;
    std::vector<std::string> expected;
    // Tells a file without "expect" from one with nothing below it: the first is printed, the
    // second demands that the formula has no output at all.
    bool hasExpected = false;
};

[[noreturn]] void refuse (const std::string& why)
{
    throw std::runtime_error (why);
}

// The text has to be a number to its last character: "10x" stops short of the end and an empty
// text is an error, so both are refused. from_chars knows no locale, so the decimal sign is a
// point everywhere.
double readNumber (const std::string& text)
{
    double value = 0;
    const auto end = text.data() + text.size();
    const auto [stop, error] = std::from_chars (text.data(), end, value);
    if (error != std::errc() || stop != end)
        refuse ("\"" + text + "\" is no number");
    return value;
}

bool readLine (std::istream& in, std::string& line)
{
    if (! std::getline (in, line))
        return false;
    // A file with Windows line ends would otherwise hold "expect\r", which is not equal to
    // "expect", and a line of blanks would not count as empty.
    while (! line.empty() && (line.back() == '\r' || line.back() == ' ' || line.back() == '\t'))
        line.pop_back();
    return true;
}

std::vector<v1::HisQuote> readBars (const std::filesystem::path& file)
{
    std::ifstream in (file);
    if (! in)
        refuse ("cannot read " + file.string());
    std::vector<v1::HisQuote> bars;
    for (std::string line; readLine (in, line);)
    {
        if (line.empty() || line[0] < '0' || line[0] > '9')      // the heading
            continue;
        std::vector<double> values;
        std::istringstream fields (line);
        for (std::string field; std::getline (fields, field, ',');)
            values.push_back (readNumber (field));
        if (values.size() != 7)
            refuse (file.string() + ": 7 columns expected in \"" + line + "\"");
        v1::HisQuote bar;
        bar.time = std::int64_t (values[0]);
        bar.open = values[1];
        bar.high = values[2];
        bar.low = values[3];
        bar.close = values[4];
        bar.volume = std::int64_t (values[5]);
        bar.amount = values[6];
        bars.push_back (bar);
    }
    return bars;
}

Case readCase (const std::filesystem::path& file)
{
    std::ifstream in (file);
    if (! in)
        refuse ("cannot read it");
    Case read;
    // The parts follow in this order and there is no way back, so a head line such as "period 5"
    // below "expect" counts as an expected output.
    enum { head, formula, expect } part = head;
    for (std::string line; readLine (in, line);)
    {
        const bool comment = ! line.empty() && line[0] == '#';
        // This comes before blank lines are skipped: a formula keeps its blank lines, and its
        // comments as blank ones, or the 行 number of an error would be too low.
        if (part == formula)
        {
            if (line == "expect")
            {
                part = expect;
                read.hasExpected = true;
            }
            else
                read.source += (comment ? "" : line) + "\n";     // lines keep their numbers
            continue;
        }
        if (line.empty() || comment)
            continue;
        if (part == expect)
        {
            read.expected.push_back (line);
            continue;
        }

        std::istringstream words (line);
        std::string key, value;
        words >> key >> value;
        if (key == "formula")
            part = formula;
        else if (key == "code")
            read.code = value;
        else if (key == "period")
            read.period = int (readNumber (value));
        else if (key == "capital")
            read.capital = readNumber (value);
        else if (key == "bars")
            read.bars = readBars (file.parent_path() / value);
        else if (key == "param")
        {
            FormulaParam param;
            param.name = value;
            // Once the words run out, the remaining fields stay as FormulaParam made them: "param
            // N 2 1" sets the default and the minimum only.
            for (float* number : { &param.defaultValue, &param.minimum, &param.maximum, &param.step })
                if (words >> value)
                    *number = float (readNumber (value));
            read.params.push_back (param);
        }
        else
            refuse ("what is \"" + line + "\"?");
    }
    return read;
}

// What the user sees of an output: a name and a value a bar. An error has a text instead.
struct Line
{
    std::string name, error;
    std::vector<double> values;

    // The form of an expected line, so what is printed can be put below "expect". An output of a
    // case without bars is the name and the colon alone.
    std::string text() const
    {
        if (! error.empty())
            return error;
        std::string all = name + ":";
        for (const double value : values)
            all.append (1, ' ').append (format (value));
        return all;
    }

    // Neither a missing value nor DRAWNULL nor what is no number is ever drawn.
    static bool isNone (double value)            { return ! (value > CDataArray::missing && value < CDataArray::nothing); }
    static std::string format (double value)
    {
        if (isNone (value))
            return "-";
        char digits[40];
        // Twelve significant digits hide the noise of binary fractions: 0.1 + 0.2 gives 0.3. Even
        // with sign and exponent they fit into 40 characters.
        return std::string (digits, std::to_chars (digits, digits + sizeof (digits), value, std::chars_format::general, 12).ptr);
    }
};

//==============================================================================
class Checker final : public CFormulaExecuter
{
public:
    explicit Checker (const Case& given) : shown (given) {}

    // Compiles, then executes. lines is filled by onResults, which the base class calls with the
    // results, and is never emptied, so a Checker is good for one run.
    std::vector<Line> run()
    {
        CIndicator formula;
        formula.setParams (shown.params);
        formula.setSourceText (shown.source);
        int line = 0;
        // An error is returned as the only Line, with "error " in front as in the file, so
        // difference can compare it as text.
        if (const int error = formula.compile (nullptr, nullptr, &line))
            return { { {}, "error " + compileErrorText (line, error).toStdString(), {} } };
        execute (&formula, shown.code, shown.period, 0);
        if (const int error = getRunError())
            return { { {}, "error " + formulaErrorText (error).toStdString(), {} } };
        return lines;
    }

private:
    // The case has bars for one security and one period. A request for another gets 0, and bars
    // stays untouched.
    int getKLines (const std::string& code, int period, int, std::vector<v1::HisQuote>& bars, std::vector<v1::FundFlow>&) override
    {
        if (code != shown.code || period != shown.period)
            return 0;
        bars = shown.bars;
        return int (bars.size());
    }

    void getSecurityInfo (const std::string& code, FormulaSecurityInfo& info) override
    {
        info.code = code;
        info.indexCode = code.starts_with ("SH") ? "SH000001" : "SZ399001";
        info.capital = shown.capital;
    }

    // Results and outputs belong together by position; a result beyond the last output is shown
    // without a name.
    bool onResults (const CFormula& formula, const std::string&, const CResults& results) override
    {
        const auto& outputs = formula.getOutputs();
        for (size_t i = 0; i < results.size(); ++i)
        {
            // A drawing shows where it stands: its first series.
            const auto& one = results[i];
            const CDataArray none;
            const CDataArray& values = one.line != nullptr ? *one.line->values : one.drawing != nullptr ? one.drawing->series[0] : none;
            Line line { i < outputs.size() ? outputs[i].line->name : std::string(), {}, {} };
            // Runs over the bars of the case, not the length of the series, so each output has one
            // value a bar. A negative firstValid gives a row of "-".
            for (int bar = 0; bar < int (shown.bars.size()); ++bar)
                line.values.push_back (values.firstValid < 0 ? CDataArray::missing : values.at (bar));
            lines.push_back (std::move (line));
        }
        return true;
    }

    const Case& shown;
    std::vector<Line> lines;
};

//==============================================================================
bool sameValue (const std::string& expected, double actual)
{
    if (expected == "-")
        return Line::isNone (actual);
    double wanted = 0;
    const auto end = expected.data() + expected.size();
    const auto [stop, error] = std::from_chars (expected.data(), end, wanted);
    // 10.5 may be off by 0.0000105; below 0.001 the fixed 1e-9 takes over, as a share of zero
    // would allow nothing. A word that is no number counts as differing instead of ending the
    // file.
    return error == std::errc() && stop == end
        && (wanted == actual || std::abs (wanted - actual) <= std::max (1e-6 * std::abs (wanted), 1e-9));
}

// The places that differ, a few of them; empty where nothing does.
std::string difference (const std::string& expected, const Line& actual)
{
    constexpr int shown = 5;
    const auto colon = expected.find (':');
    // Errors and lines of another name differ as a whole and are shown in full. Only lines of the
    // same name go on to be compared bar by bar, where 10.50 and 10.5 are the same.
    if (expected.starts_with ("error ") || ! actual.error.empty() || colon == std::string::npos || expected.substr (0, colon) != actual.name)
        return expected == actual.text() ? std::string() : "expected " + expected + "\n  got      " + actual.text();

    std::vector<std::string> values;
    std::istringstream words (expected.substr (colon + 1));
    for (std::string word; words >> word;)
        values.push_back (word);
    if (values.size() != actual.values.size())
        return actual.name + ": " + std::to_string (values.size()) + " values expected, got " + std::to_string (actual.values.size());

    std::ostringstream told;
    int differing = 0;
    // differing goes up for each bar that differs, but only the first five are written: with
    // eight, "; and 3 more" follows. Bars count from 0.
    for (size_t bar = 0; bar < values.size(); ++bar)
        if (! sameValue (values[bar], actual.values[bar]) && ++differing <= shown)
            told << (differing == 1 ? actual.name + ": bar " : "; bar ") << bar << " expected " << values[bar] << ", got "
                 << Line::format (actual.values[bar]);
    if (differing > shown)
        told << "; and " << differing - shown << " more";
    return told.str();
}

bool check (const std::filesystem::path& file)
{
    const auto read = readCase (file);
    const auto lines = Checker (read).run();
    if (! read.hasExpected)
    {
        for (const auto& line : lines)
            std::cout << line.text() << '\n';
        return true;
    }

    bool same = true;
    // Goes to the end of the longer list, so a missing or an extra output is told too. Lines are
    // compared by position, so outputs in another order differ.
    for (size_t i = 0; i < std::max (lines.size(), read.expected.size()); ++i)
    {
        const auto told = i >= lines.size() ? "missing: " + read.expected[i] : i >= read.expected.size() ? "unexpected: " + lines[i].text()
                        : difference (read.expected[i], lines[i]);
        if (told.empty())
            continue;
        if (same)
            std::cout << file.string() << '\n';
        std::cout << "  " << told << '\n';
        same = false;
    }
    return same;
}

}

int main (int argc, char** argv)
{
    if (argc < 2)
    {
        std::cerr << "formula_check FILE...\n";
        return 2;
    }

    // A formula may refer to those of the system, which the build puts beside this program's folder.
    std::error_code ignored;
    // Found through the program itself, so the current directory does not matter:
    // /build/tests/formula_check leads to /build/Vorantis/Formula/sysFormula.dat.
    const auto here = std::filesystem::read_symlink ("/proc/self/exe", ignored).parent_path();
    CFormulaMgr::getInstance()->loadAll ((here.parent_path() / "Vorantis/Formula/sysFormula.dat").string());

    int failures = 0;
    // The try stands inside the loop, so a file that cannot be read or parsed costs one failure
    // and the others are still checked.
    for (int i = 1; i < argc; ++i)
        try
        {
            failures += check (argv[i]) ? 0 : 1;
        }
        catch (const std::exception& problem)
        {
            std::cout << argv[i] << "\n  " << problem.what() << '\n';
            ++failures;
        }
    if (failures > 0)
        std::cout << failures << " of " << argc - 1 << " differ\n";
    return failures > 0 ? 1 : 0;
}
