// Any bytes behind the heading of a formula file: loaded, saved, and what came out of it run. Since the code in such a file
// is hidden by a cipher, half of the inputs are taken as plain code instead.

#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "Bars.h"
#include "data/formula/CFormulaMgr.h"
#include "data/formula/FormulaArchive.h"
#include "sys/Writer.h"

namespace {

void runCode (std::string_view bytes)
{
    auto program = std::make_shared<FormulaProgram>();
    for (size_t at = 0; at + sizeof (FormulaInstruction) <= bytes.size(); at += sizeof (FormulaInstruction))
    {
        program->code.emplace_back();
        std::memcpy (&program->code.back(), bytes.data() + at, sizeof (FormulaInstruction));
    }
    program->literals = { "abc", "12.5", "中文" };
    program->references = { { "MA", "" }, { "SH600001", "" } };
    program->parameters = { 5, -1 };
    program->variables = { 0, 0x10000, 1, 0x10001 };
    for (int i = 0; i < 2; ++i)
    {
        program->outputs.emplace_back();
        program->outputs.back().line = std::make_shared<FormulaLine>();
    }
    if (program->link())
        getFuzzRunner().run (program);
}

void loadFile (std::string_view bytes)
{
    static const auto folder = std::filesystem::temp_directory_path() / ("formula-fuzz-" + std::to_string (getpid()));
    std::filesystem::create_directories (folder);
    FormulaWriter file;
    file.raw (bytes);
    std::ofstream (folder / "customFormula.dat", std::ios::binary) << file.getBytes();

    CFormulaMgr store (folder.string());
    store.loadAll();
    CFormulaMgr::Formulas all;
    store.getAllFormulas (all);
    for (const auto& one : all)
        getFuzzRunner().run (*one);
    store.saveCustomFormulas();
    sys::finishWriting();
    std::filesystem::remove_all (folder);
}

}

extern "C" int LLVMFuzzerTestOneInput (const std::uint8_t* data, std::size_t size);
extern "C" int LLVMFuzzerTestOneInput (const std::uint8_t* data, std::size_t size)
{
    if (size > 0)
        (data[0] % 2 == 0 ? runCode : loadFile) ({ reinterpret_cast<const char*> (data) + 1, size - 1 });
    return 0;
}
