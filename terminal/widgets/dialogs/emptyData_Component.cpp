/*
 * Fills a panel that has nothing to show with a background, a picture and one line of text. The
 * classes differ in which picture their reloadImage() passes to load(); painting is shared. Each
 * constructor loads its own picture, and the derived ones pass false so that the base does not
 * load another first.
 */
#include "widgets/dialogs/emptyData_Component.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

emptyData_Component::emptyData_Component (bool loadImage) : font (makeYaHeiFont (18.0f))
{
    if (loadImage)
        emptyData_Component::reloadImage();
}

void emptyData_Component::load (pictures::Id imageId)
{
    std::vector<juce::Image> images;
    // If loading fails, the picture shown so far stays.
    if (CImageMgr::getInstance()->getImages (imageId, images))
        image = images.front();
    repaint();
}

void emptyData_Component::reloadImage()
{
    load (pictures::emptyData);
}

void emptyData_Component::setText (const juce::String& newText)
{
    text = newText;
    repaint();
}

void emptyData_Component::paint (juce::Graphics& g)
{
    g.fillAll (backgroundColour);
    const auto centre = getLocalBounds().getCentre();
    // A picture as high as the panel or higher is left out.
    if (image.isValid() && image.getHeight() < getHeight())
        g.drawImageAt (image, centre.x - image.getWidth() / 2, centre.y - image.getHeight() / 2);
    g.setFont (font);
    g.setColour (textColour);
    // The y given is the baseline: 60 below the centre to clear the picture, or on the centre
    // without one.
    g.drawSingleLineText (text, centre.x - textWidth (font, text) / 2, centre.y + (image.isValid() ? 60 : 0));
}

emptyData_ComponentEx::emptyData_ComponentEx (int kind) : emptyData_Component (false), pictureKind (kind)
{
    // Here and not from the base constructor, because reloadImage() reads pictureKind, which is
    // set only after the base is built.
    emptyData_ComponentEx::reloadImage();
}

void emptyData_ComponentEx::reloadImage()
{
    load (pictureKind == 1 ? pictures::findData : pictures::emptyData);
}

Network_Error::Network_Error() : emptyData_Component (false)
{
    text = juce::String (L"网络加载异常");
    Network_Error::reloadImage();
}

void Network_Error::reloadImage()
{
    load (pictures::networkError);
}
