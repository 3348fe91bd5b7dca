#pragma once

// The pictures of buttons and icons by number, for the theme in force, and the small things done with them.
// The list is assets/pictures.txt; `pictures::` has a name for each number. Message thread.

#include <map>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

#include "pictures/Pictures.h"
#include "settings/SingleInstance.h"

class CImageMgr final : public SingleInstance<CImageMgr>
{
public:
    CImageMgr();

    void loadImageTable (const juce::String& folder);                       // the theme manager tells where its pictures are
    bool getImages (pictures::Id, std::vector<juce::Image>& out);       // true: at least three; normal, over, pressed

private:
    std::vector<juce::Image> load (const pictures::Set&) const;

    juce::String imageFolder;
    std::map<int, std::vector<juce::Image>> images;                         // those asked for so far
    juce::String scaleSuffix;                                               // of strips, on displays with a scale of 1.5 or 2

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CImageMgr)
};

struct ImageSetMgr
{
    static void setImage (juce::ImageComponent*, pictures::Id);
    static std::vector<juce::Image> setButtonImages (juce::ImageButton*, pictures::Id);   // what it used; empty: nothing changed
};

juce::Image loadPicture (const juce::String& name);                         // "res/<name>.png", the same in both themes
juce::Image loadHeadPortrait (const juce::String& name);                    // a user's own picture, or none
juce::Image getBuiltinImage (int theme, pictures::Builtin::Id);             // compiled in: theme 0 or 1
double getUiScale();                                                        // of the main display
