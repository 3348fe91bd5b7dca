#include "sys/gui/FileChoice.h"

#include "sys/gui/HeldKeys.h"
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

// The framework opens its dialog with the keys at a button that is disabled, from where Tab leads nowhere, and its field for the name
// keeps Escape to itself.
class ChooserKeys final : private juce::KeyListener
{
public:
    void follow (juce::FileChooserDialogBox& box)
    {
        name = findName (box);
        box.addKeyListener (this);
        if (name != nullptr)
            name->addKeyListener (this);
        returnKeys (name);
    }

private:
    static juce::TextEditor* findName (juce::Component& parent)
    {
        for (auto* child : parent.getChildren())
            if (auto* field = dynamic_cast<juce::TextEditor*> (child); field != nullptr || (field = findName (*child)) != nullptr)
                return field;
        return nullptr;
    }

    bool keyPressed (const juce::KeyPress& key, juce::Component* at) override
    {
        if (name == nullptr)
            return false;
        const bool isEnd = at == name && key.isKeyCode (juce::KeyPress::escapeKey);
        const bool isLost = key.isKeyCode (juce::KeyPress::tabKey) && juce::Component::getCurrentlyFocusedComponent() == nullptr;
        if (isEnd)
            name->getTopLevelComponent()->exitModalState (0);
        if (isLost)
            name->grabKeyboardFocus();
        return isEnd || isLost;
    }

    juce::Component::SafePointer<juce::TextEditor> name;
};

juce::File chooseFile (bool save, const juce::String& title, const juce::File& start, const juce::String& patterns)
{
    if (const auto chooser = ownChooser())
        return chooser (save, title, start, patterns);

    // Never the desktop's dialog: it is a program of its own, leaves our windows open to clicks and keeps the program from ending.
    const auto keys = std::make_shared<ChooserKeys>();
    juce::FileChooser chooser (title, start, patterns, false);
    juce::MessageManager::callAsync ([keys]                             // the framework makes its window itself
    {
        if (auto* box = dynamic_cast<juce::FileChooserDialogBox*> (juce::Component::getCurrentlyModalComponent()))
        {
            if (box->getPosition().isOrigin())
                box->centreWithDefaultSize();
            keepPlaceWhileOpening (*box);
            keys->follow (*box);
        }
    });
    const bool chosen = save ? chooser.browseForFileToSave (true) : chooser.browseForFileToOpen();
    return chosen ? chooser.getResult() : juce::File();
}

}
