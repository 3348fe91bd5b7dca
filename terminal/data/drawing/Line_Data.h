#pragma once

// What is stored of one drawn line. Colours are 0xAARRGGBB.

#include <cstdint>
#include <vector>

#include <boost/property_tree/ptree.hpp>
#include <juce_core/juce_core.h>

#include "data/drawing/KeyPoint.h"
#include "mdlink/records.h"

struct LineFont
{
    juce::String name { juce::CharPointer_UTF8 ("宋体") };
    float height = 15.0f;
    bool bold = false, italic = false;

    bool operator== (const LineFont&) const = default;
};

struct LineStyle
{
    static constexpr unsigned thickest = 100, tallest = 200;    // of what files may ask for: lines and letters

    std::uint32_t Color = 0, backgroundColor = 0;
    float Thick = 1.0f;
    int LineMode = 1;                                           // 1 solid, 2 dash-dot, 3 dotted
    LineFont font;

    bool operator== (const LineStyle&) const = default;
};

struct Line_Data : LineStyle
{
    void copyStyle (const Line_Data&);                          // with text and hide flag; not where and what it is

    void followExRights (const std::vector<v1::ExRight_t>&);    // that came after it was drawn
    void writeJson (boost::property_tree::ptree& parent) const; // a line without points is not written
    void readJson (const boost::property_tree::ptree&);         // all but the name, which the tool gives

    juce::String name, Text;
    int Id = 0;                                                 // of its tool
    std::vector<KeyPoint> keyPoints;                            // in the order placed
    int timePeriod = -1, recoveryRight = -1;                    // of the chart that it was drawn on, and shows on
    bool IsHide = false;
};
