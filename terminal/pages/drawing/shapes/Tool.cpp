#include "pages/drawing/shapes/Tool.h"

#include <algorithm>

const std::vector<Tool>& getTools()
{
    using enum Place;
    using namespace arrange;
    constexpr juce::uint32 yellow = 0xffffff00, red = 0xffff0000;
    constexpr auto freely = Tool::freely, mouseInside = Tool::mouseInside, leftInside = Tool::leftInside, allInside = Tool::allInside;

    // id, name, picks, points; press, drag, hover, release, reshape, end; move
    static const std::vector<Tool> tools {
        { 1, "线段", 2, 2,              price, bar, none, price, price, price,          freely, draw::segment },
        { 2, "直线", 2, 2,              price, bar, none, price, price, price,          freely, draw::straight },
        { 3, "箭头线", 2, 2,            price, bar, none, price, price, price,          freely, draw::arrow },
        { 4, "射线", 2, 2,              price, bar, none, price, price, price,          freely, draw::ray },
        { 5, "平行线", 3, 3,            price, bar, raw, price, price, none,            freely, draw::parallel, nullptr, nullptr, yellow },
        { 6, "价格通道线", 3, 3,        price, bar, raw, price, price, none,            freely, draw::priceChannel, nullptr, nullptr, yellow },
        { 7, "水平线", 1, 1,            bar, bar, none, price, price, bar,              freely, draw::horizontal },
        { 8, "垂直线", 1, 1,            bar, bar, none, price, price, bar,              freely, draw::vertical },
        { 9, "圆弧线", 2, 2,            bar, raw, none, price, price, bar,              freely, draw::arc },
        { 10, "圆或椭圆", 2, 2,         bar, raw, none, price, price, bar,              freely, draw::ellipse },
        { 11, "斐波纳契圆", 2, 2,       inside, inside, none, inside, inside, bar,      mouseInside, draw::fibonacciCircles },
        { 12, "多圆弧", 2, 2,           inside, inside, none, inside, inside, bar,      mouseInside, draw::arcs },
        { 13, "抛物线", 2, 2,           bar, price, none, price, price, bar,            freely, draw::parabola },
        { 14, "三点曲线", 3, 3,         bar, price, raw, price, price, bar,             freely, draw::threePoints },
        { 15, "正弦线", 2, 2,           bar, price, none, price, price, bar,            freely, draw::sine },
        { 16, "对数螺旋线", 2, 2,       bar, price, none, price, price, bar,            freely, draw::spiral },
        { 17, "波浪尺", 3, 3,           bar, price, price, price, price, bar,           freely, draw::waveRuler, nullptr, nullptr, 0, true },
        { 18, "黄金分割线", 2, 2,       bar, price, none, price, price, bar,            freely, draw::goldenSection, sameTime, nullptr, 0, true },
        { 19, "黄金分割A", 2, 2,        price, price, none, price, price, bar,          freely, draw::goldenA, samePrice, nullptr, 0, true },
        { 20, "黄金分割B", 2, 2,        bar, price, none, price, price, bar,            freely, draw::goldenB, nullptr, nullptr, 0, true },
        { 21, "百分比线", 2, 11,        bar, price, none, price, price, bar,            freely, draw::percent, sameTime, addPercents, 0, true },
        { 23, "幅度尺", 2, 2,           bar, price, none, price, price, bar,            freely, draw::range, nullptr, nullptr, 0, true },
        { 25, "度量目标", 2, 2,         bar, price, none, price, price, bar,            freely, draw::target, nullptr, nullptr, 0, true },
        { 26, "解消点", 2, 2,           bar, price, none, price, price, bar,            freely, draw::resolutionPoint },
        { 29, "矩形", 2, 2,             bar, price, none, price, price, bar,            freely, draw::rectangle, nullptr, nullptr, 0, true },
        { 30, "时空矩形", 2, 2,         inside, inside, none, inside, inside, bar,      allInside, draw::timeSpace, nullptr, nullptr, 0, true },
        { 31, "箱体线", 2, 2,           inside, inside, none, inside, inside, bar,      allInside, draw::box, fitHeight, nullptr, 0, true },
        { 32, "三角形", 3, 3,           bar, price, raw, price, price, bar,             freely, draw::triangle, nullptr, nullptr, 0, true },
        { 33, "平行四边形", 3, 3,       bar, price, raw, price, price, bar,             freely, draw::parallelogram, nullptr, nullptr, 0, true },
        { 34, "文字标注", 2, 2,         price, raw, none, price, price, bar,            Tool::onlyLast, nullptr, nullptr, nullptr, 0, true },
        { 35, "上涨标记", 1, 1,         bar, none, none, none, none, bar,               freely, draw::riseMark, nullptr, nullptr, red },
        { 36, "下跌标记", 1, 1,         bar, none, none, none, none, bar,               freely, draw::fallMark, nullptr, nullptr, red },
        { 37, "等周期线", 2, 2,         bar, bar, none, bar, bar, bar,                  freely, draw::equalPeriods, nullptr, nullptr, 0, true },
        { 38, "斐波那契周期线", 2, 2,   bar, bar, none, bar, bar, bar,                  freely, draw::fibonacciPeriods, nullptr, nullptr, 0, true },
        { 39, "自由斐氏线", 3, 3,       bar, bar, bar, bar, bar, bar,                   freely, draw::freeFibonacci, nullptr, nullptr, 0, true },
        { 40, "斐波纳契时间", 2, 2,     bar, bar, none, bar, bar, bar,                  freely, draw::fibonacciTime, nullptr, nullptr, 0, true },
        { 41, "自由周期", 1, 1,         bar, bar, none, bar, bar, bar,                  freely, draw::freePeriod, nullptr, nullptr, 0, true },
        { 42, "时间尺", 2, 2,           bar, bar, none, bar, bar, bar,                  freely, draw::timeRuler, samePrice, nullptr, 0, true },
        { 43, "周期尺", 3, 3,           bar, bar, bar, bar, bar, bar,                   freely, draw::periodRuler, nullptr, nullptr, 0, true },
        { 44, "对称线", 2, 2,           bar, bar, none, bar, bar, bar,                  freely, draw::symmetric, nullptr, nullptr, 0, true },
        { 45, "对称角度线", 2, 2,       bar, bar, none, bar, bar, bar,                  freely, draw::symmetricAngle, nullptr, nullptr, 0, true },
        { 52, "线性回归线", 2, 2,       inside, newest, none, newest, newest, bar,      allInside, draw::regression, fitToBars, nullptr, yellow },
        { 53, "线性回归带", 2, 2,       inside, newest, none, newest, newest, bar,      allInside, draw::band, fitToBars, nullptr, yellow },
        { 54, "回归通道", 2, 2,         inside, newest, none, newest, newest, bar,      allInside, draw::regressionChannel, fitToBars, nullptr, yellow },
        { 55, "标准差通道", 2, 2,       inside, newest, none, newest, newest, bar,      allInside, draw::deviation, fitToBars, nullptr, yellow },
        { 56, "向上通道", 2, 2,         price, inside, none, price, inside, price,      leftInside, draw::rising, nullptr, nullptr, yellow },
        { 57, "向下通道", 2, 2,         price, inside, none, price, inside, price,      leftInside, draw::falling, nullptr, nullptr, yellow },
        { 58, "三浪线", 2, 4,           bar, price, none, price, price, bar,            freely, draw::polyline, nullptr, addThreeWaves },
        { 59, "五浪线", 2, 6,           bar, price, none, price, price, bar,            freely, draw::polyline, nullptr, addFiveWaves },
        { 60, "八浪线", 2, 9,           bar, price, none, price, price, bar,            freely, draw::polyline, nullptr, addEightWaves },
        { 61, "头肩底", 2, 7,           bar, price, none, price, price, bar,            freely, draw::polyline, nullptr, addHeadAndShoulders },
        { 62, "M头W底", 2, 5,           bar, price, none, price, price, bar,            freely, draw::polyline, nullptr, addDoubleTop },
        { 63, "江恩角度线", 2, 2,       bar, inside, none, bar, inside, bar,            mouseInside, draw::gannFan, nullptr, nullptr, 0, true },
        { 64, "江恩箱", 2, 2,           bar, inside, none, bar, inside, bar,            mouseInside, draw::gannBox, nullptr, nullptr, 0, true },
        { 65, "速阻线", 2, 2,           bar, inside, none, bar, inside, bar,            mouseInside, draw::speedLines, nullptr, nullptr, 0, true },
        { 66, "安德鲁音叉线", 3, 3,     bar, bar, bar, bar, bar, bar,                   freely, draw::fork },
        { 67, "多通道线", 3, 3,         bar, bar, bar, bar, bar, bar,                   freely, draw::quarters },
        { 68, "栅形线", 3, 3,           bar, bar, bar, bar, bar, bar,                   freely, draw::fence },
        { 69, "江恩网络", 2, 2,         bar, bar, none, price, bar, bar,                freely, draw::gannGrid } };
    return tools;
}

const Tool* findTool (int id)
{
    const auto& tools = getTools();
    const auto found = std::find_if (tools.begin(), tools.end(), [id] (const Tool& tool) { return tool.id == id; });
    return found != tools.end() ? &*found : nullptr;
}
