#pragma once

// What a run of a formula gives, and what a formula says about its outputs: lines and drawings, shared by whoever reads them.

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/formula/CDataArray.h"

struct FormulaLine
{
    std::string name;                                // UTF-8; empty for an output without a name
    std::int32_t style = 0;                          // 1 line, 2 STICK ... 11 LINEDASHDOT; below 0: -ALIGN
    float thickness = 1.0f;                          // trading signals: 2, 4, 8 or 16
    std::int32_t colour = 0xFFFFFF;                  // 0xRRGGBB; -1: the formula gives none
    std::array<std::uint16_t, 2> attributes {};      // [0] SHIFT
    std::shared_ptr<CDataArray> values = std::make_shared<CDataArray>();
};

struct FormulaDraw
{
    enum Kind : std::int32_t
    {
        icon = 1, line = 2, polyline = 3, stick = 4, drawText = 5, textAt = 6, number = 12, vertical = 13, partLine = 14,
        region = 15, explain = 16, explainNumber = 17, explainIcon = 18, kline = 19, background = 20, picture = 21,
        slope = 22, stickUpDown = 25, stickEx = 26, planeLine = 27, regionEx = 28, band = 29
    };

    std::int32_t kind = 0;
    std::string name;
    std::int32_t style = 0;
    float thickness = 0;
    std::int32_t colour = 0;
    std::array<std::uint16_t, 2> attributes {};
    std::array<CDataArray, 5> series;                // the first four are filled
    std::array<double, 3> numbers {};
    std::string text;
};

struct FormulaResult
{
    enum Kind { isLine = 0, isDrawing = 1 };

    std::shared_ptr<FormulaLine> line;               // lines only
    std::shared_ptr<FormulaDraw> drawing;            // drawings only, may be empty
    int kind = isLine;
};

using CResults = std::vector<FormulaResult>;
