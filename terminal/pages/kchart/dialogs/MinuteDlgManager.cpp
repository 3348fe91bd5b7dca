/*
 * Keeps one small window with the minutes of a past day and reuses it while the stock stays the
 * same. setCode must come first, as show does nothing without a code. The first show creates
 * content and dialog, and later ones just post the new day to the chart and change the title.
 * Another code, or hiding the window, destroys both.
 */
#include "pages/kchart/dialogs/MinuteDlgManager.h"

#include "data/formula/BarTimes.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Commands.h"
#include "frame/PageServices.h"
#include "settings/Constants.h"
#include "sys/gui/Display.h"
#include "sys/gui/WindowOrder.h"
#include "widgets/dialogs/CQNCommonDialog.h"

static constexpr int width = 600, height = 400, distance = 10;

struct MinuteDlgManager::FenShi : juce::Component
{
    explicit FenShi (std::unique_ptr<BaseComponent> c) : chart (std::move (c))
    {
        addAndMakeVisible (*chart);
        setSize (width, height);
    }
    void resized() override                                     { chart->setBounds (getLocalBounds()); }
    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::black); }

    const std::unique_ptr<BaseComponent> chart;
};

MinuteDlgManager::MinuteDlgManager() = default;
MinuteDlgManager::~MinuteDlgManager()                           { close(); }

// The dialog goes first because it works with a plain pointer to content. The members are declared
// so that destruction keeps the same order.
void MinuteDlgManager::close()
{
    dialog = nullptr;
    content = nullptr;
}

void MinuteDlgManager::setCode (const juce::String& newCode)
{
    // exchange returns the old code, so setting the same one again leaves an open window alone.
    if (std::exchange (code, newCode) != newCode)
        close();
}

static juce::String titleOf (const juce::String& code, std::int64_t time)
{
    const auto two = [] (int number) { return juce::String (number).paddedLeft ('0', 2); };
    const auto day = bar_times::dayOf (time);
    const auto date = bar_times::dateOfDay (day);
    // Day 0 gives index 4 and day 3, a Sunday, gives 0, so WEEKDAY_NAMES has to begin with Sunday.
    return juce::String::fromUTF8 (goodsInfoOf (code.toStdString()).name.c_str()) + " (" + code + ") " + juce::String (date.year) + L"年"
           + two (date.month) + L"月" + two (date.day) + L"日 " + WEEKDAY_NAMES[size_t ((day + 4) % 7)];        // 1970 began on a Thursday
}

void MinuteDlgManager::show (std::int64_t time)
{
    if (code.isEmpty() || time <= 0)
        return;
    if (dialog == nullptr)
    {
        const auto maker = pageServices().panels.find ("MinuteView");
        // Leaves before anything is created, so isShowing stays false and the next show tries
        // again.
        if (maker == pageServices().panels.end())
            return noteMissingService ("panel MinuteView");
        PanelRequest request;
        request.name = L"历史分时";
        content = std::make_unique<FenShi> (maker->second (request));
        dialog = std::make_unique<CQNCommonDialog> (juce::String(), content.get());
        // Destroying the dialog inside its own callback would pull it away under the caller, so
        // this waits for the message loop. The SafePointer also guards this: the manager owns the
        // dialog, so once the manager is gone window is null. A window shown again in the meantime
        // is kept.
        dialog->onHide = [this]
        {
            // It is still at work.
            juce::MessageManager::callAsync ([this, window = juce::Component::SafePointer<CQNCommonDialog> (dialog.get())]
            {
                if (window != nullptr && ! window->isVisible())
                    close();
            });
        };
        dialog->addKeyListener (this);
        dialog->setAlwaysOnTop (true);
        const auto screen = sys::gui::displayArea (sys::gui::ownerOf (*dialog));
        dialog->setTopRightPosition (screen.getRight(), screen.getBottom() - dialog->getHeight() - distance);
        dialog->showNonModal();
    }
    post (time);
    dialog->setName (titleOf (code, time));
}

bool MinuteDlgManager::keyPressed (const juce::KeyPress& key, juce::Component*)
{
    // False lets other keys, and arrows that the owner doesn't use, go on to the next handler.
    return (key.isKeyCode (juce::KeyPress::leftKey) || key.isKeyCode (juce::KeyPress::rightKey)) && onArrow && onArrow (key);
}

void MinuteDlgManager::post (std::int64_t time)
{
    content->chart->postMessage (new CallsMessage (messageText ({ { "BY_COMPONENT_NAME", "MinuteDlg" }, { "TO_COMPONENT_NAME", "Dlg_MinuteView" },
                                                                  { "FunctionNo", commands::showPastDay }, { "Code", code }, { "HistoryDate", juce::int64 (time) } })));
}
