#pragma once

// What names and passwords may hold: at most 20 printable characters; Chinese ones unless only ASCII is allowed.

#include <juce_gui_basics/juce_gui_basics.h>

class UserInputFilter : public juce::TextEditor::InputFilter
{
public:
    static constexpr int longest = 20;

    bool asciiOnly = false;

    juce::String filterNewText (juce::TextEditor& editor, const juce::String& input) override
    {
        juce::String accepted;
        const int room = longest - editor.getTotalNumChars() + editor.getHighlightedRegion().getLength();
        for (auto c = input.getCharPointer(); ! c.isEmpty() && accepted.length() < room; ++c)
        {
            const bool ascii = *c >= 33 && *c <= 126, chinese = *c >= 0x4e00 && *c <= 0x9fa5;
            if (! ascii && (asciiOnly || ! chinese))
                break;
            accepted << *c;
        }
        return accepted;
    }
};
