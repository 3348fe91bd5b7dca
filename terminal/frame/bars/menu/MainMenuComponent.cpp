#include "frame/bars/menu/MainMenuComponent.h"

#include "data/account/CUserMgr.h"
#include "frame/PageServices.h"
#include "frame/bars/menu/MainMenuModel.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Open.h"
#include "widgets/looks/CImageMgr.h"

static constexpr int moduleGroup = 1;

MainMenuComponent::MainMenuComponent()
{
    const std::tuple<juce::ImageButton*, juce::String, pictures::Id> buttons[] = {
        { &logoButton, {}, pictures::logoSystemMenu }, { &userButton, {}, {} }, { &tradeButton, L"交易", pictures::mainMenuTrade }, { &systemButton, L"系统", pictures::mainMenuSystem },
        { &noticeButton, L"通知", pictures::mainMenuNotify }, { &settingsButton, L"设置", pictures::mainMenuSet }, { &minimiseButton, {}, pictures::systemMenuMinimize },
        { &maximiseButton, {}, pictures::systemMenuMaximizeReduce }, { &closeButton, {}, pictures::systemMenuClose } };

    for (auto& [button, text, imageId] : buttons)
        addButton (*button, text, imageId);

    setMouseClickGrabsKeyboardFocus (false);
    logoButton.setMouseCursor (juce::MouseCursor::PointingHandCursor);
    userButton.setMouseCursor (juce::MouseCursor::PointingHandCursor);
    setWantsKeyboardFocus (false);
    rebuildModuleButtons();
}

void MainMenuComponent::addButton (juce::ImageButton& button, const juce::String& text, pictures::Id imageId)
{
    button.setButtonText (text);
    button.setWantsKeyboardFocus (false);
    button.setMouseClickGrabsKeyboardFocus (false);             // whoever is typing has only looked at something else, or made room
    button.addListener (this);
    ImageSetMgr::setButtonImages (&button, imageId);
    addAndMakeVisible (button);
}

void MainMenuComponent::rebuildModuleButtons()
{
    moduleButtons.clear();

    for (auto& item : MainMenuModel::getInstance()->getItems())
    {
        auto* button = moduleButtons.add (new juce::ImageButton());
        addButton (*button, item.title, item.picture);
        button->setRadioGroupId (moduleGroup);
    }
}

void MainMenuComponent::refresh()
{
    juce::String selected;

    for (auto* button : moduleButtons)
        if (button->getToggleState())
            selected = button->getButtonText();

    rebuildModuleButtons();
    selectModule (selected);
    resized();
}

void MainMenuComponent::selectModule (const juce::String& title)
{
    auto* selected = moduleButtons.getFirst();

    for (auto* button : moduleButtons)
        if (button->getButtonText() == title)
            selected = button;

    if (selected != nullptr)
        selected->setToggleState (true, juce::dontSendNotification);
}

void MainMenuComponent::updateMaximiseButton (bool aboutToChange)
{
    if (auto* window = findParentComponentOfClass<juce::ResizableWindow>())
        ImageSetMgr::setButtonImages (&maximiseButton, window->isFullScreen() == aboutToChange ? pictures::systemMenuMaximize : pictures::systemMenuMaximizeReduce);
}

void MainMenuComponent::setUserName (juce::String name)
{
    auto* users = CUserMgr::getInstance();

    if (auto* current = users->getCurrentUser())
    {
        if (users->isVisitor() || name.isEmpty())
            name = juce::String::fromUTF8 (current->nickname.c_str());

        if (name.isEmpty())
            name = current->name;

        current->nickname = name.toStdString();
    }

    resized();
}

void MainMenuComponent::setUserPhoto (juce::String name)
{
    auto* current = CUserMgr::getInstance()->getCurrentUser();

    if (name.isEmpty() && current != nullptr)
        name = juce::String::fromUTF8 (current->avatar.c_str());

    if (name.isEmpty())
        name = "default";

    if (current != nullptr && loadHeadPortrait (name).isValid())
        current->avatar = name.toStdString();
}

//==============================================================================

void MainMenuComponent::buttonClicked (juce::Button* button)
{
    if (const auto index = moduleButtons.indexOf (static_cast<juce::ImageButton*> (button)); index >= 0)
    {
        static constexpr int commands[] = { 3, 5, 6 };
        button->setToggleState (true, juce::dontSendNotification);
        report (index < 3 ? commands[index] : int (otherModule), button);
    }
    else if (button == &systemButton)
        showSystemList();
    else if (button == &settingsButton)
        showSettingsList();
    else
        for (auto& [known, command] : { std::pair<juce::Button*, int> { &logoButton, logo }, { &userButton, user },
                                        { &tradeButton, trade }, { &noticeButton, notices }, { &minimiseButton, minimise },
                                        { &maximiseButton, maximise }, { &closeButton, close } })
            if (button == known)
            {
                report (command, button);
                return;
            }
}

void MainMenuComponent::report (int command, juce::Button* button)
{
    if (listener != nullptr)
        listener->menuCommand (command, button);
}

void MainMenuComponent::showList (juce::PopupMenu menu, juce::Button& button, int command, std::function<void (int)> choose)
{
    const auto corner = button.localPointToGlobal (button.getLocalBounds().getBottomLeft());
    juce::Component::SafePointer<MainMenuComponent> bar (this);

    menu.showMenuAsync (juce::PopupMenu::Options().withTargetScreenArea ({ corner.x, corner.y, 1, 1 }),
                        [bar, command, target = &button, choose] (int item)
    {
        choose (item);

        if (bar != nullptr)                     // the choice may have ended the program's window
            bar->report (command, target);
    });
}

// Where the desktop has no program for web pages, the terminal shows the page itself.
static void openHelp()
{
    if (! sys::openDocument (sys::programFile ("Page/html/help.html")))
        callService ("web dialog", pageServices().showWebDialog, "#localfile#/help.html", L"帮助文档");
}

void MainMenuComponent::showSystemList()
{
    const bool account = CUserMgr::getInstance()->isAccountUser();
    juce::PopupMenu menu;

    if (account)
        menu.addItem (1, L"查看协议");

    menu.addItem (2, L"帮助文档");

    if (account)
        menu.addItem (3, L"意见反馈");

    menu.addItem (5, L"检查更新");
    menu.addItem (4, L"关于");

    showList (menu, systemButton, system, [] (int item)
    {
        const auto& services = pageServices();

        switch (item)
        {
            case 1: callService ("agreements", services.showAgreements); break;
            case 2:
                openHelp();
                break;
            case 3: callService ("web dialog", services.showWebDialog, "#addr#/feedback", L"意见反馈"); break;
            case 4: callService ("about box", services.showAboutDialog); break;
            case 5: callService ("update check", services.requestUpgrade, true); break;
            default: break;
        }
    });
}

void MainMenuComponent::showSettingsList()
{
    juce::PopupMenu menu;
    menu.addItem (1, L"合规风控");
    menu.addItem (2, L"公式管理");

    showList (menu, settingsButton, settings, [] (int item)
    {
        if (item == 1)
            callService ("compliance dialog", pageServices().showRiskSettingDialog);
        else if (item == 2)
            callService ("formula manager", pageServices().showFormulaManager, nullptr);
    });
}

//==============================================================================

void MainMenuComponent::paint (juce::Graphics& g)
{
    g.fillAll (findColour (int (0xa1000200)));
    g.setColour (juce::Colours::black);
    g.fillRect (minimiseButton.getX() - 10, 5, 1, 18);
}

void MainMenuComponent::resized()
{
    auto area = getLocalBounds();
    const auto scale = getUiScale();
    auto widthOf = [scale] (juce::ImageButton& button) { return int (button.getNormalImage().getWidth() / scale); };

    area.removeFromLeft (6);
    logoButton.setBounds (area.removeFromLeft (logoButton.getNormalImage().getWidth()));
    userButton.setBounds (area.removeFromLeft (userButton.getNormalImage().getWidth()));
    area.removeFromLeft (30);

    for (auto* button : moduleButtons)
        button->setBounds (area.removeFromLeft (widthOf (*button)));

    for (auto* button : { &closeButton, &maximiseButton, &minimiseButton })
        button->setBounds (area.removeFromRight (closeButton.getNormalImage().getHeight()));

    area.removeFromRight (20);

    for (auto* button : { &settingsButton, &noticeButton, &systemButton, &tradeButton })
        button->setBounds (area.removeFromRight (widthOf (*button)));
}
