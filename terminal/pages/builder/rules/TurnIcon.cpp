#include "pages/builder/rules/TurnIcon.h"

#include "widgets/looks/CImageMgr.h"

TurnIcon::TurnIcon()
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (pictures::turnOnWhite, images);
    if (images.size() >= 2)
    {
        onImage = images[0];
        offImage = images[1];
    }
    addAndMakeVisible (button);
    button.onClick = [this]
    {
        setOn (! on);
        if (onToggled)
            onToggled (on);
    };
    setOn (false);
}

void TurnIcon::setOn (bool isOn)
{
    on = isOn;
    const auto& image = on ? onImage : offImage;
    button.setImages (false, false, false, image, 1.0f, {}, image, 1.0f, {}, image, 1.0f, {});
}

void TurnIcon::resized()  { button.setSize (onImage.getWidth(), onImage.getHeight()); }
