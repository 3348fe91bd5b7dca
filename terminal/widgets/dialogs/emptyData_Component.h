#pragma once

// What a panel shows in place of its content when there is none: a picture and a line of text. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "pictures/Pictures.h"

class emptyData_Component : public juce::Component
{
public:
    explicit emptyData_Component (bool loadImage = true);

    void setText (const juce::String&);
    const juce::String& getText() const         { return text; }
    virtual void reloadImage();
    void paint (juce::Graphics&) override;

    juce::Font font;
    juce::Colour backgroundColour { 0x00000000 }, textColour { 0xff999999 };

protected:
    void load (pictures::Id);

    juce::Image image;
    juce::String text { L"没有您所需要的数据" };
};

class emptyData_ComponentEx : public emptyData_Component
{
public:
    explicit emptyData_ComponentEx (int pictureKind);           // 1: of a search
    void reloadImage() override;

private:
    const int pictureKind;
};

class Network_Error : public emptyData_Component
{
public:
    Network_Error();
    void reloadImage() override;
};
