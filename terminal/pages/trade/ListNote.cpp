#include "pages/trade/ListNote.h"

#include "pages/trade/TradeRows.h"
#include "sys/Clock.h"

static constexpr int lineHeight = 26, indent = 6, mostNamed = 2;
static constexpr int listHeight = 100;                          // its captions and two rows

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

// Also beside the forms: there he would buy, or transfer, again. A line each; of many one text for all, with those first that he gave last.
template <class Request>
static void addMissing (juce::StringArray& lines, const std::vector<Missing<Request>>& all, juce::String (*textOf) (const Request&), const juce::String& what)
{
    const juce::String warning (L"结果未知，仍可能被受理，请勿重复提交");
    juce::StringArray names;
    for (const auto& one : all)
        names.insert (0, juce::Time (one.since * 1000).formatted ("%H:%M ") + textOf (one).trimEnd().replaceCharacter ('\n', ' '));
    if (names.size() <= mostNamed)
    {
        for (const auto& name : names) lines.add (name + L"：" + warning);
        return;
    }
    for (auto& name : names) name = name.replaceCharacter (' ', 0xa0);      // lines are broken between them
    lines.add (juce::String (names.size()) + L"笔" + what + warning + L"： " + names.joinIntoString (juce::String (L"； ")));
}

juce::String ListNote::getText() const
{
    const auto* session = CTradeData::getInstance();
    if (session == nullptr) return {};
    if (session->isLocked()) return L"交易界面已锁定，解锁后显示";

    juce::StringArray lines, ofList;                            // what is said of the list shares a line: a low page has room for few
    if (shows ({ qntd::Order }) && session->isOrderUnderWay())           ofList.add (L"委托处理中…");
    if (shows ({ qntd::Order }) && session->isCancelUnderWay())          ofList.add (L"撤单处理中…");
    if (shows ({ qntd::BankTransLog }) && session->isTransferUnderWay()) ofList.add (L"转账处理中…");
    if (const auto since = session->outdatedSince (lists); since && *since == 0)
        ofList.add (juce::String (L"未能从交易服务器取得数据") + (isElsewhere ? L"" : L"，请点击“刷新”重试"));
    else if (since)
    {
        const juce::Time time (*since * 1000), now (sys::now() * 1000);
        const bool isToday = time.formatted ("%F") == now.formatted ("%F");
        ofList.add (L"未能从交易服务器取得最新数据，以上是 " + time.formatted (isToday ? "%H:%M:%S" : "%m-%d %H:%M:%S") + L" 的数据");
    }
    if (! ofList.isEmpty()) lines.add (ofList.joinIntoString ("  "));
    if (shows ({ qntd::Order, qntd::Position }))    addMissing (lines, session->getMissingOrders(), trade::orderText, L"委托");
    if (shows ({ qntd::BankTransLog, qntd::Fund })) addMissing (lines, session->getMissingTransfers(), trade::transferText, L"转账");
    return lines.joinIntoString ("\n");
}

static juce::TextLayout layOut (const juce::String& shown, int width)
{
    const auto font = makeYaHeiFont (16.0f);
    juce::AttributedString text;
    text.append (shown, font, trade::warning);
    text.setLineSpacing (float (lineHeight) - font.getHeight());
    juce::TextLayout layout;
    layout.createLayout (text, float (width - indent));
    return layout;
}

// All of it, but the list keeps half of the page, and two rows.
juce::Rectangle<int> ListNote::takeRoom (juce::Rectangle<int> ofPage)
{
    const int lines = getText().isEmpty() ? 0 : layOut (getText(), ofPage.getWidth()).getNumLines();
    const int most = (ofPage.getHeight() - juce::jmax (listHeight, ofPage.getHeight() / 2)) / lineHeight;
    setBounds (ofPage.removeFromBottom (juce::jmin (lines, juce::jmax (1, most)) * lineHeight));
    return ofPage;
}

void ListNote::paint (juce::Graphics& g)
{
    const auto text = getText();
    const int lines = juce::jmax (1, getHeight() / lineHeight);
    auto layout = layOut (text, getWidth());
    if (layout.getNumLines() > lines)
        for (int end = layout.getLine (lines - 1).stringRange.getEnd(); layout.getNumLines() > lines && end > 0; --end)
            layout = layOut (text.substring (0, end) + L"……", getWidth());
    layout.draw (g, getLocalBounds().withTrimmedLeft (indent).translated (0, 4).toFloat());
}
