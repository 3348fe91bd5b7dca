/*
 * Finds pictures by number or by name and puts them on views and buttons. A number leads through
 * the table of sets to files in the folder of the current theme; the images read are kept by
 * number until loadImageTable names a folder again. That folder must be set before the first
 * request, or the paths have no folder in front. The free functions at the end go past this store
 * and rely on the framework's image cache.
 */
#include "widgets/looks/CImageMgr.h"

#include "sys/Files.h"

CImageMgr::CImageMgr()
{
    const double scale = getUiScale();
    // Other scales, such as 1.25, leave the suffix empty and use the plain files.
    if (std::abs (scale - 1.5) < 1e-9)
        scaleSuffix = "_15";
    else if (std::abs (scale - 2.0) < 1e-9)
        scaleSuffix = "_20";
}

static juce::Image loadFile (const juce::String& path)
{
    const juce::File file (path);
    return file.existsAsFile() ? juce::ImageCache::getFromFile (file) : juce::Image();
}

void CImageMgr::loadImageTable (const juce::String& folder)
{
    imageFolder = folder;
    // The same numbers now stand for files in another folder, so images kept from the old one must
    // go.
    images.clear();
}

// A scaled set tries the file with the suffix first, then the plain one. A strip is cut into equal
// frames: 96 pixels with 4 frames give 24 each, and a remainder is left off at the right. A file
// that can't be loaded adds nothing, so later images move up in the list.
std::vector<juce::Image> CImageMgr::load (const pictures::Set& set) const
{
    std::vector<juce::Image> list;
    for (const auto* name : set.files)
    {
        if (name == nullptr)
            break;
        juce::Image image;
        if (set.scaled && scaleSuffix.isNotEmpty())
            image = loadFile (imageFolder + "/" + name + scaleSuffix + ".png");
        if (! image.isValid())
            image = loadFile (imageFolder + "/" + name + ".png");

        const int width = image.getWidth() / set.frames;
        for (int frame = 0; frame < set.frames && image.isValid(); ++frame)
            list.push_back (set.frames == 1 ? image : image.getClippedImage ({ frame * width, 0, width, image.getHeight() }));
    }
    return list;
}

bool CImageMgr::getImages (pictures::Id id, std::vector<juce::Image>& out)
{
    out.clear();
    auto known = images.find (id);
    if (known == images.end())
    {
        const auto* set = std::find_if (std::begin (pictures::sets), std::end (pictures::sets), [id] (auto& s) { return s.id == id; });
        if (set == std::end (pictures::sets))
            return false;
        // An empty result is kept, too, so missing files are not looked for at each request.
        known = images.emplace (id, load (*set)).first;
    }
    out = known->second;
    if (out.empty())
        return false;
    // Short lists are filled with their last image: normal and over become normal, over, over.
    // Only the caller's copy grows, not the stored list.
    while (out.size() < 3)
        out.push_back (out.back());
    return true;
}

void ImageSetMgr::setImage (juce::ImageComponent* view, pictures::Id id)
{
    std::vector<juce::Image> images;
    if (view != nullptr && CImageMgr::getInstance()->getImages (id, images))
        view->setImage (images.front(), juce::RectanglePlacement::stretchToFit);
}

std::vector<juce::Image> ImageSetMgr::setButtonImages (juce::ImageButton* button, pictures::Id id)
{
    std::vector<juce::Image> images;
    if (button != nullptr && CImageMgr::getInstance()->getImages (id, images))
        button->setImages (false, true, true, images[0], 1.0f, {}, images[1], 1.0f, {}, images[2], 1.0f, {});
    return images;
}

juce::Image loadPicture (const juce::String& name)
{
    return loadFile (sys::programFile ("res/" + name.toStdString() + ".png").string());
}

juce::Image loadHeadPortrait (const juce::String& name)
{
    // Without this check an empty name would lead to a file called ".png".
    return name.isEmpty() ? juce::Image() : loadFile (sys::programFile ("res/head_portraits/" + sys::pathPart (name.toStdString()) + ".png").string());
}

juce::Image getBuiltinImage (int theme, pictures::Builtin::Id number)
{
    const auto picture = pictures::builtin (theme, number);
    return picture.data != nullptr ? juce::ImageCache::getFromMemory (picture.data, picture.size) : juce::Image();
}

double getUiScale()
{
    const auto* display = juce::Desktop::getInstance().getDisplays().getPrimaryDisplay();
    return display != nullptr ? display->scale : 1.0;
}
