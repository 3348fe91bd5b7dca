#include <gtest/gtest.h>

#include "frame/CBuryPopupMenu.h"

TEST (ContextMenu, NamesWhatWasPickedByTheWayToIt)
{
    CBuryPopupMenu groups, menu ("owner");
    groups.addItem (100, L"默认");
    menu.addItem (1, L"加入自选");
    menu.addSubMenu (L"删除自选", groups);

    const auto record = CBuryPopupMenu::recordOf (menu, "owner");
    EXPECT_EQ (CBuryPopupMenu::findPath (record, 1), juce::String (L"加入自选"));
    EXPECT_EQ (CBuryPopupMenu::findPath (record, 100), juce::String (L"删除自选-默认"));
    EXPECT_EQ (CBuryPopupMenu::findPath (record, 7), juce::String());
    EXPECT_EQ (record["text"].toString(), juce::String ("owner"));
}
