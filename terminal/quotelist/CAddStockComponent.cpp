#include "quotelist/CAddStockComponent.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

ns_common_component::CAddStockComponent::CAddStockComponent()
{
    std::vector<juce::Image> images;
    if (CImageMgr::getInstance()->getImages (pictures::addMystock, images))
    {
        button.setImages (false, true, true, images[0], 1, {}, images[1], 1, {}, images[1], 1, {});
        button.setSize (images[0].getWidth(), images[0].getHeight());
    }
    button.onClick = [this]
    {
        if (listener != nullptr)
            listener->addStockClicked (this);
    };
    addAndMakeVisible (button);
    setSize (300, 140);
}

void ns_common_component::CAddStockComponent::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (0xff5b5f6a));
    g.setFont (makeYaHeiFont (20, juce::Font::bold));
    g.drawText (juce::String (L"暂无股票 点击添加"), 0, button.getBottom() + 25, getWidth(), 30, juce::Justification::centred);
}

void ns_common_component::CAddStockComponent::resized()
{
    button.setTopLeftPosition ((getWidth() - button.getWidth()) / 2, 15);
}
