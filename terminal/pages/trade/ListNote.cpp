#include "pages/trade/ListNote.h"

#include "pages/trade/TradeRows.h"
#include "sys/Clock.h"

static constexpr int noteHeight = 26;

ListNote::ListNote (CTradeData::Lists l, std::function<void()> changed, bool elsewhere) : lists (std::move (l)), isElsewhere (elsewhere)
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

bool ListNote::shows (std::initializer_list<qntd::ErrorSourceType> types) const
{
    return std::ranges::find_first_of (lists, types) != lists.end();
}

juce::String ListNote::underWay (const CTradeData& session) const
{
    return session.isOrderUnderWay() && shows ({ qntd::Order })           ? L"委托处理中…"
         : session.isCancelUnderWay() && shows ({ qntd::Order })          ? L"撤单处理中…"
         : session.isTransferUnderWay() && shows ({ qntd::BankTransLog }) ? L"转账处理中…" : juce::String();
}

// Also beside the forms: there he would buy, or transfer, again.
juce::String ListNote::missing (const CTradeData& session) const
{
    const auto timeOf = [] (const auto& one) { return juce::Time (one.since * 1000).formatted ("%H:%M "); };
    const auto& orders = session.getMissingOrders();
    const auto& transfers = session.getMissingTransfers();
    if (! orders.empty() && shows ({ qntd::Order, qntd::Position }))
        return timeOf (orders.back()) + trade::orderText (orders.back()).trimEnd().replaceCharacter ('\n', ' ') + L"：结果未知，券商可能稍后才接受，请勿重复委托";
    if (! transfers.empty() && shows ({ qntd::BankTransLog, qntd::Fund }))
        return timeOf (transfers.back()) + trade::transferText (transfers.back()) + L"：结果未知，券商可能稍后才接受，请勿重复转账";
    return {};
}

juce::String ListNote::getText() const
{
    const auto* session = CTradeData::getInstance();
    if (session == nullptr) return {};
    if (session->isLocked()) return L"交易界面已锁定，解锁后显示";
    if (const auto text = underWay (*session); text.isNotEmpty()) return text;
    const auto since = session->outdatedSince (lists);
    if (! since) return missing (*session);
    if (*since == 0) return juce::String (L"未能从交易服务器取得数据") + (isElsewhere ? L"" : L"，请点击“刷新”重试");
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
