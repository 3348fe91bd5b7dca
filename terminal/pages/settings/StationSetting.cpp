/*
 * Runs the dialog in which the user looks at the sites and picks those to use. Choosing an entry
 * in the side bar builds a new SiteSelectorComponent for that type and has SiteData measure its
 * sites; the results come back through SiteData's listeners. The automatic switch changes SiteData
 * at once, while the dialog is still open. Applying makes the selection count and starts the trade
 * connection; closing in another way leaves it to the destructor to put the former mode back.
 */
#include "pages/settings/StationSetting.h"

#include "data/trade/CTradeData.h"
#include "sys/Clock.h"
#include "sys/Log.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

using juce::Colour;

int StationSetting::showDialog (int tabIndex)
{
    // The page lives on the stack for as long as the dialog runs; its destructor, on return,
    // undoes what was not applied.
    StationSetting page (tabIndex);
    return showComponentDialog (page, L"通讯站点设置");
}

static void setButtonColours (CHvButton& button, Colour background, Colour over, Colour text)
{
    button.setFont (makeYaHeiFont (16.0f));
    button.setCornerSize (3.0f);
    for (const auto& [id, colour] : { std::pair (colours::buttonBackground, background), std::pair (colours::buttonBackgroundOver, over),
                                      std::pair (colours::buttonBackgroundOn, background), std::pair (colours::buttonOutline, background),
                                      std::pair (colours::buttonOutlineOver, over), std::pair (colours::buttonText, text),
                                      std::pair (colours::buttonTextOver, text), std::pair (colours::buttonTextOn, text) })
        button.setColour (id, colour);
}

// The mode is read before the user can touch the switch, because the destructor needs it for
// comparison.
StationSetting::StationSetting (int tabIndex)
    : wasAutomatic (SiteData::getInstance()->isAutoSelect()), sideBar ({}, {}), cancelButton (juce::String (L"取消")), applyButton (juce::String (L"应用配置"))
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (pictures::stationChecked, images);
    // Fills up with null images, so that the three indices below exist even if fewer were loaded.
    images.resize (3);
    autoButton = makeCToggleButton (images[0], images[2], images[1], L"自动优选站点");
    autoButton->setFont (makeYaHeiFont (16.0f));
    autoButton->setColour (juce::ToggleButton::textColourId, Colour (0xff333333));
    autoButton->setToggleState (wasAutomatic, juce::dontSendNotification);

    ImageSetMgr::setButtonImages (&refreshButton, pictures::stationRefresh);
    ImageSetMgr::setImage (&modeIcon, pictures::stationAuto);
    refreshButton.onClick = [this] { refresh(); };
    refreshButton.setTitle (L"刷新");
    for (auto* label : { &refreshLabel, &modeLabel })
    {
        label->setFont (makeYaHeiFont (18.0f));
        label->setJustificationType (juce::Justification::centredLeft);
        label->setBorderSize ({});
    }
    refreshLabel.setColour (juce::Label::textColourId, Colour (0xffabaeb0));
    modeLabel.setColour (juce::Label::textColourId, Colour (0xff555555));
    modeLabel.setText (L"当前处于“自动优选”模式，系统已为您连接到延迟最低的交易站点。", juce::dontSendNotification);
    setButtonColours (cancelButton, Colour (0xffdddddd), Colour (0xffabaeb0), Colour (0xff333333));
    setButtonColours (applyButton, Colour (palette::blue), Colour (0xff3fa2ff), juce::Colours::white);

    sideBar.fontHeight = 18.0f;
    sideBar.textInset = 8;
    for (const auto& [id, colour] : { std::pair (colours::sideBar, 0xffffffffu), std::pair (colours::sideBarText, 0xffffffffu),
                                      std::pair (colours::sideBarTextOver, 0xff555555u), std::pair (colours::sideBarSubText, 0xff555555u),
                                      std::pair (colours::sideBarLine, 0xfff6f7f9u), std::pair (colours::sideBarItemOver, 0xfff6f7f9u),
                                      std::pair (colours::sideBarItemOn, palette::blue) })
        sideBar.setColour (id, Colour (colour));
    // The new selector is built before the old one is destroyed, and the old one leaves its parent
    // as it goes. getCurrentType asks the side bar, so the bar must already report the new id
    // here. resized gives the new component its place, and refresh starts a measurement.
    sideBar.onSelected = [this] (const SidebarItem&, const juce::String&)
    {
        selector = std::make_unique<SiteSelectorComponent> (getCurrentType());
        addAndMakeVisible (*selector);
        resized();
        refresh();
        return true;
    };
    sideBar.setItems ({ { "1", L"交易站点选择", {}, {}, 0, {} }, { "2", L"行情站点选择", {}, {}, 0, {} } });

    for (auto* child : std::initializer_list<juce::Component*> { &sideBar, autoButton.get(), &refreshButton, &refreshLabel, &modeIcon, &modeLabel,
                                                                 &cancelButton, &applyButton })
        addAndMakeVisible (*child);
    for (auto* button : std::initializer_list<juce::Button*> { autoButton.get(), &cancelButton, &applyButton })
        button->addListener (this);
    showMode();
    showTime();
    listenerId = SiteData::getInstance()->addListener ([this] (int event)            // also those that nobody here has asked for
    {
        if (event == SiteData::measured)
            showTime();
    });
    // The items and onSelected must be in place by now, as onSelected is what builds the selector.
    // Index 0 is tradeTab and the item with id "1".
    sideBar.selectItem (tabIndex, false);
    setWantsKeyboardFocus (true);
    setSize (900, 570);
}

// Translates the item ids given in the constructor. The two site types must not be 0, or refresh
// would take them for no tab.
int StationSetting::getCurrentType() const
{
    const auto id = sideBar.getCurrentId();
    return id == "1" ? SiteData::tradeSites : id == "2" ? SiteData::quoteSites : 0;
}

void StationSetting::refresh()
{
    if (const int type = getCurrentType())
        SiteData::getInstance()->probeSites (type);
}

void StationSetting::showTime()
{
    // The clock counts seconds and juce::Time takes milliseconds; the text is in the machine's
    // local time.
    refreshLabel.setText (L"上次刷新时间:" + juce::Time (sys::now() * 1000).formatted ("%H:%M:%S"), juce::dontSendNotification);
}

StationSetting::~StationSetting()
{
    auto& sites = *SiteData::getInstance();
    // Removed first, so that nothing setAutoSelect reports reaches this object while it is being
    // destroyed.
    sites.removeListener (listenerId);
    // The call is left out after applying, and when the mode was automatic and still is. If it was
    // manual and still is, the call is made all the same, because clicks may have moved the marks.
    if (! isApplied && ! (wasAutomatic && sites.isAutoSelect()))
        sites.setAutoSelect (wasAutomatic);             // the marks, too, are again those in effect
}

void StationSetting::showMode()
{
    modeIcon.setVisible (autoButton->getToggleState());
    modeLabel.setVisible (autoButton->getToggleState());
}

void StationSetting::buttonClicked (juce::Button* button)
{
    if (button == autoButton.get())
    {
        SiteData::getInstance()->setAutoSelect (autoButton->getToggleState());
        showMode();
        // The switch leaves the dialog open; the other two buttons go on to endDialog.
        return;
    }
    if (button == &applyButton)
    {
        // Tells the destructor to keep the new mode.
        isApplied = true;
        SiteData::getInstance()->applySelection();
        // The callback captures nothing, so it may run after the dialog is gone.
        if (auto* trade = CTradeData::getInstance())
            trade->start ([] (bool connected)
            {
                if (! connected)
                    sys::logError ("connect trade server");
            });
    }
    endDialog (*this, 0);
}

// Up and Down lead to the sites from wherever the keys are.
bool StationSetting::keyPressed (const juce::KeyPress& key)
{
    auto& sites = selector->getTable().getListBox();
    if (! key.isKeyCode (juce::KeyPress::upKey) && ! key.isKeyCode (juce::KeyPress::downKey))
        return false;
    // Focus moves to the list first, so further arrows go there directly; passing this key on lets
    // the first press count as well.
    sites.grabKeyboardFocus();
    return sites.keyPressed (key);
}

void StationSetting::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
}

void StationSetting::resized()
{
    // At 900 by 570 the margins leave 860 by 530; less head, gap and foot, the selector gets 860
    // by 408.
    auto area = getLocalBounds().reduced (20);
    auto head = area.removeFromTop (32);
    sideBar.setBounds (head.removeFromLeft (208));
    refreshButton.setBounds (head.removeFromRight (32));
    autoButton->setBounds (head.removeFromRight (130));
    area.removeFromTop (10);

    auto foot = area.removeFromBottom (80);
    // A resize may come before a tab has been chosen.
    if (selector != nullptr)
        selector->setBounds (area);
    // withWidth works on a copy, so foot keeps its full width for the buttons cut from its right.
    refreshLabel.setBounds (foot.withWidth (240).removeFromBottom (30));
    applyButton.setBounds (foot.removeFromRight (76).removeFromBottom (30));
    foot.removeFromRight (10);
    cancelButton.setBounds (foot.removeFromRight (76).removeFromBottom (30));

    modeIcon.setBounds (refreshLabel.getX(), refreshLabel.getY() - 30, 16, 16);
    // The 25 is the gap of 5 plus the margin of 20: with the icon ending at 36, the label runs
    // from 41 to 880.
    modeLabel.setBounds (modeIcon.getRight() + 5, modeIcon.getY() - 2, getWidth() - modeIcon.getRight() - 25, 20);
}
