#include <gtest/gtest.h>

#include <cmath>

#include "data/formula/BarTimes.h"
#include "data/formula/CDataArray.h"

TEST (DataArray, tellsWhatIsValid)
{
    const CDataArray fresh (5);
    EXPECT_EQ (fresh.at (2), CDataArray::missing);
    EXPECT_EQ (fresh.firstValid, 0);

    CDataArray series;
    series.resize (10, 10);
    EXPECT_EQ (series.firstValid, -1);
    series.resize (10, 0);
    series.resize (3, 0);
    EXPECT_EQ (series.values.size(), 10u);
    EXPECT_EQ (CDataArray().last(), CDataArray::missing);

    series.values = { 1, 2, CDataArray::missing, 7, std::nan ("") };
    series.resize (5, 0);
    double min = 0, max = 0;
    EXPECT_TRUE (series.minMax (min, max, 2, 4));
    EXPECT_EQ (min, 7);
    EXPECT_EQ (max, 7);
    EXPECT_FALSE (series.minMax (min, max, 3, 2));
    EXPECT_FALSE (series.minMax (min, max, 0, 5));
}

TEST (BarTimes, followTheCalendar)
{
    using namespace bar_times;
    for (std::int64_t day = -200'000; day < 200'000; day += 37)
        EXPECT_EQ (dayOfDate (dateOfDay (day)), day);
    EXPECT_EQ (dateNumber (dateOfDay (dayOfNumber (1240229))), 1240229);
    EXPECT_EQ (dateNumber (dateOfDay (dayOfNumber (1250229))), 1250301);

    const auto at = [] (int date, int hour) { return startOfDay (dayOfNumber (date)) + hour * 3600; };
    EXPECT_EQ (bucket (5, at (1250102, 0)), bucket (5, at (1250102, 23)));
    EXPECT_EQ (bucket (6, at (1250106, 1)), bucket (6, at (1250112, 23)));        // Monday to Sunday
    EXPECT_NE (bucket (6, at (1250105, 23)), bucket (6, at (1250106, 1)));
    EXPECT_EQ (bucket (8, at (1250101, 9)), bucket (8, at (1250331, 9)));
    EXPECT_NE (bucket (9, at (1250630, 9)), bucket (9, at (1250701, 9)));
}
