// The formula editor with 3,000 lines, among them Chinese comments: the processor time of a typed letter with what it makes
// the editor paint, at the text's start, where most has to be read again, and at its end.

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <vector>

#include "Goals.h"
#include "pages/formula/CCodeEditorCtrl.h"
#include "sys/Zone.h"
#include "widgets/looks/CLookAndFeelMgr.h"

int main()
{
    std::filesystem::current_path (PROGRAM_FOLDER);
    juce::ScopedJuceInitialiser_GUI gui;
    CLookAndFeelMgr::getInstance();

    juce::String text;
    for (int i = 0; i < 1000; ++i)
        text << juce::String (L"{ 第") << i << juce::String (L"条均线，按收盘价计算 }\nMA") << i << ":MA(CLOSE," << i + 1 << "),COLORRED,LINETHICK2;\n"
             << "X" << i << ":=IF(CROSS(MA" << i << ",REF(C,1)),HHV(H,20),LLV(L,20))/2;\n";

    juce::Component window;
    juce::CodeDocument document;
    CCodeEditorTokeniser tokeniser (document);
    CCodeEditorCtrl editor (document, tokeniser);
    window.setSize (800, 650);
    window.addAndMakeVisible (editor);
    editor.setBounds (291, 231, 488, 308);
    editor.attachSuggestionList();
    editor.loadContent (text);

    juce::Image picture (juce::Image::RGB, 800, 650, true);
    juce::Graphics g (picture);
    std::vector<double> keys;
    for (const int line : { 1, 2999 })
    {
        editor.moveCaretTo (juce::CodeDocument::Position (document, line, 0), false);
        for (int i = 0; i < 200; ++i)
        {
            const char letter = "macd;"[i % 5];
            const auto start = processorMilliseconds();
            editor.keyPressed (juce::KeyPress (letter, {}, juce::juce_wchar (letter)));
            window.paintEntireComponent (g, true);
            keys.push_back (processorMilliseconds() - start);
        }
    }
    std::sort (keys.begin(), keys.end());
    std::printf ("a key in 3,000 lines: %.2f ms, slowest %.2f\n", keys[keys.size() / 2], keys.back());
    goalAtMost ("editor.key", keys[keys.size() * 95 / 100], "ms", 8);
}
