#include "frame/window/MessageSwitchDlg.h"

#include "widgets/buttons/KeyFocus.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/Fonts.h"

static constexpr int columns = 3, rowStep = 32, rowHeight = 24;

void MessageList::load()
{
    switches.clear();
    MsgOptionMgr::getInstance()->getOptions (options);
    currentOptions = options;

    for (auto& [id, name, on] : options)
    {
        auto* button = switches.add (new COnOffTextBtn (juce::String::fromUTF8 (name.c_str()), on != 0, true, 40, true));
        button->setFont (makeYaHeiFont (20));
        button->setTextColour (juce::Colour (0xff333333));
        button->onToggle = [this] (bool)
        {
            if (const bool differs = collectChanges(); onChanged)
                onChanged (differs);
        };
        addAndMakeVisible (button);
    }

    resized();
}

bool MessageList::collectChanges()
{
    bool differs = false;

    for (int i = 0; i < switches.size(); ++i)
    {
        auto& on = std::get<2> (currentOptions[size_t (i)]);
        on = switches[i]->isOn() ? 1 : 0;
        differs = differs || (on != 0) != (std::get<2> (options[size_t (i)]) != 0);
    }

    return differs;
}

int MessageList::getNeededHeight() const
{
    const auto rows = (switches.size() + columns - 1) / columns;
    return rows == 0 ? 0 : rows * rowStep - 5;
}

void MessageList::resized()
{
    for (int i = 0; i < switches.size(); ++i)
        switches[i]->setBounds (20 + 150 * (i % columns), 3 + rowStep * (i / columns), 130, rowHeight);
}

//==============================================================================

MessageSwitchDlg::MessageSwitchDlg()
{
    list.load();
    list.onChanged = [this] (bool differs) { okButton.setEnabled (differs); };

    viewport.setScrollBarThickness (10);
    viewport.setScrollBarsShown (true, false, false, false);
    viewport.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xffcacaca));
    viewport.getVerticalScrollBar().setColour (juce::ScrollBar::trackColourId, juce::Colour (0xff999999));
    viewport.getVerticalScrollBar().setColour (juce::ScrollBar::backgroundColourId, juce::Colour (0xfff7f7f7));
    viewport.setViewedComponent (&list, false);
    addAndMakeVisible (viewport);

    hintLabel.setText (list.getNeededHeight() > 0 ? L"选择需要弹窗通知的消息类型" : L"暂无可设置的消息类型", juce::dontSendNotification);
    hintLabel.setFont (makeYaHeiFont (18));
    hintLabel.setBorderSize ({});
    hintLabel.setColour (juce::Label::textColourId, juce::Colour (0xff999999));
    addAndMakeVisible (hintLabel);

    struct Look { CHvButton& button; juce::uint32 background, toggled, text; };

    for (auto& look : { Look { cancelButton, 0xffcccccc, 0xffaaaaaa, 0xff333333 }, Look { okButton, 0xff169dff, 0xff169dff, 0xffffffff } })
    {
        look.button.setFont (makeYaHeiFont (18));
        look.button.addListener (this);
        look.button.setColour (0x0a000010, juce::Colour (look.background));
        look.button.setColour (0x0a000011, juce::Colour (look.background));
        look.button.setColour (0x0a000012, juce::Colour (look.toggled));

        for (int id : { 0x0a000013, 0x0a000014, 0x0a000015 })
            look.button.setColour (id, juce::Colour (look.text));

        addAndMakeVisible (look.button);
    }

    okButton.setEnabled (false);
    setTabOrder ({ &viewport, &okButton });
    setSize (480, 334);
}

MessageSwitchDlg::~MessageSwitchDlg()
{
    viewport.setViewedComponent (nullptr, false);
}

void MessageSwitchDlg::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
}

void MessageSwitchDlg::resized()
{
    hintLabel.setBounds (16, 20, textWidth (hintLabel.getFont(), hintLabel.getText()) + 20, 20);
    viewport.setBounds (0, hintLabel.getBottom() + 8, getWidth(), 200);
    list.setSize (getWidth(), list.getNeededHeight());
    cancelButton.setBounds (getWidth() - 190, getHeight() - 50, 80, 30);
    okButton.setBounds (cancelButton.getRight() + 10, cancelButton.getY(), 80, 30);
}

void MessageSwitchDlg::buttonClicked (juce::Button* button)
{
    if (button == &cancelButton)
    {
        endDialog (*this, 0);
        return;
    }

    okButton.setEnabled (false);                                // until the service has answered
    MsgOptionMgr::getInstance()->setOptions (list.getOptions(), [dialog = SafePointer<MessageSwitchDlg> (this)] (bool accepted)
    {
        if (dialog != nullptr)
            dialog->showResult (accepted);
    });
}

void MessageSwitchDlg::showResult (bool accepted)
{
    if (accepted)
    {
        QNBubble::showTipOver (this, L"修改成功");
        endDialog (*this, 1);
        return;
    }

    QNBubble::showTipOver (this, L"修改失败，请稍后重试");
    okButton.setEnabled (list.collectChanges());
}

void showMessageSwitchDialog()
{
    MessageSwitchDlg content;
    CQNCommonDialog dialog (L"消息设置", &content);
    dialog.centreWithSize (480, 334);
    dialog.runModal();
}
