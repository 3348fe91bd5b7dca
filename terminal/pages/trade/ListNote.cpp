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
    juce::StringArray lines;
    const auto add = [&] (const auto& one, const juce::String& text, const wchar_t* warning)
    {
        lines.add (juce::Time (one.since * 1000).formatted ("%H:%M ") + text.trimEnd().replaceCharacter ('\n', ' ') + warning);
    };
    if (shows ({ qntd::Order, qntd::Position }))
        for (const auto& order : session.getMissingOrders()) add (order, trade::orderText (order), L"：结果未知，该委托仍可能被受理，请勿重复提交。");
    if (shows ({ qntd::BankTransLog, qntd::Fund }))
        for (const auto& transfer : session.getMissingTransfers()) add (transfer, trade::transferText (transfer), L"：结果未知，该转账仍可能被受理，请勿重复提交。");
    return lines.joinIntoString ("\n");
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
    setBounds (ofPage.removeFromTop (juce::StringArray::fromLines (getText()).size() * noteHeight));
    return ofPage;
}

void ListNote::paint (juce::Graphics& g)
{
    g.setColour (trade::warning);
    g.setFont (makeYaHeiFont (16.0f));
    auto area = getLocalBounds().withTrimmedLeft (6);
    for (const auto& line : juce::StringArray::fromLines (getText()))
        g.drawText (line, area.removeFromTop (noteHeight), juce::Justification::centredLeft, true);
}
