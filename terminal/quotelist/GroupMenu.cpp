/*
 * Builds sub-menus of the user's stock groups and remembers which name each item id stands for. A
 * chosen id is turned back into a name from that map.
 */
#include "quotelist/GroupMenu.h"

#include <algorithm>

#include "data/mystock/my_stock_interface_mgr.h"
#include "widgets/buttons/MenuItem.h"

void GroupMenu::addTo (juce::PopupMenu& menu, const juce::String& title, const juce::String& key, int firstId,
                       const juce::StringArray& codes, bool removes)
{
    juce::PopupMenu groups;
    for (auto& group : my_stock_interface_mgr::getInstance()->getGroups())
    {
        // Membership is looked at for a single code only; with several codes, or none, every group
        // is offered.
        const auto holds = codes.size() == 1
                           && std::find (group.codes.begin(), group.codes.end(), codes[0]) != group.codes.end();
        if (codes.size() == 1 && holds != removes)
            continue;
        // Skipped groups leave no gap: with firstId 200 and the second of three groups skipped,
        // the ids are 200 and 201. The id ranges of two calls must not overlap, as they share the
        // map.
        const auto id = firstId + groups.getNumItems();
        groups.addItem (id, group.name);
        names[id] = group.name;
    }
    if (groups.getNumItems() > 0)
        addSubMenu (menu, title, groups, key);
}

juce::String GroupMenu::groupOf (int itemId) const
{
    const auto found = names.find (itemId);
    return found == names.end() ? juce::String() : found->second;
}
