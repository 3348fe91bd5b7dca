/*
 * Fills the sheets of a gallery with widgets posed in fixed states. Each fill function is given a
 * Sheet and goes down it in order: a heading, then entries with a label, a width, a height and a
 * component. The sheet takes the component over and hands back a reference, through which states
 * that need a placed component are set afterwards. A background stays in force for the entries
 * after it, so a function that changes it sets it back. Small local components stand in for things
 * that would otherwise open as windows of their own, such as menus, dialogs and title bars.
 */
#include "Sheet.h"

#include "widgets/buttons/CHvButtonVariants.h"
#include "widgets/buttons/COnOffBtn.h"
#include "widgets/buttons/CRadioButton.h"
#include "widgets/buttons/CTabBarVariants.h"
#include "widgets/buttons/CToggleButton.h"
#include "widgets/buttons/LearnFormulaButton.h"
#include "widgets/buttons/SubHvButton.h"
#include "widgets/dialogs/CFixDockCallOutBox.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/dialogs/DocumentTopWindow.h"
#include "widgets/dialogs/FunctionTipCalf.h"
#include "widgets/dialogs/Loading_Component.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/dialogs/emptyData_Component.h"
#include "widgets/inputs/SoftKeyComponent.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/LookAndFeel_S3.h"

// The texts here are UTF-8 bytes, which juce::String's plain char constructor must not be given
// because it expects ASCII. The length is ignored, so a text ends at its first null character.
static juce::String operator""_u (const char* text, size_t)     { return juce::String::fromUTF8 (text); }

// One button in each state that it can be seen in.
template <class Make> static void allStates (Sheet& sheet, int width, int height, Make make)
{
    // make is called once for each state, because the sheet takes ownership of each button and one
    // button cannot show five states. The state is set through the reference that add returns.
    sheet.add ("normal", width, height, make());
    sheet.add ("over", width, height, make()).setState (juce::Button::buttonOver);
    sheet.add ("down", width, height, make()).setState (juce::Button::buttonDown);
    // Nobody is told of the change: the picture needs the state, not the action that a click would
    // start.
    sheet.add ("on", width, height, make()).setToggleState (true, juce::dontSendNotification);
    sheet.add ("disabled", width, height, make()).setEnabled (false);
}

void fillButtons (Sheet& sheet)
{
    sheet.heading ("CHvButton");
    allStates (sheet, 90, 30, [] { return std::make_unique<CHvButton> ("确 定"_u); });
    // Settings made after add still reach the picture, since add returns the very button that the
    // sheet now holds.
    auto& round = sheet.add ("rounded, second text", 160, 30, std::make_unique<CHvButton> ("买入"_u));
    round.setCornerSize (6.0f);
    round.subText = "12.50";
    // Taller than wide on purpose: 73 pixels leave about 24 for each of the three characters.
    sheet.add ("one character a line", 26, 73, std::make_unique<CHvButton> ("自选股"_u, CHvButton::vertical));
    sheet.heading ("CHvButtonEx");
    allStates (sheet, 90, 30, [] { return std::make_unique<CHvButtonEx> ("撤 单"_u); });
    sheet.heading ("GradientHvButton");
    allStates (sheet, 140, 36, []
    {
        auto button = std::make_unique<GradientHvButton> ("登 录"_u);
        const juce::Colour a (0xfffc2b05), b (0xfffe733c);
        // Three pairs from the same two colours: as they are, brighter and darker. brighter (0.2f)
        // divides a channel's distance from white by 1.2, darker (0.2f) divides the channel
        // itself. The green of a, 0x2b or 43, so becomes about 78 and 36.
        button->setGradientColours ({ a, b }, { a.brighter (0.2f), b.brighter (0.2f) }, { a.darker (0.2f), b.darker (0.2f) });
        button->setCornerSize (3.0f);
        return button;
    });
    sheet.heading ("ToggleUnderlineButton");
    allStates (sheet, 90, 26, [&]
    {
        auto button = std::make_unique<ToggleUnderlineButton> ("分时"_u);
        button->setColour (colours::buttonText, sheet.findColour (colours::tabText));       // as in a tab bar
        return button;
    });

    // Shared by the sections below and filled a second time for the toggle buttons, so the entries
    // that use the first set must stay above that second call. images[2] is the highest index
    // read, so both sets must hold at least three pictures.
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (pictures::clear, images);
    // Steps through the styles as plain integers. This needs their values to follow each other
    // without a gap, and a style numbered after rectangle would not be shown until the upper end
    // is moved.
    for (int style = SubHvButton::plain; style <= SubHvButton::rectangle; ++style)
    {
        sheet.heading ("SubHvButton " + juce::String (style));
        allStates (sheet, 90, 28, [&]
        {
            auto button = std::make_unique<SubHvButton> ("删除"_u, style);
            button->setColour (colours::buttonOutlineOver, juce::Colours::orange);
            button->setColour (colours::buttonOutline, juce::Colours::grey);
            return button;
        });
        sheet.add ("picture left", 90, 28, std::make_unique<SubHvButton> ("删除"_u, style)).setImages (images[2], images[2], 1);
        sheet.add ("picture right", 90, 28, std::make_unique<SubHvButton> ("删除"_u, style)).setImages (images[2], images[2], 2);
        sheet.add ("arrow", 90, 28, std::make_unique<SubHvButton> ("更多"_u, style)).setShowArrow (true);
    }
    auto& combo = sheet.add ("combo arrow", 90, 28, std::make_unique<SubHvButton> ("更多"_u));
    // The kind is chosen before the arrow is switched on, and the background is set on this one
    // button, not in the look.
    combo.arrowKind = SubHvButton::comboArrow;
    combo.setShowArrow (true);
    combo.setColour (colours::buttonBackground, juce::Colours::white);

    sheet.heading ("LearnFormulaButton, CImageHvBtn");
    // Four entries: mode 0 normal and over, then mode 1 normal and over. The labels name the state
    // alone, so the modes are told apart by their order.
    for (int mode : { 0, 1 })
        for (auto state : { juce::Button::buttonNormal, juce::Button::buttonOver })
            sheet.add (state == juce::Button::buttonOver ? "over" : "normal", 76, 22, std::make_unique<LearnFormulaButton> (mode)).setState (state);
    sheet.add ("picture first", 90, 28, std::make_unique<CImageHvBtn> (images[2], images[2], "删除"_u, true));
    sheet.add ("text first", 90, 28, std::make_unique<CImageHvBtn> (images[2], images[2], "删除"_u, false));

    sheet.heading ("CToggleButton, COnOffTextBtn");
    CImageMgr::getInstance()->getImages (pictures::cancelChecked, images);
    const auto text = sheet.findColour (colours::minuteTitle);
    allStates (sheet, 130, 24, [&]
    {
        auto button = std::make_unique<CToggleButton> (images[0], images[1], images[2], "自动优选站点"_u);
        button->setFont (makeYaHeiFont (16.0f));
        button->setColour (juce::ToggleButton::textColourId, text);
        return button;
    });
    // The labels tell on from off but not the value of first: the second and fourth entries are
    // those with first false.
    for (bool on : { true, false })
        for (bool first : { true, false })
            sheet.add (on ? "on" : "off", 130, 24, std::make_unique<COnOffTextBtn> ("成交提醒"_u, on, first, 8, false))
                .setTextColour (text);

    sheet.heading ("CRadioButton");
    struct Choices : juce::Component
    {
        Choices()
        {
            // Buttons 80 wide at steps of 90 start at 0, 90 and 180. The last ends at 260, inside
            // the 270 that the sheet entry gives. i == 1 makes the second the chosen one.
            for (int i = 0; i < 3; ++i)
            {
                choices.push_back (std::make_unique<CRadioButton> (7, i == 1, "选项 "_u + juce::String (i + 1)));
                choices.back()->addToParent (this);
                // No parent exists yet while the constructor runs, so this colour comes from the
                // default look, not from one set on the sheet.
                choices.back()->setTextColour (findColour (colours::minuteTitle));
                choices.back()->setItemBounds ({ i * 90, 0, 80, 24 });
            }
        }
        // Held by pointer so that a growing vector moves the pointers and leaves the buttons,
        // already added to this parent, where they are.
        std::vector<std::unique_ptr<CRadioButton>> choices;
    };
    sheet.add ("the second is chosen", 270, 24, std::make_unique<Choices>());

    sheet.heading ("Framework");
    sheet.background (juce::Colours::white);
    allStates (sheet, 110, 26, [] { return std::make_unique<juce::ToggleButton> ("记住密码"_u); });
    auto& editor = sheet.add ("text editor", 140, 28, std::make_unique<juce::TextEditor>());
    editor.setText ("贵州茅台 600519"_u);
    auto& choice = sheet.add ("combo box", 140, 28, std::make_unique<juce::ComboBox>());
    // Item ids count from 1, since a combo box uses 0 for no choice. The two items get 1 and 2,
    // and setSelectedId (1) picks the first.
    choice.addItemList ({ "限价委托"_u, "市价委托"_u }, 1);
    choice.setSelectedId (1);
    // Static because the progress bar keeps a reference to the number and goes on reading it after
    // this function has returned. The text set below is fixed and has to be kept in step by hand:
    // 0.6 is 60%.
    static double progress = 0.6;
    sheet.add ("progress", 200, 24, std::make_unique<juce::ProgressBar> (progress)).setTextToDisplay ("60%");
    sheet.background (juce::Colours::transparentBlack);
    sheet.add ("scroll bar", 12, 80, std::make_unique<juce::ScrollBar> (true)).setRangeLimits (0.0, 10.0);
}

//======================================================================================================================
static std::vector<TabItem> someTabs (int count)
{
    // The first string counts from 0 and the visible one from 1, so someTabs (4) gives "0" to "3"
    // with texts ending in 1 to 4.
    std::vector<TabItem> items;
    for (int i = 0; i < count; ++i)
        items.push_back ({ juce::String (i), "板块"_u + juce::String (i + 1) });
    return items;
}

// Differs from a plain TabBarListener in this one answer, so two bars with the same tabs show what
// the extension button changes.
struct Listener : TabBarListener { bool hasExtensionButton() override { return true; } };

void fillTabBars (Sheet& sheet)
{
    // The bars are given addresses and live on in the sheet after the function returns, so the
    // listeners are static to outlive the call.
    static TabBarListener plain;
    static Listener extended;
    sheet.heading ("CTabBarComponent");
    sheet.add ("all fit", 600, 25, std::make_unique<CTabBarComponent> (&plain, someTabs (4)));
    sheet.add ("with extension button", 600, 25, std::make_unique<CTabBarComponent> (&extended, someTabs (4)));
    sheet.add ("too narrow", 420, 25, std::make_unique<CTabBarComponent> (&plain, someTabs (9)));
    // Made without tabs so that tabKind and gap are already in place when setTabs brings the tabs
    // in.
    auto& underlined = sheet.add ("underlined", 420, 25, std::make_unique<CTabBarComponent> (&plain));
    underlined.tabKind = 1;
    underlined.gap = 0;
    underlined.setTabs (someTabs (4));

    sheet.heading ("CTabBarWithBorderLine");
    // The three arrays run in parallel: position 1 holds id "2", its long text and its short text,
    // and "current" selects it by id. The same value goes into a bar of 520 and one of 260, so the
    // width alone makes the difference.
    const auto page = juce::JSON::parse (R"({"id":["1","2","3"],"text":["主力资金流向","成交量变化","技术指标"],"minitext":["资","量","技"],"current":"2"})"_u);
    sheet.add ("all fit", 520, 25, std::make_unique<CTabBarWithBorderLine> (&plain)).setPageProperties (page);
    sheet.add ("short texts", 260, 25, std::make_unique<CTabBarWithBorderLine> (&plain)).setPageProperties (page);

    sheet.heading ("CTabBarButtonWithPopupMenu, CGroupTabBarComponent");
    const auto items = juce::JSON::parse (R"({"item":[{"id":"1","text":"默认","icon":true,"groupid":1},{"id":"2","text":"最近浏览","groupid":1}],"current":"1","position":1})"_u);
    sheet.add ("with arrow", 420, 25, std::make_unique<CTabBarButtonWithPopupMenu> (&plain)).setPageProperties (items);
    sheet.add ("groups", 420, 25, std::make_unique<CGroupTabBarComponent> (&plain)).setPageProperties (items);
}

//======================================================================================================================
// A window as it looks on the screen, around its content.
template <class Content> struct Framed : juce::Component
{
    // The content is moved into the member before dialog is built, because dialog takes the raw
    // pointer. Using c there instead would pass null, as it has been emptied.
    Framed (const juce::String& title, std::unique_ptr<Content> c) : content (std::move (c)), dialog (title, content.get(), 4, false)
    {
        addAndMakeVisible (dialog);
    }
    void resized() override     { dialog.setBounds (getLocalBounds()); }

    // Must stay declared before dialog. Members are built in this order and destroyed in reverse,
    // so the dialog finds its content ready and is gone before the content is.
    std::unique_ptr<Content> content;
    CQNCommonDialog dialog;
};

// Content has to be named at the call, while the arguments are deduced and go to its constructor.
// addFramed<CQNMessageBox> (sheet, ..., hint, text, 3) builds CQNMessageBox (text, 3) under the
// title hint. Width and height are those of the whole dialog, so the content gets less.
template <class Content, class... Arguments>
static void addFramed (Sheet& sheet, const juce::String& state, int width, int height, const juce::String& title, Arguments... arguments)
{
    sheet.add (state, width, height, std::make_unique<Framed<Content>> (title, std::make_unique<Content> (arguments...)));
}

// A call-out on each side of its target.
struct CallOut : juce::Component
{
    explicit CallOut (int dock)
        : box (content, target, dock, juce::Colour (0xffadd8e6), juce::Colours::white, this, 12.0f)
    {
        content.setText ("内容"_u, juce::dontSendNotification);
        content.setColour (juce::Label::textColourId, juce::Colours::black);
        content.setSize (90, 60);
    }
    // Paints the target itself, so that the picture shows what the box is docked to.
    void paint (juce::Graphics& g) override
    {
        g.setColour (juce::Colours::orange);
        g.fillRect (target);
    }
    // Near the middle of the 300 by 240 entry, leaving 140 pixels to the left, 120 to the right,
    // 115 above and 109 below for the box. target and content must stay declared before box, whose
    // constructor is given both.
    const juce::Rectangle<int> target { 140, 115, 40, 16 };
    juce::Label content;
    CFixDockCallOutBox box;
};

void fillDialogs (Sheet& sheet)
{
    const auto hint = "提示"_u;
    sheet.heading ("CQNMessageBox, CMessageComponent");
    addFramed<CQNMessageBox> (sheet, "question", 300, 190, hint, "确定要删除所选的自选股板块？"_u, 3);
    addFramed<CQNMessageBox> (sheet, "long text", 300, 190, hint, "很抱歉，页签栏已满，无法打开新页签！\n请您酌情关闭页签后使用"_u, 1);
    // Spreads the variants over the four icons: icon 3 goes without the first text, and icon % 2
    // alternates the argument after the icon as 0, 1, 0, 1.
    for (int icon = 0; icon < 4; ++icon)
        addFramed<CMessageComponent> (sheet, "icon " + juce::String (icon), 360, 200, hint, icon == 3 ? juce::String() : "操作结果"_u,
                                      "程序已经运行，确定重新启动吗？"_u, icon, icon % 2, false, 24.0f);
    sheet.heading ("MsgComponent, CResizableMsgComponent, PromptComp");
    // Type 1 alone gets a second button text; types 0 and 2 pass an empty string in its place.
    for (int type = 0; type < 3; ++type)
        addFramed<MsgComponent> (sheet, "type " + juce::String (type), 502, 392, hint, type, "委托已提交，请在当日委托中查看结果"_u, "确定"_u,
                                 type == 1 ? "取消"_u : juce::String());
    addFramed<CResizableMsgComponent> (sheet, "two buttons", 360, 236, hint, 2, "该组合名称已存在"_u, "知道了"_u, "取消"_u);
    sheet.add ("no buttons", 420, 260, std::make_unique<PromptComp> ("该指标仅限会员使用"_u));

    sheet.heading ("States of a panel");
    sheet.add ("empty", 260, 180, std::make_unique<emptyData_Component>());
    sheet.add ("nothing found", 260, 180, std::make_unique<emptyData_ComponentEx> (1));
    sheet.add ("network", 260, 180, std::make_unique<Network_Error>());
    sheet.background (juce::Colour (0xff252b34));
    sheet.add ("loading", 260, 100, std::make_unique<Loading_Component> (0));
    sheet.background (juce::Colours::white);
    sheet.add ("loading, stacked", 260, 120, std::make_unique<Loading_Component> (1)).layout = 16;
    // A default Colour is transparent black, the same value that other sections pass by name to
    // undo a background.
    sheet.background ({});

    sheet.heading ("CFixDockCallOutBox");
    for (int dock = 0; dock < 8; ++dock)
        sheet.add ("dock " + juce::String (dock), 300, 240, std::make_unique<CallOut> (dock));

    sheet.heading ("QNBubble, FunctionTipCalf");
    for (int type = 0; type < 3; ++type)
    {
        auto bubble = std::make_unique<QNBubble>();
        bubble->showMessage ("数据获取失败"_u, type, 100000, {});
        // Asked after showMessage, as the width depends on the message, and kept in a variable
        // because arguments may be evaluated in any order: a move that came first could leave the
        // pointer null.
        const int width = bubble->getPreferredWidth();
        sheet.add ("type " + juce::String (type), width, 40, std::move (bubble));
    }
    auto& guide = sheet.add ("guide", 800, 500, std::make_unique<FunctionTipCalf>());
    guide.title = "K线图功能"_u;
    // The items need screen coordinates, and the guide has its place only once the sheet holds it.
    // Each rectangle is written relative to the guide and shifted by this point; unshifted, they
    // all lie within its 800 by 500.
    const auto at = guide.getScreenPosition();
    guide.items = { { "切换周期"_u, juce::Rectangle<int> (20, 60, 100, 20) + at }, { "画线工具"_u, juce::Rectangle<int> (30, 300, 100, 20) + at },
                    { "叠加品种"_u, juce::Rectangle<int> (620, 440, 120, 20) + at } };
    sheet.background (juce::Colours::transparentBlack);
}

//======================================================================================================================
struct MenuPicture : juce::Component
{
    // Calls the look's drawing methods directly, since a real popup menu would open in a window of
    // its own. Five items of 26 and a separator of 10 make 140, and the border of 1 at top and
    // bottom gives the 142 used for this entry in fillMenus. A change to the items must change
    // that height too.
    void paint (juce::Graphics& g) override
    {
        auto& look = getLookAndFeel();
        look.drawPopupMenuBackground (g, getWidth(), getHeight());
        auto area = getLocalBounds().reduced (1);
        const auto item = [&] (const char* text, bool active, bool lit, bool ticked, bool sub, const char* shortcut)
        {
            // Each call cuts its strip off the top of area, so the order of the calls is the order
            // on the screen.
            look.drawPopupMenuItem (g, area.removeFromTop (26), false, active, lit, ticked, sub, juce::String::fromUTF8 (text), shortcut, nullptr, nullptr);
        };
        item ("加入自选", true, false, false, false, "Insert");
        item ("复权方式", true, true, false, true, "");
        item ("前复权", true, false, true, false, "");
        look.drawPopupMenuItem (g, area.removeFromTop (10), true, false, false, false, false, {}, {}, nullptr, nullptr);
        item ("撤销", false, false, false, false, "Ctrl+Z");
        // Inactive yet lit, to show how the look treats the mouse over an item that cannot be
        // chosen.
        item ("不可用", false, true, false, false, "");
    }
};

// Title bars of the three looks.
template <class Look> struct Window : juce::Component
{
    // 7 asks for the minimise, maximise and close buttons together (1 + 2 + 4). The false keeps
    // the window off the desktop, so that it can be a child of this component.
    explicit Window (const char* title) : window (juce::String::fromUTF8 (title), juce::Colours::white, 7, false)
    {
        window.setLookAndFeel (&look);
        window.setTitleBarHeight (30);
        window.setTitleBarTextCentred (false);
        addAndMakeVisible (window);
    }
    // The window must let go of the look before the look is destroyed. The order of the members
    // helps as well: look is declared first and so is destroyed last.
    ~Window() override          { window.setLookAndFeel (nullptr); }
    void resized() override     { window.setBounds (getLocalBounds()); }
    Look look;
    juce::DocumentWindow window;
};

struct WebWindow : juce::Component
{
    explicit WebWindow (bool pinned) : window ("网页"_u, juce::Colours::white, juce::DocumentWindow::closeButton, false)
    {
        window.setLookAndFeel (&look);
        window.setTitleBarHeight (30);
        window.setTitleBarTextCentred (false);
        window.setPinButtonVisible (true);
        addAndMakeVisible (window);
        // Must come after the window is made visible and before the lookup below: getComponentAt
        // finds visible components by their bounds. (190, 15) is halfway down the title bar of 30
        // and fits a width of 240, so it has to move with either size. With no resized method
        // here, the entries in fillMenus must also be 240 by 100.
        window.setBounds (0, 0, 240, 100);
        if (! pinned)
            window.buttonClicked (dynamic_cast<juce::Button*> (window.getComponentAt (190, 15)));
    }
    ~WebWindow() override       { window.setLookAndFeel (nullptr); }
    LookAndFeel_S3 look;
    DocumentTopWindow window;
};

void fillMenus (Sheet& sheet)
{
    sheet.heading ("Popup menu, table header");
    sheet.add ("all items", 220, 142, std::make_unique<MenuPicture>());
    auto& header = sheet.add ("table header", 520, 30, std::make_unique<juce::TableHeaderComponent>());
    const char* columns[] = { "代码", "名称_key", "涨幅%", "现价", "成交额" };
    // Ids start at 1 because a table header does not accept 0. Sorting by id 3 below therefore
    // means the third column, with false for descending order.
    for (int i = 0; i < 5; ++i)
        header.addColumn (juce::String::fromUTF8 (columns[i]), i + 1, 100);
    header.setSortColumnId (3, false);

    sheet.heading ("Windows");
    sheet.add ("theme", 320, 100, std::make_unique<Window<LookAndFeelBase>> ("消息设置"));
    sheet.add ("web dialog", 320, 100, std::make_unique<Window<LookAndFeel_S3>> ("意见反馈"));
    sheet.add ("always on top", 240, 100, std::make_unique<WebWindow> (true));
    sheet.add ("not on top", 240, 100, std::make_unique<WebWindow> (false));
    sheet.add ("keys for a password", 306, 98, std::make_unique<SoftKeyComponent>());
    sheet.add ("framework's question", 420, 160, std::make_unique<juce::AlertWindow> ("提示"_u, "文件已存在，是否替换？"_u, juce::MessageBoxIconType::QuestionIcon))
        .addButton ("确定"_u, 1);
    // The file browser keeps a pointer to the filter without owning it, so the filter has to
    // outlive this function.
    static juce::WildcardFileFilter filter ("*", {}, {});
    sheet.background (sheet.findColour (juce::AlertWindow::backgroundColourId));
    // Lists the working directory, so this picture changes with the folder the program is started
    // in.
    sheet.add ("framework's file list", 500, 260, std::make_unique<juce::FileBrowserComponent> (
        juce::FileBrowserComponent::saveMode | juce::FileBrowserComponent::canSelectFiles, juce::File::getCurrentWorkingDirectory(), &filter, nullptr));
    sheet.background ({});
    sheet.add ("long title", 200, 100, std::make_unique<Window<LookAndFeelBase>> ("一个很长很长很长的窗口标题"));
}

//======================================================================================================================
struct Frames : juce::Component
{
    // Draws pictures side by side with 4 pixels after each. White ones get the button colour
    // behind them first, as they could not be told from a light sheet.
    explicit Frames (std::vector<juce::Image> i) : images (std::move (i)) {}
    void paint (juce::Graphics& g) override
    {
        int x = 0;
        for (const auto& image : images)
        {
            if (isWhite (image))                                    // made for coloured buttons
            {
                g.setColour (findColour (colours::buttonBackground));
                g.fillRect (x, 0, image.getWidth(), image.getHeight());
            }
            g.drawImageAt (image, x, 0);
            x += image.getWidth() + 4;
        }
    }
    // Brightness times (1 - saturation) equals the smallest of red, green and blue on a scale of 0
    // to 1: white gives 1, pure red 0, a grey of 230 about 0.9. One pixel below 0.95 makes the
    // picture not white. Pixels with an alpha of 100 or less are passed over, so a wholly
    // transparent picture counts as white.
    static bool isWhite (const juce::Image& image)
    {
        for (int y = 0; y < image.getHeight(); ++y)
            for (int x = 0; x < image.getWidth(); ++x)
                if (const auto pixel = image.getPixelAt (x, y); pixel.getAlpha() > 100 && pixel.getBrightness() * (1.0f - pixel.getSaturation()) < 0.95f)
                    return false;
        return true;
    }
    std::vector<juce::Image> images;
};

// Measures the row that Frames will paint, so the 4 here must match the 4 there. Two pictures of
// 16 by 16 need 2 * (16 + 4) = 40 by 16. The sizes are taken before the vector is moved away.
static void addFrames (Sheet& sheet, const juce::String& name, std::vector<juce::Image> images)
{
    int width = 0, height = 0;
    for (const auto& image : images)
    {
        width += image.getWidth() + 4;
        height = juce::jmax (height, image.getHeight());
    }
    sheet.add (name, width, height, std::make_unique<Frames> (std::move (images)));
}

void fillPictures (Sheet& sheet)
{
    sheet.heading ("By number");
    for (const auto& set : pictures::sets)
    {
        std::vector<juce::Image> images;
        // The call must succeed before images[0] is read. Sets whose first picture is 300 or wider
        // are left out.
        if (CImageMgr::getInstance()->getImages (set.id, images) && images[0].getWidth() < 300)
            addFrames (sheet, juce::String (set.id) + " " + set.files[0], images);
    }
    sheet.heading ("Compiled in");
    for (int number = 1; number <= 31; ++number)
        if (const auto image = getBuiltinImage (CLookAndFeelMgr::getInstance()->getStyleIndex(), pictures::Builtin::Id (number)); image.getWidth() < 1000)
            addFrames (sheet, juce::String (number), { image });
    const auto tools = getBuiltinImage (CLookAndFeelMgr::getInstance()->getStyleIndex(), pictures::Builtin::drawingTools);
    // Cuts the strip into pieces of 32 * 24 = 768 pixels. Clipping stops at the picture's edge, so
    // the last piece may be narrower: a strip of 1000 would give 768 and 232.
    for (int x = 0; x < tools.getWidth(); x += 32 * 24)
        addFrames (sheet, "tools", { tools.getClippedImage ({ x, 0, 32 * 24, 24 }) });
}

void fillColours (Sheet& sheet)
{
    struct Patch : juce::Component
    {
        explicit Patch (int i) : id (i) {}
        void paint (juce::Graphics& g) override
        {
            // The checks show through a translucent colour, which would otherwise look like a
            // solid one.
            g.fillCheckerBoard (getLocalBounds().toFloat(), 5.0f, 5.0f, juce::Colours::grey, juce::Colours::darkgrey);
            g.fillAll (findColour (id));
            g.setColour (juce::Colours::grey);                      // some are as white or black as the sheet
            g.drawRect (getLocalBounds());
        }
        const int id;
    };
    sheet.heading ("colours::");
// The included table calls COLOUR once per entry, and each call becomes an if statement that uses
// just the name and the id. Ids that the sheet's look does not specify are left out, because
// findColour has no proper answer for them. The macro is undefined afterwards so the name is free
// again.
#define COLOUR(name, id, base, dark, light) if (sheet.getLookAndFeel().isColourSpecified (int (id))) sheet.add (#name, 60, 20, std::make_unique<Patch> (int (id)));
#include "widgets/looks/ColourTable.inc"
#undef COLOUR
}
