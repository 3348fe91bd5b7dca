#pragma once

// A strip at the bottom of a panel: a stock pool of the service, and its latest record moving through. Shows itself once both texts
// have come. Owned by the panel; message thread.

#include "data/message/CMarketingDataBase.h"
#include "frame/PageServices.h"
#include "frame/bars/CLinkButton.h"
#include "pages/stock/Marquee.h"
#include "widgets/buttons/CHvButton.h"

class RollingSecondary final : public Marquee
{
public:
    RollingSecondary();

    void setContent (const juce::String& text, const juce::String& address);
    void jumpForward()                              { moveContent (-getWidth() / 2); }

    void mouseEnter (const juce::MouseEvent&) override  { setMoving (false); }
    void mouseExit (const juce::MouseEvent&) override   { setMoving (true); }
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;

private:
    CLinkButton link;
    int lastMouseX = 0;
};

class SecondaryCom final : public SecondaryBar,
                           private CMarketingDataBase::Listener
{
public:
    SecondaryCom();

    bool requestData() override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void marketingDataChanged() override;

    CLinkButton poolLink;
    RollingSecondary rolling;
    CHvButton nextButton { " >" };
    Secdata trackRecord;
    SecAD advert;
};

// Web pages, and those of the service, which may lie beside the program; empty for anything else.
juce::String pageAddress (const juce::String& givenByService);
