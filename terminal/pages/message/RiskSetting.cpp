/*
 * Puts a side bar next to one page and swaps the page by the id of the selected item. Selecting
 * builds a new page in onSideBarSelected, so nothing of a page's state survives a change of item.
 */
#include "pages/message/RiskSetting.h"

#include "pages/message/ComplianceRestrictionsPage.h"
#include "pages/message/TradeReport.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Palette.h"

static constexpr int sideBarWidth = 114;

RiskSetting::RiskSetting()
{
    sideBar.fontHeight = 18.0f;
    sideBar.textInset = 8;
    for (const auto& [id, colour] : { std::pair (colours::sideBar, 0xffffffff), std::pair (colours::sideBarText, palette::blue), std::pair (colours::sideBarTextOver, palette::blue),
                                      std::pair (colours::sideBarSubText, 0xff555555), std::pair (colours::sideBarLine, 0xffffffff), std::pair (colours::sideBarItemOn, 0xffe7effd) })
        sideBar.setColour (id, juce::Colour (colour));
    sideBar.setItems ({ { "1", L"程序化交易报备", {}, {}, 0, {} }, { "2", L"合规限制", {}, {}, 0, {} } });
    sideBar.onSelected = [this] (const SidebarItem&, const juce::String& id) { return onSideBarSelected (id); };
    addAndMakeVisible (sideBar);
    setSize (500, 510);
    sideBar.selectItem (0, false);
}

bool RiskSetting::onSideBarSelected (const juce::String& id)
{
    if (id == "1")
        page = std::make_unique<TradeReport>();
    else if (id == "2")
        page = std::make_unique<ComplianceRestrictionsPage>();
    // The assignment above has destroyed the former page, which thereby left this component; an
    // unknown id keeps the page that was there.
    if (page != nullptr)
        addAndMakeVisible (*page);
    // A new page has no bounds yet, and setSize in the constructor may have run before it existed.
    resized();
    return true;
}

void RiskSetting::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colour (0xffdddddd));
    g.fillRect (sideBarWidth, 0, 1, getHeight());
}

void RiskSetting::resized()
{
    auto area = getLocalBounds();
    sideBar.setBounds (area.removeFromLeft (sideBarWidth).withTrimmedTop (3));
    // Leaves free the pixel column where paint draws the dividing line: at a width of 500 the line
    // is at x 114 and the page takes the 385 from 115 on.
    if (page != nullptr)
        page->setBounds (area.withTrimmedLeft (1));
}

int showRiskSettingDialog()
{
    // Declared before the dialog, which holds a pointer to it, and so destroyed after it.
    RiskSetting content;
    CQNCommonDialog dialog (L"合规风控", &content);
    return dialog.runModal();
}
