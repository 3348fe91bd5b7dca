#include "frame/CBuryPopupMenu.h"

juce::String CBuryPopupMenu::ownerTextOf (const BaseComponent& panel, const juce::String& title)
{
    for (auto& [part, text] : { std::pair ("MinuteView", L"分时"), std::pair ("KChart", L"K线") })
        if (panel.getComponentName().contains (part))
            return text;

    if (const auto tab = panel.getCurrentTabName(); tab.isNotEmpty())
        return tab;

    const auto* around = panel.findParentComponentOfClass<BaseComponent>();
    return title.isNotEmpty() || around == nullptr ? title : around->getCurrentTabName();
}

juce::ValueTree CBuryPopupMenu::recordOf (const juce::PopupMenu& menu, const juce::String& owner)
{
    juce::ValueTree record ("CBuryPopupMenu");
    if (owner.isNotEmpty())
        record.setProperty ("text", owner, nullptr);

    for (juce::PopupMenu::MenuItemIterator items (menu); items.next();)
    {
        const auto& item = items.getItem();
        juce::ValueTree child ("child");

        if (item.subMenu != nullptr)
            child = recordOf (*item.subMenu, {});

        child.setProperty ("id", item.subMenu != nullptr ? 0 : item.itemID, nullptr);
        child.setProperty ("text", item.text, nullptr);
        record.appendChild (child, nullptr);
    }

    return record;
}

juce::String CBuryPopupMenu::findPath (const juce::ValueTree& record, int itemId)
{
    for (const auto& child : record)
    {
        const auto text = child["text"].toString();
        if (int (child["id"]) == itemId)
            return text;
        if (const auto path = findPath (child, itemId); path.isNotEmpty())
            return text.isEmpty() ? path : text + "-" + path;
    }

    return {};
}

void CBuryPopupMenu::report (const juce::ValueTree& record, int itemId)
{
    if (itemId != 0 && recordPick)
        recordPick (findPath (record, itemId), record["text"].toString());
}

int CBuryPopupMenu::show (int itemToWatch, int minimumWidth, int maximumColumns, int itemHeight, juce::ModalComponentManager::Callback* callback)
{
    const auto record = recordOf (*this, ownerText);
    const int picked = juce::PopupMenu::show (itemToWatch, minimumWidth, maximumColumns, itemHeight, callback);
    report (record, picked);
    return picked;
}

void CBuryPopupMenu::showMenuAsync (const juce::PopupMenu::Options& options, std::function<void (int)> chosen)
{
    juce::PopupMenu::showMenuAsync (options, [record = recordOf (*this, ownerText), chosen = std::move (chosen)] (int picked)
    {
        if (chosen)
            chosen (picked);
        report (record, picked);
    });
}
