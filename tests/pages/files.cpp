#include <gtest/gtest.h>

#include "Pages.h"
#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/PageServices.h"
#include "frame/bars/menu/MainMenuModel.h"
#include "frame/page/BaseContent.h"
#include "frame/page/ReadJson.h"
#include "sys/Files.h"

static void checkPanels (const juce::var& part, const juce::String& file)
{
    const auto name = part["CONTENTNAME"].toString();
    EXPECT_TRUE (name.isEmpty() || pageServices().panels.contains (panelTypeOf (name))) << name << " in " << file;
    for (auto* next : { "FIRSTCOMPONENT", "SECONDCOMPONENT" })
        if (part[next].isObject())
            checkPanels (part[next], file);
}

static void checkEntries (const std::vector<MenuItem>& entries)
{
    for (auto& entry : entries)
    {
        EXPECT_TRUE (entry.page.isEmpty() || sys::fs::exists (sys::programFile (("Page/" + entry.page).toStdString()))) << entry.page;
        checkEntries (entry.children);
    }
}

// Elsewhere a page without its panel is an empty area, and a line in a log that is off.
TEST (PageFiles, NamePanelsThatExistAndAreThereForEveryEntryOfTheMenu)
{
    installPages();
    const auto files = juce::File (sys::programFile ("Page").string()).findChildFiles (juce::File::findFiles, false, "*.json");
    EXPECT_FALSE (files.isEmpty());
    for (auto& file : files)
    {
        juce::var page;
        ASSERT_TRUE (readPageFile (file.getFileName(), page)) << file.getFileName();
        checkPanels (page, file.getFileName());
    }
    checkEntries (MainMenuModel::getInstance()->getItems());

    for (auto& [name, release] : pageServices().releases)
        release();
    my_stock_interface_mgr::releaseInstance();
    CUserMgr::releaseInstance();
}
