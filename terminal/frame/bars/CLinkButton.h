#pragma once

// A text button that looks like a web link. Its owner reads the address when it is clicked. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class CLinkButton final : public juce::TextButton
{
public:
    explicit CLinkButton (const juce::String& text);

    void setURL (const juce::URL& address)              { url = address; }
    const juce::URL& getURL() const                     { return url; }
    void setFont (const juce::Font& f)                  { font = f; }
    void setJustification (juce::Justification);
    int getPreferredWidth() const;

    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    juce::URL url;
    juce::Font font;
    juce::Justification justification = juce::Justification::centred;
};
