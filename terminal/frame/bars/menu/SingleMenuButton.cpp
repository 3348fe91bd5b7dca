#include "frame/bars/menu/SingleMenuButton.h"

#include "widgets/looks/CImageMgr.h"

SingleMenuButton::SingleMenuButton (const juce::String& text, int mode) : CHvButton (text, mode)
{
    icon.setInterceptsMouseClicks (false, false);
    addAndMakeVisible (icon);
}

void SingleMenuButton::setIcon (const juce::String&, pictures::Id imageId)
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (imageId, images);

    if (images.empty())
        return;

    normalImage = images.front();
    overImage = images[std::min<size_t> (1, images.size() - 1)];
    downImage = images.back();

    if (images.size() > 2)
        downImage = images[2];

    icon.setImage (normalImage);
    resized();
}

void SingleMenuButton::resized()
{
    if (! normalImage.isValid())
        return;

    const auto scale = getUiScale();
    const auto width = int (normalImage.getWidth() / scale), height = int (normalImage.getHeight() / scale);
    icon.setBounds ((getWidth() - width) / 2, int (2 / scale), width, height);
}

void SingleMenuButton::paintButton (juce::Graphics& g, bool over, bool down)
{
    auto area = getLocalBounds();
    area.removeFromTop (int (normalImage.getHeight() / getUiScale()));
    const bool chosen = getToggleState() || down;

    if (textMode != 0)
    {
        g.setColour (findColour (chosen ? 0x0a000015 : over ? 0x0a000014 : 0x0a000013));
        g.setFont (font);
        g.drawText (getButtonText(), area.reduced (10, 5), justification);
    }

    const auto& image = chosen ? downImage : over ? overImage : normalImage;

    if (icon.getImage() != image)
        icon.setImage (image);
}
