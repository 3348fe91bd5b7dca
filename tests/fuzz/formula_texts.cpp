// Any text: compiled as each kind of formula, and run.

#include "Bars.h"

extern "C" int LLVMFuzzerTestOneInput (const std::uint8_t* data, std::size_t size);
extern "C" int LLVMFuzzerTestOneInput (const std::uint8_t* data, std::size_t size)
{
    auto& runner = getFuzzRunner();
    if (size < 1)
        return 0;

    const auto formula = CFormula::create (data[0] == '1' ? 1 : data[0] == '2' ? 2 : data[0] == '3' ? 3 : 0);
    formula->setSourceText ({ reinterpret_cast<const char*> (data), size });
    if (formula->compile (nullptr, nullptr, nullptr) == 0 && runner.run (*formula) == 0)
    {
        // Every value that the charts may read must be there: the sum makes the sanitizer look.
        double sum = 0;
        for (const auto& one : runner.getResults())
            if (one.line != nullptr && one.line->values->firstValid >= 0)
                for (int i = one.line->values->firstValid; i < one.line->values->count; ++i)
                    sum += one.line->values->at (i);
        volatile double kept = sum;
        (void) kept;
    }
    return 0;
}
