#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "harness/Theme.h"
#include "harness/Window.h"
#include "sys/gui/FileChoice.h"
#include "sys/gui/HeldKeys.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/dialogs/CallOutHelper.h"
#include "widgets/dialogs/DocumentTopWindow.h"
#include "widgets/dialogs/Loading_Component.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/tips/TipComponent.h"

using juce::String;

namespace {

juce::Component* modal()     { return juce::ModalComponentManager::getInstance()->getModalComponent (0); }

juce::Button* findButton (juce::Component& in, const String& text)
{
    for (auto* child : in.getChildren())
    {
        if (auto* button = dynamic_cast<juce::Button*> (child); button != nullptr && button->isVisible() && button->getButtonText() == text)
            return button;
        if (auto* found = findButton (*child, text))
            return found;
    }
    return nullptr;
}

// What the user does to the dialog that opens next, once it is there.
void next (std::function<void (juce::DocumentWindow&)> act)
{
    juce::Timer::callAfterDelay (50, [act]
    {
        if (auto* dialog = dynamic_cast<juce::DocumentWindow*> (modal()))
            act (*dialog);
        else
            next (act);
    });
}

void clickNext (const wchar_t* text)
{
    next ([text] (auto& dialog) { findButton (dialog, text)->triggerClick(); });
}

// A real key, until it has done its work: while a window opens, the desktop may keep the first ones to itself.
void pressKey (const char* key, const std::function<bool()>& done)
{
    const auto send = std::string ("xdotool key ") + key + " 2>/dev/null &";
    for (int tries = 0; tries < 30 && ! done(); ++tries)
    {
        EXPECT_EQ (std::system (send.c_str()), 0);
        test::waitFor (done, 500);
    }
}

struct Dialogs : testing::Test
{
    const test::Theme theme { 0 };
};

}

TEST_F (Dialogs, ReturnTheButtonThatClosedThem)
{
    const auto ask = [] { return showMessageBox ("title", "question?", CQNMessageBox::ok | CQNMessageBox::cancel); };
    clickNext (L"确 定");
    EXPECT_EQ (ask(), 1);
    clickNext (L"取 消");
    EXPECT_EQ (ask(), 2);
    next ([] (auto& dialog) { dialog.getCloseButton()->triggerClick(); });      // at once: the window need not be active yet
    EXPECT_EQ (ask(), 0);
    next ([] (auto& dialog)
    {
        EXPECT_TRUE (dialog.getCloseButton()->isRegisteredForShortcut (juce::KeyPress (juce::KeyPress::escapeKey)));
        EXPECT_EQ (findButton (dialog, String (L"取 消")), nullptr);
        test::keepPicture (test::picture (dialog), "message-box");
        dialog.closeButtonPressed();
    });
    EXPECT_EQ (showMessageBox ("title", "notice"), 0);

    clickNext (L"取 消");
    EXPECT_EQ (showMessageComponentDialog ("title", {}, "again?", 3, 1), 2);
    next ([] (auto& dialog) { EXPECT_TRUE (dialog.getContentComponent()->keyPressed (juce::KeyPress (juce::KeyPress::returnKey))); });
    EXPECT_EQ (showMsgComponentDialog (0, "title", "done", "fine"), 1);

    juce::Component content;
    CQNCommonDialog required ("title", &content);
    required.escapeCloses = false;
    next ([] (auto& dialog)
    {
        EXPECT_FALSE (dialog.getCloseButton()->isRegisteredForShortcut (juce::KeyPress (juce::KeyPress::escapeKey)));
        dialog.closeButtonPressed();
    });
    required.runModal();
}

TEST_F (Dialogs, AreUsedByKeyboard)
{
    const std::pair<const wchar_t*, std::function<int()>> boxes[] = {       // with their second button
        { L"取 消", [] { return showMessageBox ("title", "question?", CQNMessageBox::ok | CQNMessageBox::cancel); } },
        { L"取 消", [] { return showMessageComponentDialog ("title", {}, "question?", 3, 1); } },
        { L"no", [] { return showMsgComponentDialog (1, "title", "question?", "yes", "no"); } } };
    const struct { bool tabFirst; const char* key; int result; } cases[] = { { false, "Return", 1 }, { false, "Escape", 0 }, { true, "Return", 2 } };

    for (const auto& one : cases)
        for (const auto& [second, ask] : boxes)
        {
            next ([&one, text = second] (auto& dialog)
            {
                test::waitFor ([&] { return dialog.getPeer()->isFocused(); });
                if (one.tabFirst)
                    pressKey ("Tab", [&] { return findButton (dialog, text)->hasKeyboardFocus (false); });
                pressKey (one.key, [&] { return ! dialog.isCurrentlyModal (false); });
            });
            EXPECT_EQ (ask(), one.result) << (one.tabFirst ? "Tab " : "") << one.key << " beside " << juce::String (second);
        }
}

// Whoever presses twice, or too long, has read only what he pressed first.
TEST_F (Dialogs, AreNeitherAnsweredNorFollowedByASecondPress)
{
    juce::DocumentWindow owner ("owner", juce::Colours::white, 0);
    juce::TextButton below ("below"), answer ("answer");
    below.setSize (800, 600);
    answer.setSize (600, 400);
    owner.setContentNonOwned (&below, true);
    owner.setTopLeftPosition (100, 100);
    owner.setVisible (true);
    ASSERT_TRUE (test::waitFor ([&] { return owner.getPeer()->isFocused(); }));
    const auto place = below.localPointToGlobal (below.getLocalBounds().getCentre().toFloat());
    const auto doubleClick = [place] (juce::Component& button) { test::doubleClick (button, button.getLocalPoint (nullptr, place)); };
    const auto doubleReturn = [] (auto&) { EXPECT_EQ (std::system ("xdotool key --repeat 2 --delay 60 Return &"), 0); };
    const auto holdReturn = [] (auto&) { EXPECT_EQ (std::system ("xdotool keydown Return sleep 1 keyup Return &"), 0); };

    int presses = 0, result = 0;
    below.onClick = [&] { if (++presses == 1) result = showComponentDialog (answer, "title"); };
    answer.onClick = [&] { endDialog (answer, 1); };
    for (const auto& press : std::initializer_list<std::function<void (juce::Component&)>> { doubleClick, doubleReturn, holdReturn })
    {
        next ([&] (auto& dialog)
        {
            test::runLoop (1500);
            EXPECT_TRUE (dialog.isCurrentlyModal (false));
            press (answer);
        });
        presses = result = 0;
        below.grabKeyboardFocus();
        press (below);
        EXPECT_TRUE (test::waitFor ([&] { return result == 1; }));
        test::runLoop (1500);
        EXPECT_EQ (presses, 1);
    }
}

// The window manager keeps the release of Alt.
TEST_F (Dialogs, HearTheirKeysAfterAltAndTab)
{
    juce::DocumentWindow owner ("owner", juce::Colours::white, 0);
    owner.setBounds (100, 100, 800, 600);
    owner.setVisible (true);
    ASSERT_TRUE (test::waitFor ([&] { return owner.getPeer()->isFocused(); }));
    next ([] (auto& dialog)
    {
        EXPECT_TRUE (test::waitFor ([&] { return dialog.getPeer()->isFocused(); }));
        EXPECT_EQ (std::system ("xdotool keydown alt sleep 0.1 key Tab sleep 0.1 key Tab sleep 0.1 keyup alt &"), 0);
        test::runLoop (700);
        pressKey ("Escape", [&] { return ! dialog.isCurrentlyModal (false); });
        dialog.exitModalState (99);
    });
    EXPECT_EQ (showMessageBox ("title", "question?"), 0);
}

// The button that was clicked is not seen to have the keys.
TEST_F (Dialogs, AreAnsweredByReturnAfterAClickOnAnyButton)
{
    juce::Component content;
    juce::TextButton remove ("remove"), confirm ("confirm");
    content.setSize (300, 200);
    for (auto* button : { &remove, &confirm })
    {
        content.addAndMakeVisible (button);
        button->setBounds (0, button == &confirm ? 100 : 0, 100, 30);
    }
    confirm.setExplicitFocusOrder (1);
    juce::String done;
    bool asks = true;
    remove.onClick = [&]
    {
        done << "removed ";
        if (! asks) return;
        clickNext (L"确 定");
        showMessageBox ("title", "done");                           // after it the keys come back
    };
    confirm.onClick = [&] { done << "confirmed"; endDialog (content, 1); };
    for (const bool tabFirst : { false, true })                     // then the click leaves the keys where they are
    {
        next ([&] (auto& dialog)
        {
            EXPECT_TRUE (test::waitFor ([&] { return dialog.getPeer()->isFocused(); }));
            if (tabFirst) pressKey ("Tab", [&] { return remove.hasKeyboardFocus (false); });
            test::click (remove, { 10, 10 });
            EXPECT_TRUE (test::waitFor ([&] { return dialog.getPeer()->isFocused() && dialog.hasKeyboardFocus (true); }));
            test::runLoop (300);
            test::press (dialog, juce::KeyPress (juce::KeyPress::returnKey));
            test::runLoop (300);
            dialog.exitModalState (99);
        });
        done.clear();
        asks = ! tabFirst;
        EXPECT_EQ (showComponentDialog (content, "title"), 1);
        EXPECT_EQ (done, "removed confirmed");
    }
}

TEST_F (Dialogs, AreClosedByEscapeFromEveryField)
{
    for (const bool isRead : { false, true })
    {
        juce::TextEditor text;
        text.setReadOnly (isRead);
        text.setSize (300, 200);
        next ([&] (auto& dialog)
        {
            EXPECT_TRUE (test::waitFor ([&] { text.grabKeyboardFocus(); return text.hasKeyboardFocus (false); }));
            pressKey ("Escape", [&] { return ! dialog.isCurrentlyModal (false); });
            dialog.exitModalState (-1);
        });
        EXPECT_EQ (showComponentDialog (text, "title"), 0) << isRead;
    }
}

TEST_F (Dialogs, KeepTheKeyboardWhenTheControlInUseIsDisabled)
{
    juce::Component content;
    content.setSize (300, 200);
    juce::TextButton sign ("sign"), other ("other");
    for (auto* button : { &sign, &other })
    {
        content.addAndMakeVisible (button);
        button->setBounds (0, button == &other ? 100 : 0, 100, 30);
    }
    CQNCommonDialog dialog ("title", &content);
    dialog.showNonModal();
    ASSERT_TRUE (test::waitFor ([&] { return dialog.getPeer()->isFocused(); }));
    sign.grabKeyboardFocus();
    sign.setEnabled (false);
    test::press (dialog, juce::KeyPress ('a', {}, 'a'));
    EXPECT_FALSE (other.hasKeyboardFocus (false)) << "only Tab leads on";
    test::press (dialog, juce::KeyPress (juce::KeyPress::tabKey));
    EXPECT_TRUE (other.hasKeyboardFocus (false));
}

// Without a click: the name's field has the keys, also when the list's button cannot have them yet.
TEST_F (Dialogs, ForFilesAreUsedByKeyboard)
{
    const juce::TemporaryFile file (".csv");
    ASSERT_TRUE (file.getFile().replaceWithText ("1"));
    const struct { juce::String typed; int last; juce::File chosen; } cases[] {
        { file.getFile().getFileName(), juce::KeyPress::returnKey, file.getFile() }, { "any", juce::KeyPress::escapeKey, {} } };
    for (const auto& c : cases)
    {
        juce::Timer::callAfterDelay (20, [&]
        {
            auto* box = juce::Component::getCurrentlyModalComponent();
            const auto hasField = [] { return dynamic_cast<juce::TextEditor*> (juce::Component::getCurrentlyFocusedComponent()) != nullptr; };
            ASSERT_TRUE (box != nullptr && test::waitFor (hasField));
            juce::Component::unfocusAllComponents();
            test::press (*box, juce::KeyPress (juce::KeyPress::tabKey));
            ASSERT_TRUE (hasField());
            for (const auto character : c.typed)
                test::press (*box, juce::KeyPress (int (character), {}, character));
            test::press (*box, juce::KeyPress (c.last));
        });
        EXPECT_EQ (sys::gui::chooseFile (false, "title", file.getFile().getParentDirectory(), "*.csv"), c.chosen) << c.typed;
    }
}

TEST_F (Dialogs, OutliveTheirContentAndTheirOwner)
{
    auto content = std::make_unique<juce::Component>();
    content->setSize (200, 100);
    CQNCommonDialog dialog ("title", content.get());
    next ([&] (auto& window)
    {
        content.reset();
        dialog.handleCopyData (74, "late");
        test::drag (window, { 50, 10 }, { 80, 10 });
        window.closeButtonPressed();
    });
    EXPECT_EQ (dialog.runModal(), 0);

    auto owned = std::make_unique<CQNCommonDialog> ("title", nullptr);
    owned->onHide = [&] { owned.reset(); };
    owned->showNonModal();
    owned->closeButtonPressed();
    EXPECT_EQ (owned, nullptr);
}

// A dialog runs the event loop within itself. What came for it in the same turn as the call that opened it has been read when it closes.
TEST_F (Dialogs, TakeTheirLinesWithThem)
{
    int outer[2], dialogs[2], heard = 0;
    ASSERT_EQ (::pipe2 (outer, O_NONBLOCK) + ::pipe2 (dialogs, O_NONBLOCK), 0);
    const auto read = [] (int line) { char byte; return int (::read (line, &byte, 1)); };
    juce::LinuxEventLoop::registerFdCallback (outer[0], [&] (int line)
    {
        read (line);
        EXPECT_TRUE (test::waitFor ([&] { return heard > 0; }));
        juce::LinuxEventLoop::unregisterFdCallback (dialogs[0]);
    });
    juce::LinuxEventLoop::registerFdCallback (dialogs[0], [&heard, read] (int line) { heard += read (line); });
    for (const int end : { outer[1], dialogs[1] })
        ASSERT_EQ (::write (end, "", 1), 1);
    EXPECT_TRUE (test::waitFor ([&] { return heard != 0; }));
    EXPECT_EQ (heard, 1);
    juce::LinuxEventLoop::unregisterFdCallback (outer[0]);
    for (const int end : { outer[0], outer[1], dialogs[0], dialogs[1] })
        ::close (end);
}

TEST_F (Dialogs, GiveTheirKeysToTheWindowBelow)
{
    juce::DocumentWindow owner ("owner", juce::Colours::white, 0);
    owner.setBounds (100, 100, 800, 600);
    owner.setVisible (true);
    const auto hasKeys = [] (juce::TopLevelWindow& window) { return test::waitFor ([&] { return window.getPeer()->isFocused() && window.isActiveWindow(); }); };
    ASSERT_TRUE (hasKeys (owner));
    juce::Component offer, notice;
    offer.setSize (400, 300);
    notice.setSize (300, 200);
    CQNCommonDialog other ("offer", &offer), dialog ("notice", &notice);
    other.showNonModal (false);
    dialog.showNonModal (false);
    dialog.toFront (true);
    ASSERT_TRUE (hasKeys (dialog));
    dialog.closeButtonPressed();
    EXPECT_TRUE (hasKeys (owner)) << "not the other one";
    clickNext (L"确 定");
    EXPECT_EQ (showMessageBox ("title", "question?", CQNMessageBox::ok), 1);
    EXPECT_TRUE (hasKeys (owner)) << "nor after a question";

    // Within it to whoever had them last, also when the dialog took them by itself.
    juce::TextEditor quantity, search;
    owner.setContentOwned (new juce::Component, false);
    for (auto* field : { &quantity, &search })
    {
        owner.getContentComponent()->addAndMakeVisible (field);
        field->setBounds (0, field == &search ? 50 : 0, 100, 30);
    }
    for (auto* field : { &quantity, &search, &quantity })
    {
        test::runLoop (200);
        field->grabKeyboardFocus();
        ASSERT_TRUE (test::waitFor ([&] { return field->hasKeyboardFocus (false); }));
        dialog.showNonModal();
        ASSERT_TRUE (hasKeys (dialog));
        dialog.closeButtonPressed();
        EXPECT_TRUE (test::waitFor ([&] { return field->hasKeyboardFocus (false); }));
    }
}

// Else a password that was begun goes on in the search of the window below.
TEST_F (Dialogs, KeepTheirKeysWhenTheWindowBelowIsCalled)
{
    juce::DocumentWindow owner ("owner", juce::Colours::white, 0);
    owner.setContentOwned (new juce::TextEditor, false);
    owner.setBounds (100, 100, 800, 600);
    owner.setVisible (true);
    ASSERT_TRUE (test::waitFor ([&] { return owner.getPeer()->isFocused(); }));
    juce::TextEditor password;
    password.setSize (300, 30);
    CQNCommonDialog dialog ("sign in", &password);
    dialog.showNonModal();
    sys::gui::moveKeysTo (password);                                // a busy desktop may leave them with the window below
    ASSERT_TRUE (test::waitFor ([&] { return dialog.getPeer()->isFocused() && password.hasKeyboardFocus (false); }));
    test::runLoop (200);                                            // the desktop's own word of it comes late
    sys::gui::raiseWithDialogs (owner);
    test::runLoop (300);
    EXPECT_TRUE (test::waitFor ([&] { return password.hasKeyboardFocus (false); }));
}

TEST_F (Dialogs, AreDraggedByTheirFrameOnly)
{
    struct Page : juce::Component { Page() { addAndMakeVisible (field); setSize (300, 200); } void resized() override { field.setBounds (0, 0, 300, 50); } juce::Component field; } page;
    CQNCommonDialog dialog ("title", &page);
    dialog.showNonModal();
    test::waitFor ([&] { return dialog.getPeer()->isFocused(); });
    const auto movedBy = [&] (juce::Component& from, juce::Point<float> at)
    {
        const auto before = dialog.getPosition();
        test::drag (from, at, at.translated (20, 10));
        return dialog.getPosition() != before;
    };
    EXPECT_TRUE (movedBy (dialog, { 100, 10 }));
    EXPECT_FALSE (movedBy (page, { 100, 150 }));
    dialog.setDragAnywhere (true);
    EXPECT_TRUE (movedBy (page, { 100, 150 }));
    EXPECT_FALSE (movedBy (page, { 100, 20 }));                     // a child of the content
}

TEST_F (Dialogs, PlaceAPinBesideTheirButtons)
{
    DocumentTopWindow window ("web", juce::Colours::white, juce::DocumentWindow::closeButton, false);
    window.setTitleBarHeight (30);
    window.setVisible (true);
    window.setSize (500, 400);
    window.setPinButtonVisible (true);
    const auto bar = window.getBorderThickness();
    juce::Component* pin = window.getComponentAt (500 - bar.getRight() - 45, bar.getTop() + 15);
    ASSERT_NE (dynamic_cast<juce::ImageButton*> (pin), nullptr);
    EXPECT_EQ (pin->getRight(), window.getCloseButton()->getX());
    EXPECT_TRUE (window.isPinned());
    window.buttonClicked (dynamic_cast<juce::Button*> (pin));
    EXPECT_FALSE (window.isPinned());
    EXPECT_FALSE (window.isAlwaysOnTop());
}

//======================================================================================================================
TEST_F (Dialogs, CallOutsDockAtTheirTarget)
{
    juce::Component content;
    content.setSize (220, 110);
    const std::pair<int, juce::Point<int>> places[] = { { 0, { 180, 193 } }, { 4, { 100, 230 } }, { 5, { -40, 230 } }, { 6, { 80, 90 } }, { 7, { -20, 90 } } };
    juce::Component page;
    page.setSize (600, 600);
    for (const auto& [dock, position] : places)
    {
        CFixDockCallOutBox box (content, { 100, 200, 80, 30 }, dock, juce::Colours::white, juce::Colours::black, &page, 0.0f);
        EXPECT_EQ (box.getPosition(), position) << dock;
    }
}

struct CallOuts : Dialogs
{
    struct Content : juce::Component { Content() { setSize (100, 60); } ~Content() override { ++deleted; } };

    CallOuts()
    {
        deleted = 0;
        test::show (page, 400, 300);
        target = page.localAreaToGlobal (juce::Rectangle<int> (20, 20, 80, 30));
    }
    ~CallOuts() override { CallOutHelper::deleteInstance(); }

    // Whether a click lies on the target is asked of the real mouse.
    void click (juce::Point<float> at)
    {
        juce::Desktop::setMousePosition (page.localPointToGlobal (at.roundToInt()));
        test::click (page, at);
    }

    bool isGone()  { return test::waitFor ([] { return deleted == 1 && modal() == nullptr; }); }

    static inline int deleted;
    juce::Component page;
    juce::Rectangle<int> target;
};

TEST_F (CallOuts, CloseWhenTheUserIsDone)
{
    auto* helper = CallOutHelper::getInstance();
    for (bool early = false; ! early;)                              // a click on the target, soon enough to be the one that opened it
    {
        const auto start = juce::Time::getMillisecondCounter();
        helper->show (new Content, target);
        click ({ 50, 30 });
        early = juce::Time::getMillisecondCounter() - start < 200;
        if (! early)
        {
            helper->dismiss();
            EXPECT_TRUE (isGone());
            deleted = 0;
        }
    }
    test::runLoop (50);
    EXPECT_NE (modal(), nullptr);
    test::runLoop (250);
    click ({ 50, 30 });
    EXPECT_TRUE (isGone());
    helper->dismiss();                                              // nothing is left to close

    deleted = 0;
    helper->show (new Content, target);
    test::runLoop (30);
    click ({ 300, 250 });
    EXPECT_TRUE (isGone());

    deleted = 0;
    helper->show (new Content, target);
    helper->dismiss();
    EXPECT_TRUE (isGone());
}

TEST_F (CallOuts, GoWithTheirPage)
{
    auto panel = std::make_unique<juce::Component>();
    page.addAndMakeVisible (*panel);
    panel->setSize (400, 300);
    CFixDockCallOutBox::launchAsynchronously (new Content, { 20, 20, 80, 30 }, 4, juce::Colours::white, juce::Colours::black, panel.get());
    test::runLoop (30);
    panel.reset();
    EXPECT_TRUE (isGone());
}

//======================================================================================================================
TEST_F (Dialogs, BubblesStandOnTheScreenInUse)
{
    juce::DocumentWindow window ("window", juce::Colours::white, 0);
    for (const auto& screen : juce::Desktop::getInstance().getDisplays().displays)
    {
        window.setBounds (screen.userArea.reduced (200));
        window.setVisible (true);
        QNBubble::showTip ("done");
        EXPECT_TRUE (screen.userArea.contains (QNBubble::getInstance()->getScreenBounds()));
    }
    QNBubble::deleteInstance();
}

TEST_F (Dialogs, BubblesStayForTheirTimeAndMayCallTheNext)
{
    juce::Component page;
    page.setBounds (100, 100, 200, 100);
    page.addToDesktop (0);
    page.setVisible (true);
    int hidden = 0;
    QNBubble::showTipOver (&page, "one", 2, 200, [&] { ++hidden; });
    QNBubble::showTipOver (&page, "two", 2, 60000, [&] { ++hidden; });
    const auto* bubble = QNBubble::getInstance();
    EXPECT_EQ (bubble->getScreenBounds(), juce::Rectangle<int> (200 - bubble->getPreferredWidth() / 2, 138, bubble->getPreferredWidth(), 40));
    test::runLoop (400);
    EXPECT_TRUE (bubble->isVisible());                              // the first one's time counts no more
    EXPECT_EQ (hidden, 0);

    QNBubble::showTipOver (&page, "three", 2, 50, [] { QNBubble::showTip ("four"); });
    EXPECT_TRUE (test::waitFor ([] { return QNBubble::getInstance()->getText() == "four"; }));
    EXPECT_TRUE (QNBubble::getInstance()->isVisible());
    QNBubble::deleteInstance();
}

TEST_F (Dialogs, LoadingGivesUpInTheEnd)
{
    Loading_Component loading (0, 300);
    test::show (loading, 200, 100);
    loading.setVisible (false);
    loading.startLoading();
    EXPECT_TRUE (loading.isVisible());
    EXPECT_TRUE (test::waitFor ([&] { return ! loading.isVisible(); }));
    EXPECT_EQ (QNBubble::getInstance()->getText(), String (L"网络异常"));
    QNBubble::deleteInstance();
}

TEST_F (Dialogs, LongMessagesLeaveTheButtonsAlone)
{
    String text;
    while (text.length() < 104)
        text << L"您的风险承受能力已经变更，";
    for (auto* heading : { L"", L"提示" })
    {
        const auto strip = [&] (const String& message)
        {
            CMessageComponent content (heading, message, CMessageComponent::noIcon, CBaseMessageComponent::okAndCancel, false, 24.0f);
            content.setSize (360, 170);
            return test::picture (content).getClippedImage ({ 0, 170 - 45, 360, 45 }).createCopy();
        };
        const auto with = strip (text), without = strip ({});
        for (int y = 0; y < 45; ++y)
            for (int x = 0; x < 360; ++x)
                ASSERT_EQ (with.getPixelAt (x, y), without.getPixelAt (x, y)) << x << ", " << y;
    }

    // A busy desktop tells a new window its first size late.
    const auto closeAt = [] (int height, const char* name)
    {
        next ([=] (auto& dialog)
        {
            EXPECT_TRUE (test::waitFor ([&] { return dialog.getHeight() > height; })) << "the dialog has grown with its text";
            test::keepPicture (test::picture (dialog), name);
            findButton (dialog, L"确 定")->triggerClick();
        });
    };
    closeAt (220, "long-message");
    showMessageComponentDialog (L"提示", {}, text + text, CMessageComponent::noIcon, CBaseMessageComponent::okOnly, juce::DocumentWindow::closeButton);
    closeAt (190 + 40, "long-notice");
    showMessageBox (L"提示", text + text, CQNMessageBox::ok, 400);
}

TEST_F (Dialogs, LongMessagesBreakOnce)
{
    const auto linesOf = [] (const String& text) { return juce::StringArray::fromLines (MsgComponent (0, text, "ok").getText()); };
    const auto lines = [&] (int characters) { return linesOf (String::repeatedString (String (L"字"), characters)); };
    EXPECT_EQ (lines (10).size(), 1);
    const auto broken = lines (60);
    ASSERT_EQ (broken.size(), 2);
    const auto width = [] (const String& text) { return makeYaHeiFont (16.0f).getStringWidthFloat (text); };
    EXPECT_GT (width (broken[1]), 380.0f);
    EXPECT_LE (width (broken[1].substring (1)), 380.0f);
    EXPECT_EQ (linesOf (broken.joinIntoString ("\n") + "\n" + broken[1]).size(), 3) << "its own lines";

    const String name (L"“MarketMonitor-10001.json”");
    for (int before = 0; before < 40; ++before)                 // wherever it stands
    {
        const auto told = linesOf (String::repeatedString (String (L"字"), before) + name + String::repeatedString (String (L"字"), 40 - before));
        EXPECT_TRUE (told.size() == 2 && (told[0].contains (name) || told[1].contains (name))) << told.joinIntoString ("|");
        EXPECT_TRUE (told[0].isNotEmpty());
    }
}

TEST_F (Dialogs, TipsStayOnTheScreen)
{
    using Tip = TipComponentExx;
    const struct { Tip::Placement wanted; int targetY; juce::Point<int> place; Tip::Placement taken; } cases[] {
        { Tip::belowOrAbove, 1040, { 1610, 955 }, Tip::above }, { Tip::below, 1040, { 1610, 990 }, Tip::below },
        { Tip::belowOrAbove, 500, { 1610, 521 }, Tip::below },  { Tip::above, 20, { 1610, 10 }, Tip::above } };
    for (auto [wanted, y, place, taken] : cases)
    {
        EXPECT_EQ (Tip::findPlace ({ 1900, y, 16, 16 }, { 0, 0, 1920, 1080 }, { 300, 80 }, wanted), place);
        EXPECT_EQ (wanted, taken);
    }

    juce::Component target;
    test::show (target, 100, 30);
    Tip tip { juce::String() };
    tip.showTip (&target, L"短", Tip::below, 0, 0, 0);
    EXPECT_EQ (tip.getWidth(), 200);
    tip.showTip (&target, String::repeatedString (String (L"该公司股票可能被实施退市风险警示，"), 5), Tip::belowOrAbove, 300, -1, 0);
    EXPECT_EQ (tip.getWidth(), 300);
    EXPECT_GT (tip.getHeight(), 100);
    test::keepPicture (test::picture (tip), "tip-lines");
}
