#include "pages/web/LostPage.h"

#include "widgets/looks/Fonts.h"

LostPage::LostPage()
{
    addAndMakeVisible (reload);
    reload.onClick = [this]
    {
        if (const auto callback = onReload)
            callback();
    };
}

void LostPage::paint (juce::Graphics& g)
{
    g.setColour (findColour (juce::Label::textColourId));
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (juce::String (L"网页已停止，行情和交易不受影响"), getLocalBounds().withSizeKeepingCentre (getWidth(), 24).translated (0, -28),
                juce::Justification::centred);
}

void LostPage::resized()
{
    reload.setBounds (getLocalBounds().withSizeKeepingCentre (96, 30).translated (0, 12));
}
