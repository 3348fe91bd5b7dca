#include "pages/trade/TradeMenu.h"

#include "pages/trade/TradeStyle.h"
#include "widgets/buttons/KeyFocus.h"
#include "widgets/looks/CImageMgr.h"

static constexpr int menuTitleHeight = 36, entryHeight = 24, groupGap = 8, radioGroup = 10001;

struct GroupText { const wchar_t* title; pictures::Id picture; std::vector<std::pair<TradeItem, const wchar_t*>> entries; };
static const GroupText texts[] {
    { L"交易", pictures::operateTrade, { { TradeItem::buy, L"买入" }, { TradeItem::sell, L"卖出" }, { TradeItem::cancel, L"撤单" } } },
    { L"查询", pictures::operateQuery, { { TradeItem::positions, L"持仓股份" }, { TradeItem::orders, L"当日委托" }, { TradeItem::matches, L"当日成交" },
                      { TradeItem::pastOrders, L"历史委托" }, { TradeItem::pastMatches, L"历史成交" } } },
    { L"银证业务", pictures::operateBank, { { TradeItem::transfer, L"银证转账" }, { TradeItem::transferLog, L"转账流水" } } } };

TradeMenu::TradeMenu (bool withBank)
{
    for (const auto& text : texts)
    {
        if (text.entries.front().first == TradeItem::transfer && ! withBank) continue;
        auto& group = *groups.emplace_back (std::make_unique<Group>());
        group.title = text.title;
        std::vector<juce::Image> pictures;
        CImageMgr::getInstance()->getImages (text.picture, pictures);
        if (! pictures.empty()) group.picture = pictures.front();
        for (const auto& [item, name] : text.entries)
        {
            auto& button = *group.entries.emplace_back (item, std::make_unique<COperateBtn> (name)).second;
            button.setMouseClickGrabsKeyboardFocus (false);     // keys belong to the page
            button.onClick = [this, chosen = item]
            {
                select (chosen);
                if (onChosen) onChosen (chosen);
            };
            group.addAndMakeVisible (button);
        }
        addAndMakeVisible (group);
    }
    setSize (width, getNeededHeight());
}

void TradeMenu::select (TradeItem chosen)
{
    const bool hasKeys = hasKeyboardFocus (true);
    for (const auto& group : groups)
        for (const auto& [item, button] : group->entries)
        {
            button->setToggleState (item == chosen, juce::dontSendNotification);
            button->setWantsKeyboardFocus (item == chosen);     // Tab comes by the menu once
        }
    if (hasKeys) takeFocus();                                   // Return would choose the page before
}

std::vector<COperateBtn*> TradeMenu::getEntries() const
{
    std::vector<COperateBtn*> entries;
    for (const auto& group : groups)
        for (const auto& [item, button] : group->entries) entries.push_back (button.get());
    return entries;
}

void TradeMenu::takeFocus()
{
    for (auto* entry : getEntries())
        if (entry->getToggleState()) entry->grabKeyboardFocus();
}

bool TradeMenu::keyPressed (const juce::KeyPress& key)
{
    const int step = key == juce::KeyPress::downKey ? 1 : key == juce::KeyPress::upKey ? -1 : 0;
    const auto entries = getEntries();
    const auto now = std::ranges::find_if (entries, [] (auto* entry) { return entry->hasKeyboardFocus (false); });
    if (step == 0 || now == entries.end()) return false;
    auto* next = entries[std::size_t (juce::jlimit (0, int (entries.size()) - 1, int (now - entries.begin()) + step))];
    next->setWantsKeyboardFocus (true);
    next->grabKeyboardFocus();
    for (auto* entry : entries) entry->setWantsKeyboardFocus (entry == next);
    bringIntoView (*next);
    return true;
}

int TradeMenu::getNeededHeight() const
{
    int height = 0;
    for (const auto& group : groups) height += menuTitleHeight + entryHeight * int (group->entries.size()) + groupGap;
    return height;
}

void TradeMenu::resized()
{
    auto area = getLocalBounds();
    for (const auto& group : groups)
    {
        group->setBounds (area.removeFromTop (menuTitleHeight + entryHeight * int (group->entries.size()) + groupGap).withWidth (width));
        int y = menuTitleHeight;
        for (const auto& [item, button] : group->entries)
        {
            button->setBounds (0, y, width, entryHeight);
            y += entryHeight;
        }
    }
}

void TradeMenu::paint (juce::Graphics& g)
{
    g.fillAll (trade::ground);
    g.setColour (trade::line);
    for (std::size_t i = 1; i < groups.size(); ++i)
        g.fillRect (0, groups[i]->getY(), getWidth(), 1);
}

void TradeMenu::Group::paint (juce::Graphics& g)
{
    const auto scale = getUiScale();
    if (picture.isValid())
        g.drawImage (picture, juce::Rectangle<double> (16, 10, picture.getWidth() / scale, picture.getHeight() / scale).toFloat());
    g.setColour (trade::text);
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (title, 44, 10, getWidth() - 44, 20, juce::Justification::centredLeft, true);
}
