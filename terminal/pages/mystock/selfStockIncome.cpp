#include "pages/mystock/selfStockIncome.h"

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

static const juce::Colour red (0xffff0000), green (0xff00cc66);
using Where = juce::Justification;

static juce::String percent (double value)       { return juce::String (value, 2) + "%"; }
static juce::String day (const juce::String& date)                  { return date.upToFirstOccurrenceOf (" ", false, false); }

selfStockIncome::selfStockIncome (const juce::String& code) : data (code, [this] { repaint(); })
{
    setSize (480, 373);
}

bool selfStockIncome::isCounted() const
{
    return ! data.stock.isIndex() && ! data.stock.checkType (v1::objBShare);
}

void selfStockIncome::paint (juce::Graphics& g)
{
    auto area = getLocalBounds();
    g.fillAll (juce::Colours::white);
    paintTop (g, area.removeFromTop (160));
    g.setColour (juce::Colours::black.withAlpha (0.1f));
    g.fillRect (area);
    area.reduce (0, 10);
    paintStage (g, area.removeFromTop ((area.getHeight() - 5) / 2), true);
    area.removeFromTop (5);
    paintStage (g, area, false);
}

void selfStockIncome::paintTop (juce::Graphics& g, juce::Rectangle<int> area) const
{
    const auto font = makeYaHeiFont (18.0f);
    const auto blank = [] (int count) { return juce::String::repeatedString (" ", count); };
    const auto from = data.firstDate.isEmpty() ? blank (20) : day (data.firstDate), to = data.latestDate.isEmpty() ? blank (10) : day (data.latestDate);
    g.setFont (font);
    g.setColour (juce::Colours::black);
    g.drawText (juce::String (L"起止时间: ") + from + juce::String (L" 至 ") + to, 29, 10, getWidth(), 22, Where::centredLeft);
    g.drawText (juce::String (L"统计交易天数: ") + juce::String (data.days) + juce::String (L"天"), 0, 10, getWidth() - 33, 22, Where::centredRight);

    juce::AttributedString line;
    const auto name = juce::String::fromUTF8 (data.stock.name.c_str()), number = juce::String::fromUTF8 (data.stock.shortCode.c_str());
    line.append (L"使用星衡特色指标 ", font, juce::Colours::black);
    line.append (L"蓝粉彩带", font, red);
    line.append (L",对股票 ", font, juce::Colours::black);
    line.append (number.isEmpty() ? blank (27) : name + "(" + number + ")", font, red);
    line.append (L" 进行涨跌统计", font, juce::Colours::black);
    line.setWordWrap (juce::AttributedString::none);
    line.draw (g, juce::Rectangle<int> (29, 34, getWidth() - 29, 24).toFloat());

    const auto faint = juce::Colours::black.withAlpha (0.4f);
    g.setFont (makeYaHeiFont (16.0f));
    g.setColour (faint);
    g.drawText (juce::String (L"注 : 按除权价格计算"), area.removeFromBottom (30).withTrimmedRight (25), Where::centredRight);
    const auto caption = area.removeFromBottom (16);
    auto figure = area.removeFromBottom (60);
    if (! isCounted())
    {
        g.drawText (juce::String (data.stock.isIndex() ? L"不适用于指数" : L"不适用于B股"), figure.removeFromBottom (18), Where::centred);
        return;
    }
    g.setColour (juce::Colours::black);
    g.drawText (juce::String (L"累计涨幅"), caption, Where::centred);
    g.setColour (data.totalEarning > 0 ? red : green);
    g.setFont (makeYaHeiFont (48.0f));
    g.drawText (percent (data.totalEarning), figure, Where::centred);
}

void selfStockIncome::paintStage (juce::Graphics& g, juce::Rectangle<int> area, bool rising) const
{
    const auto& stage = rising ? data.rising : data.falling;
    area.reduce (21, 0);
    const auto half = [] (juce::Rectangle<int> r, bool left)
    {
        juce::Path path;
        path.addRoundedRectangle (float (r.getX()), float (r.getY()), float (r.getWidth()), float (r.getHeight()), 10.0f, 10.0f, left, ! left, left, ! left);
        return path;
    };

    const auto column = area.getWidth() / 5;
    const auto header = area.removeFromLeft (column);
    g.setColour (rising ? red : green);
    g.fillPath (half (header, true));
    g.setColour (juce::Colours::white);
    g.fillPath (half (area, false));

    std::vector<juce::Image> pictures;
    if (CImageMgr::getInstance()->getImages (rising ? pictures::stageUp : pictures::stageDown, pictures))
        g.drawImageAt (pictures[0], header.getCentreX() - pictures[0].getWidth() / 2, header.getY() + 50 - pictures[0].getHeight());
    g.setFont (makeYaHeiFont (18.0f));
    g.drawText (juce::String (rising ? L"上升阶段" : L"下降阶段"), header.withTrimmedTop (50), Where::centred);

    const std::pair<const wchar_t*, juce::String> figures[] = {
        { rising ? L"出击次数" : L"避险次数", juce::String (stage.times) },
        { rising ? L"成功率1" : L"成功率2", percent (stage.successRate.getDoubleValue()) },
        { rising ? L"单次最大涨幅" : L"单次最大避险", percent (stage.largest) },
        { rising ? L"平均涨幅" : L"平均避险", percent (stage.average) } };
    for (auto& [label, value] : figures)
    {
        auto cell = area.removeFromLeft (column);
        g.setColour (juce::Colours::black);
        g.setFont (makeYaHeiFont (24.0f));
        g.drawText (isCounted() ? value : juce::String (L"一"), cell.removeFromTop (52), Where::centred);
        g.setColour (juce::Colours::black.withAlpha (0.6f));
        g.setFont (makeYaHeiFont (textWidth (makeYaHeiFont (18.0f), label) > column ? 14.0f : 18.0f));
        g.drawText (juce::String (label), cell, Where::centred, false);
    }
}

void showSelfStockIncomeDialog (const juce::String& code)
{
    selfStockIncome content (code);
    showComponentDialog (content, L"历史涨跌统计");
}
