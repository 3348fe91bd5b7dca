#pragma once

// Anchor of a drawn line: what is stored are time and price; the chart that shows it computes the pixels from them.

#include <cmath>
#include <cstdint>
#include <limits>

struct KeyPoint
{
    static constexpr float unsetCoordinate = std::numeric_limits<float>::lowest();
    static constexpr double unsetPrice = std::numeric_limits<double>::lowest();

    KeyPoint() = default;
    KeyPoint (float px, float py) : x (px), y (py) {}

    bool isPlaced() const                        { return x > unsetCoordinate && y > unsetCoordinate; }
    bool hitTest (float px, float py) const      { return isPlaced() && std::hypot (px - x, py - y) <= float (hitRadius); }

    float x = unsetCoordinate, y = unsetCoordinate;         // in the component that covers the price block's plot
    double Price = unsetPrice;
    std::int64_t Time = -1;                                 // of the bar it lies on
    std::int32_t Offset = 0;                                // bars to the right of the newest one, whose time Time is then
    std::int32_t hitRadius = 5;                             // pixels
};
