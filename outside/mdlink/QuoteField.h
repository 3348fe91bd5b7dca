#pragma once

// The numbers by which columns, rankings and page files name a value of an instrument. The market counts on them.

struct QuoteField
{
    enum Id : int
    {
        name = -3, code = -2, rowNumber = -1, none = 0,

        lastPrice = 33, previousClose = 34, openPrice = 36, highPrice = 37, lowPrice = 38, currentPrice = 40,
        volume = 42, amount = 43, lastVolume = 195, innerVolume = 196, outerVolume = 197,
        change = 198, changeRatio = 199, riseSpeed = 200, amplitude = 201, averagePrice = 202, orderRatio = 203,
        volumeRatio = 205, risingCount = 213, fallingCount = 214, limitUpPrice = 216, limitDownPrice = 217,
        change3Day = 220, change5Day = 222, change10Day = 227, change20Day = 235, change1Min = 230, change5Min = 231,
        turnoverRate = 256, peDynamic = 258, pbRatio = 259, floatMarketValue = 260, totalMarketValue = 261,

        mainNet = 289, mainNetToday = 1000, mainNet3Day = 1001, mainNet5Day = 1002, mainNet10Day = 1003,
        strength = 1035, strength3Day = 1036, strength5Day = 1037, strength10Day = 1038,

        // of strategies, their positions and trades, and of what services send
        yieldToday = 290, yieldInAll = 291, worstLoss = 292, createdAt = 293, openedAt = 298, closedAt = 299,
        positionValue = 305, floatingProfit = 306, positionShare = 307, matchedAt = 308, runSince = 309,
        reportDay = 503, daysSinceStart = 552, hotWheel = 553, reason = 561
    };
};
