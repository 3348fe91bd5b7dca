#pragma once

// The dialog "通讯站点设置": which sites there are, how fast they answer, which ones to use. Message thread.

#include <memory>

#include "frame/bars/sidebar/SidebarComponent.h"
#include "pages/settings/SiteSelectorComponent.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/buttons/CToggleButton.h"

class StationSetting : public juce::Component,
                       public juce::Button::Listener
{
public:
    enum Tab { tradeTab, quoteTab };

    static int showDialog (int tabIndex);               // waits until it is closed

    explicit StationSetting (int tabIndex);
    ~StationSetting() override;

    int getCurrentType() const;                         // SiteData::SiteType; 0: no tab
    SiteSelectorComponent* getSelector()                { return selector.get(); }

    void paint (juce::Graphics&) override;
    void resized() override;
    void buttonClicked (juce::Button*) override;
    bool keyPressed (const juce::KeyPress&) override;

private:
    void refresh();
    void showMode();
    void showTime();

    const bool wasAutomatic;                            // before the user came
    bool isApplied = false;
    int listenerId = -1;
    CSideBarComponentVertical sideBar;
    std::unique_ptr<SiteSelectorComponent> selector;
    std::shared_ptr<CToggleButton> autoButton;
    juce::ImageButton refreshButton;
    juce::Label refreshLabel, modeLabel;
    juce::ImageComponent modeIcon;
    CHvButton cancelButton, applyButton;
};
