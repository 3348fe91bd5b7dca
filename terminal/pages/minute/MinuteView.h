#pragma once

// The minute chart: price and average of a live day, of up to five days or of one past day, with panes below. Made by the page
// engine, type "MinuteView". Without page properties it is the small chart of a stock with its volume, as others embed it:
// command 206 then shows a past day. Message thread.

#include <memory>
#include <vector>

#include "frame/page/BaseComponent.h"
#include "pages/minute/CallAuctionTitle.h"
#include "pages/minute/CrossStar.h"
#include "pages/minute/M_Title_Button.h"
#include "pages/minute/M_Title_Legend.h"
#include "pages/minute/MainBlock.h"
#include "pages/minute/MinuteTips.h"
#include "pages/minute/SecondBlock.h"
#include "quotelist/GroupMenu.h"
#include "quotelist/StockGroups.h"
#include "widgets/buttons/BtnContent.h"
#include "widgets/buttons/CTabBarVariants.h"
#include "widgets/curve/RestingMouse.h"

class MinuteView final : public BaseComponent,
                         private juce::AsyncUpdater,
                         private Min_Data::Listener,
                         private BtnContent::listener
{
public:
    MinuteView (const juce::String& componentName, const juce::String& secondName, const juce::StringArray& indicators = { "VOL" });
    ~MinuteView() override;

    void setCode (const juce::String&);
    void showHistory (const juce::String& code, std::int64_t day);
    void setDays (int);

    const Min_Data& getMinutes() const                           { return minutes; }
    MainBlock& getPriceBlock()                                   { return price; }

    void setPageProperties (const juce::var&) override;          // "isLite", "onlyIndexStock", "onlyMainChart", "defaultStock", "TabBarWithBorderLine", "place", "otherwise"
    void saveArchive() override;
    void takeText (const juce::String& code) override            { setCode (code); }
    juce::String getCurrentCode() override                       { return juce::String (minutes.getCode()); }
    juce::String getSecondaryText() override                     { return minutes.getName(); }

    void handleMessage (const juce::Message&) override;
    bool keyPressed (const juce::KeyPress&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;
    void paint (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override;

private:
    // MinuteView.cpp: what is shown
    void minDataChanged (std::int64_t since) override;
    void noMinData() override;
    void instrumentChanged();
    void makeFullChart (const juce::var& entry);
    void restoreSettings (const juce::var& entry);
    void selectIndicator (const juce::String& name);
    void buttonClicked (const juce::String& name) override;      // of the strip with indicators
    void setAuctionMode (int);
    void updateInMyStocks();
    juce::String stockBeside (const juce::String& chosen) const;
    void linkOthers();
    void layOutBlocks (juce::Rectangle<int>);
    void placeAuctionTitle();
    void placeTips();

    // MinuteViewInput.cpp: what the user does
    void setCrossMode (bool);
    void moveCross (bool left);
    void placeCross (const MinuteIndicatorMainView::Stop&);
    void followMouse (juce::Point<int>);
    void refreshCursor();                                        // minutes, scale or size have changed
    void handleAsyncUpdate() override;                           // the cross-hair has moved
    void hideCursorValues();
    void stepStock (int step);
    void openDetail (int part);

    // MinuteViewMenus.cpp
    void showMenu (juce::PopupMenu, juce::Rectangle<int> screenArea, std::function<void()> onClosed = {});
    void runCommand (int id);
    void showContextMenu();
    void showDaysMenu (CTabBarComponent&);
    void addOverlay();
    juce::PopupMenu makeDaysMenu() const;
    juce::PopupMenu makeAuctionMenu() const;
    juce::PopupMenu makeOverlayMenu() const;
    void showDaysInTabs();
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;

    Min_Data minutes { *this };                                  // first: the others read it
    XCoordinate timeAxis { minutes };
    MainBlock price { minutes, timeAxis };
    std::vector<std::unique_ptr<SecondBlock>> indicators;
    M_Title_Legend legend;
    CallAuctionTitle auctionTitle;
    CrossStar cross;
    juce::Label notice;
    juce::Point<int> cursorPlace;                                // of the mouse, while the labels follow it
    bool hasCursorValues = false, isOnMinute = false;            // chosen by keys, whatever the mouse does
    SafePointer<juce::Component> keysFrom;                       // had them when an arrow brought the cross-hair; Escape gives them back
    bool isLite = true;
    int place = 0;                                               // beside the page's main chart, which has place 0
    juce::String otherwise;                                      // shown there when the list ends before

    // Of the full chart only
    std::unique_ptr<MinuteTips> tips;
    std::unique_ptr<M_Title_Button> titleButtons;
    std::unique_ptr<BtnContent> indicatorButtons;
    std::unique_ptr<CTabBarWithBorderLine> periodTabs;
    std::unique_ptr<StockGroups> groups;
    GroupMenu groupMenu;
    RestingMouse mouse;
};
