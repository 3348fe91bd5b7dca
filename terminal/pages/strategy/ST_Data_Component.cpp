/*
 * Turns the texts of one trade into cards with a caption, a formatted value and a colour. The
 * table of figures ties each caption to a member and a format, and its order is the order of the
 * cards. setData keeps a copy, refresh rebuilds the cards from it, and resized measures them and
 * tells the owner when the height of the content has changed.
 */
#include "pages/strategy/ST_Data_Component.h"

#include "data/strategy/StrategyFigures.h"
#include "widgets/looks/Fonts.h"

namespace {

// The signed forms are coloured by rise or fall; the others stay neutral.
enum Form { share, signedShare, money, signedMoney, plain };

const struct { const wchar_t* name; juce::String tradeGaiKuang::* field; Form form; } figures[] {
    { L"累计收益率",    &tradeGaiKuang::strategyTotalReturnRate, signedShare },
    { L"基准收益率",    &tradeGaiKuang::benchmarkReturnRate,     signedShare },
    { L"今日收益率",    &tradeGaiKuang::todayReturnRate,         signedShare },
    { L"浮动盈亏",      &tradeGaiKuang::floatProfit,             signedMoney },
    { L"最大回撤",      &tradeGaiKuang::maxDrawdown,             share },
    { L"持仓资金(元)",  &tradeGaiKuang::positionValue,           money },
    { L"交易胜率",      &tradeGaiKuang::winRate,                 share },
    { L"夏普比率",      &tradeGaiKuang::sharpeRatio,             plain } };

// The figures come as texts, shares in percent.
NameValueItem cardOf (const wchar_t* name, const juce::String& text, Form form)
{
    const juce::Colour neutral (0xffffffff);

    // Caught before the conversion, which would turn a missing figure into 0.
    if (text.isEmpty() || text == "--")
        return { neutral, "--", name };

    const double value = text.getDoubleValue();
    const bool isSigned = form == signedShare || form == signedMoney;
    // The two flags ask for a share or for money; plain sets neither.
    const auto shown = formatStrategyValue (value, form == share || form == signedShare, form == money || form == signedMoney);
    // A value of -1.5 gets the falling colour as signedShare but stays white as share; 0 is white
    // in both.
    return { isSigned && value != 0 ? juce::Colour (value > 0 ? risingFigure : fallingFigure) : neutral, shown, name };
}

}

std::shared_ptr<NameValueComponent> ST_Data_Component::Cards::makeCard()
{
    auto card = NameValueCards::makeCard();
    card->setInset (0, 28);
    card->setJustification (juce::Justification::centred);
    return card;
}

ST_Data_Component::ST_Data_Component (const juce::String&, const juce::String&, PageState)
    : BaseComponent ("ST_Data_Component", {}),
      infoIcon (pictures::infoTip, L"今日收益率：当前运行策略今日收益之和/上个交易日总资产（交易日8:30前，展示上个交易日数据，8:30~9:15无数据，9:15以后展示当日数据）\n\n"
                     L"交易数据为模拟结果，已计入模拟交易费用，与账户实际持仓无关")
{
    infoIcon.setDarkTip (410);
    infoIcon.setNoShift();                                      // this column is narrower than the text
    cards.setColour (NameValueCards::backgroundColourId, juce::Colours::black);
    cards.setColour (NameValueCards::cardColourId, juce::Colour (0xff121417));
    // Cards that change their height need new bounds, and the owner has to hear of it; resized
    // does both.
    cards.onHeightChanged = [this] { resized(); };
    addAndMakeVisible (infoIcon);
    addAndMakeVisible (cards);
    refresh();
}

void ST_Data_Component::setData (const tradeGaiKuang& all)
{
    data = all;
    refresh();
}

void ST_Data_Component::refresh()
{
    std::vector<NameValueItem> items;

    for (auto& [name, field, form] : figures)
        items.push_back (cardOf (name, data.*field, form));

    cards.setItems (items);
    resized();
}

void ST_Data_Component::paint (juce::Graphics& g)
{
    BaseComponent::paint (g);
    g.setColour (juce::Colours::white);
    g.setFont (makeYaHeiFont (19.0f, juce::Font::bold));
    g.drawText (juce::String (L"交易概况"), 20, 12, getWidth(), 24, juce::Justification::centredLeft);
}

void ST_Data_Component::resized()
{
    // Measured from the width hint, not from the present width, less 20 on each side.
    const int width = widthHint - 40;
    const int iconSize = infoIcon.getNormalImage().getWidth();
    infoIcon.setBounds (104, 17, iconSize, iconSize);
    // Two columns with 10 between them: a width of 410 gives cards of 200.
    cards.setCardWidth ((width - 10) / 2);
    const int height = cards.layoutForWidth (width);
    cards.setBounds (20, 61, width, height);

    // The new bottom is stored before the call and reported only if it differs. An owner that
    // answers by resizing this component therefore does not start an endless round.
    if (std::exchange (contentHeight, cards.getBottom()) != cards.getBottom() && callbackA)
        callbackA();
}
