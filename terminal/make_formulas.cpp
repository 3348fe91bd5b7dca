// make_formulas SOURCES TARGET: compiles the texts of the system's formulas into the file that the program loads.
//
//   group 趋势指标                  where the formula manager shows it
//   also 成交量                     a second formula of the same content
//   main                           drawn over the prices
//   param N 20 2 250 1             name, default, minimum, maximum, step
//   note                           what the user reads about it, up to "formula"
//   formula                        the text, up to the end; the file is named after the formula

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "data/formula/CFormulaMgr.h"
#include "data/formula/FormulaErrors.h"
#include "sys/Zone.h"

namespace {

struct Text
{
    std::vector<std::string> names;
    std::string group, note, source;
    bool mainChart = false;
    std::vector<FormulaParam> params;
};

Text read (const std::filesystem::path& file)
{
    Text text;
    text.names.push_back (file.stem().string());
    std::ifstream in (file);
    std::string* part = nullptr;
    for (std::string line; std::getline (in, line);)
    {
        if (line == "note" || line == "formula")
        {
            part = line == "note" ? &text.note : &text.source;
            continue;
        }
        if (part != nullptr)
        {
            *part += line + "\n";
            continue;
        }
        std::istringstream words (line);
        std::string key, name;
        words >> key >> name;
        if (key == "group")
            text.group = name;
        else if (key == "also")
            text.names.push_back (name);
        else if (key == "main")
            text.mainChart = true;
        else if (key == "param")
        {
            FormulaParam param;
            param.name = name;
            words >> param.defaultValue >> param.minimum >> param.maximum >> param.step;
            text.params.push_back (param);
        }
    }
    return text;
}

}

int main (int argc, char** argv)
{
    if (argc != 3)
        return 2;

    std::vector<std::filesystem::path> files;
    for (const auto& one : std::filesystem::directory_iterator (argv[1]))
        if (one.path().extension() == ".txt")
            files.push_back (one.path());
    std::sort (files.begin(), files.end());

    CFormulaMgr store (argv[2]);
    bool good = ! files.empty();
    for (const auto& file : files)
    {
        const auto text = read (file);
        for (const auto& name : text.names)
        {
            const auto formula = std::make_shared<CIndicator>();
            formula->setName (name);
            formula->setAlias (text.group);
            formula->setDescription (text.note);
            formula->setMainChart (text.mainChart);
            formula->setParams (text.params);
            formula->setSourceText (text.source);
            int line = 0;
            if (const int error = formula->compile (nullptr, nullptr, &line))
            {
                std::cerr << file.string() << ": " << compileErrorText (line, error) << '\n';
                good = false;
            }
            formula->setSystem (true);
            formula->clearChanged();
            store.addToGroup (text.group, CFormula::indicator);
            store.addFormula (formula);
        }
    }
    return good && store.saveSystemFormulas() && sys::finishWriting() ? 0 : 1;
}
