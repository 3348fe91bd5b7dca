#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "data/formula/BarTimes.h"
#include "data/formula/CFormulaMgr.h"
#include "data/formula/FormulaTokens.h"
#include "sys/Clock.h"

// Texts. Lengths and positions count bytes in GBK, as formulas always have: a Chinese character is two.

namespace formula_functions {

namespace {

size_t bytesOf (char lead)
{
    const auto byte = static_cast<unsigned char> (lead);
    return byte < 0xC0 ? 1 : byte < 0xE0 ? 2 : byte < 0xF0 ? 3 : 4;
}

// The characters that lie whole within `count` bytes from `from` on.
std::string part (const std::string& text, int from, int count)
{
    std::string made;
    const long long end = (long long) from + count;
    int place = 0;
    for (size_t at = 0; at < text.size() && place < end;)
    {
        const auto size = std::min (bytesOf (text[at]), text.size() - at);
        const int width = (text[at] & 0x80) == 0 ? 1 : 2;
        if (place >= from && place + width <= end)
            made.append (text, at, size);
        at += size;
        place += width;
    }
    return made;
}

constexpr int everything = 1'000'000'000;

bool isBlank (char c)            { return c == ' ' || (c >= '\t' && c <= '\r'); }
double signOf (int order)        { return order < 0 ? -1.0 : order > 0 ? 1.0 : 0.0; }

double readNumber (std::string text)
{
    std::erase (text, ',');
    auto from = std::find_if_not (text.begin(), text.end(), isBlank);
    if (from != text.end() && *from == '+')
        ++from;
    double value = 0;
    const char* begin = text.data() + (from - text.begin());
    if (from != text.end() && (*from == '-' || *from == '.' || (*from >= '0' && *from <= '9')))
        std::from_chars (begin, text.data() + text.size(), value);
    return std::isfinite (value) ? value : 0.0;
}

}

void compareTexts (FormulaCall& call)    { call.giveNumber (signOf (call.text (0).compare (call.text (1)))); }

void compareStarts (FormulaCall& call)
{
    const int count = std::max (wholeNumber (call.number (2)), 0);
    call.giveNumber (signOf (part (call.text (0), 0, count).compare (part (call.text (1), 0, count))));
}

void textLength (FormulaCall& call)      { call.giveNumber (gbkLength (call.text (0))); }

void trimLeft (FormulaCall& call)
{
    const auto& text = call.text (0);
    call.giveText (std::string (std::find_if_not (text.begin(), text.end(), isBlank), text.end()));
}

void trimRight (FormulaCall& call)
{
    const auto& text = call.text (0);
    call.giveText (std::string (text.begin(), std::find_if_not (text.rbegin(), text.rend(), isBlank).base()));
}

void upperText (FormulaCall& call)       { call.giveText (upperCaseLetters (call.text (0))); }

void lowerText (FormulaCall& call)
{
    auto text = call.text (0);
    std::transform (text.begin(), text.end(), text.begin(), [] (char c) { return c >= 'A' && c <= 'Z' ? char (c - 'A' + 'a') : c; });
    call.giveText (std::move (text));
}

void leftPart (FormulaCall& call)        { call.giveText (part (call.text (0), 0, std::max (wholeNumber (call.number (1)), 0))); }

void rightPart (FormulaCall& call)
{
    const auto& text = call.text (0);
    const int length = gbkLength (text), wanted = std::clamp (wholeNumber (call.number (1)), 0, length);
    call.giveText (part (text, length - wanted, wanted));
}

void middlePart (FormulaCall& call)
{
    const int from = std::max (wholeNumber (call.number (1)) - 1, 0), count = wholeNumber (call.number (2));
    call.giveText (part (call.text (0), from, count > 0 ? count : everything));
}

void numberToText (FormulaCall& call)
{
    constexpr int mostDecimals = 15;
    const double value = call.lastNumber (0);
    if (value == CDataArray::missing || ! std::isfinite (value))
        return call.giveText ({});
    char text[400];                                  // the largest double has 309 digits
    const int length = std::snprintf (text, sizeof (text), "%.*f", std::clamp (wholeNumber (call.number (1)), 0, mostDecimals), value);
    call.giveText (std::string (text, size_t (length)));
}

void textToNumber (FormulaCall& call)    { call.giveNumber (readNumber (call.text (0))); }

void findText (FormulaCall& call)
{
    const auto& text = call.text (0);
    const auto before = part (text, 0, std::max (wholeNumber (call.number (2)) - 1, 0));
    call.work (searchSteps (text, call.text (1)));
    const auto found = text.find (call.text (1), before.size());
    call.giveNumber (found == std::string::npos ? 0 : gbkLength (std::string_view (text).substr (0, found)) + 1);
}

void describeFormula (FormulaCall& call)
{
    const auto formula = CFormulaMgr::getInstance()->findWritten (call.text (0));
    const auto program = formula != nullptr ? formula->getProgram() : nullptr;
    call.giveText (formula == nullptr ? "无此指标。" : program != nullptr ? program->description : std::string());
}

// "20250102093000", or "093000" for today: the place of the bar that this moment belongs to, 0 where there is none.
void findBarByTime (FormulaCall& call)
{
    std::string digits = call.text (0);
    std::erase_if (digits, isBlank);
    const auto stamp = std::int64_t (std::clamp (readNumber (digits), 0.0, 1e15));
    const bool today = digits.size() <= 6;
    const auto date = stamp / 1'000'000, clock = stamp % 1'000'000;
    const auto day = today ? bar_times::dayOf (sys::now())
                           : bar_times::dayOfDate ({ int (date / 10000), int (date / 100 % 100), int (date % 100) });
    const auto time = bar_times::startOfDay (day) + clock / 10000 * 3600 + clock / 100 % 100 * 60 + clock % 100;

    const int period = call.getData().getPeriod();
    const auto& times = call.getBars().time;
    const auto wanted = bar_times::bucket (period, time);
    const auto found = std::lower_bound (times.begin(), times.end(), wanted, [period] (std::int64_t bar, std::int64_t bucket)
                                         { return bar_times::bucket (period, bar) < bucket; });
    call.giveNumber (found != times.end() && bar_times::bucket (period, *found) == wanted ? double (found - times.begin() + 1) : 0.0);
}

}
