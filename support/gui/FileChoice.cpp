#include "sys/gui/FileChoice.h"

namespace sys::gui {

static FileChooser& ownChooser()
{
    static FileChooser chooser;
    return chooser;
}

void useFileChooser (FileChooser chooser)
{
    ownChooser() = std::move (chooser);
}

juce::File chooseFile (bool save, const juce::String& title, const juce::File& start, const juce::String& patterns)
{
    if (const auto chooser = ownChooser())
        return chooser (save, title, start, patterns);

    const auto folder = juce::File::getCurrentWorkingDirectory();       // the dialog leaves another one behind
    juce::FileChooser chooser (title, start, patterns);
    const bool chosen = save ? chooser.browseForFileToSave (true) : chooser.browseForFileToOpen();
    folder.setAsCurrentWorkingDirectory();
    return chosen ? chooser.getResult() : juce::File();
}

}
