#include "sys/gui/FileChoice.h"

#include "sys/gui/WindowOrder.h"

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

    // Never the desktop's dialog: it is a program of its own, leaves our windows open to clicks and keeps the program from ending.
    juce::FileChooser chooser (title, start, patterns, false);
    juce::MessageManager::callAsync ([]                                 // the framework makes its window itself
    {
        if (auto* box = dynamic_cast<juce::FileChooserDialogBox*> (juce::Component::getCurrentlyModalComponent()))
        {
            if (box->getPosition().isOrigin())
                box->centreWithDefaultSize();
            keepPlaceWhileOpening (*box);
        }
    });
    const bool chosen = save ? chooser.browseForFileToSave (true) : chooser.browseForFileToOpen();
    return chosen ? chooser.getResult() : juce::File();
}

}
