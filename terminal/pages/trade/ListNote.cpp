#include "pages/trade/ListNote.h"

#include "pages/trade/TradeRows.h"
#include "sys/Clock.h"

static constexpr int noteHeight = 26;

ListNote::ListNote (CTradeData::Lists l, std::function<void()> changed, bool isElsewhere) : lists (std::move (l))
{
    setInterceptsMouseClicks (false, false);
    auto* session = CTradeData::getInstance();
    if (session == nullptr) return;
    stateCallback = session->onStateChanged.add ([this, changed]
    {
        changed();
        repaint();
    });
    if (isElsewhere) accountCallback = session->onFundChanged.add (changed);
}

ListNote::~ListNote()
{
    auto* session = CTradeData::getInstance();
    if (session == nullptr) return;
    session->onStateChanged.remove (stateCallback);
    session->onFundChanged.remove (accountCallback);
}

// Also beside the order form: there he would buy again.
juce::String ListNote::missingOrder (const CTradeData& session) const
{
    const auto isShown = [this] (qntd::ErrorSourceType type) { return std::ranges::find (lists, type) != lists.end(); };
    if (session.getMissingOrders().empty() || ! (isShown (qntd::Order) || isShown (qntd::Position))) return {};
    return trade::orderText (session.getMissingOrders().back()).replaceCharacter ('\n', ' ') + L"：结果未知，券商可能稍后才接受，请勿重复委托";
}

juce::String ListNote::getText() const
{
    const auto* session = CTradeData::getInstance();
    if (session == nullptr) return {};
    if (session->isLocked()) return L"交易界面已锁定，解锁后显示";
    const auto since = session->outdatedSince (lists);
    if (! since) return missingOrder (*session);
    if (*since == 0) return L"未能从交易服务器取得数据";
    const juce::Time time (*since * 1000), now (sys::now() * 1000);
    const bool isToday = time.formatted ("%F") == now.formatted ("%F");
    return L"未能从交易服务器取得最新数据，以下是 " + time.formatted (isToday ? "%H:%M:%S" : "%m-%d %H:%M:%S") + L" 的数据";
}

juce::Rectangle<int> ListNote::takeRoom (juce::Rectangle<int> ofPage)
{
    setBounds (ofPage.removeFromTop (getText().isEmpty() ? 0 : noteHeight));
    return ofPage;
}

void ListNote::paint (juce::Graphics& g)
{
    g.setColour (trade::warning);
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (getText(), getLocalBounds().withTrimmedLeft (6), juce::Justification::centredLeft, true);
}
