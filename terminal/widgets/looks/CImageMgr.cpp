#include "widgets/looks/CImageMgr.h"

#include "sys/Files.h"

JUCE_IMPLEMENT_SINGLETON (CImageMgr)

CImageMgr::CImageMgr()
{
    const double scale = getUiScale();
    if (std::abs (scale - 1.5) < 1e-9)
        scaleSuffix = "_15";
    else if (std::abs (scale - 2.0) < 1e-9)
        scaleSuffix = "_20";
}

CImageMgr::~CImageMgr()
{
    clearSingletonInstance();
}

void CImageMgr::loadImageTable (const juce::String&)
{
    images.clear();
}

bool CImageMgr::getImages (int id, std::vector<juce::Image>& out) const
{
    out.clear();
    if (const auto found = images.find (id); found != images.end())
        out = found->second;
    if (out.empty())
        return false;
    while (out.size() < 3)
        out.push_back (out.back());
    return true;
}

void ImageSetMgr::setImage (juce::ImageComponent* view, int id)
{
    std::vector<juce::Image> images;
    if (view != nullptr && CImageMgr::getInstance()->getImages (id, images))
        view->setImage (images.front(), juce::RectanglePlacement::stretchToFit);
}

std::vector<juce::Image> ImageSetMgr::setButtonImages (juce::ImageButton* button, int id)
{
    std::vector<juce::Image> images;
    if (button != nullptr && CImageMgr::getInstance()->getImages (id, images))
        button->setImages (false, true, true, images[0], 1.0f, {}, images[1], 1.0f, {}, images[2], 1.0f, {});
    return images;
}

static juce::Image loadFile (const std::string& name)
{
    const juce::File file (sys::programFile (name).string());
    return file.existsAsFile() ? juce::ImageCache::getFromFile (file) : juce::Image();
}

juce::Image loadPicture (const juce::String& name)
{
    return loadFile ("res/" + name.toStdString() + ".png");
}

juce::Image loadHeadPortrait (const juce::String& name)
{
    return name.isEmpty() ? juce::Image() : loadFile ("res/head_portraits/" + sys::pathPart (name.toStdString()) + ".png");
}

juce::Image getBuiltinImage (int, int)
{
    return {};
}

double getUiScale()
{
    const auto* display = juce::Desktop::getInstance().getDisplays().getPrimaryDisplay();
    return display != nullptr ? display->scale : 1.0;
}
