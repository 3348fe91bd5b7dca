#include "pages/builder/choice/ChoiceDialog.h"

#include "pages/builder/BuilderStyle.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Palette.h"

ChoiceDialog::ChoiceDialog (bool withJoin)
{
    struct Colours { int id; juce::uint32 cancel, ok; };
    static const Colours table[] = {
        { colours::buttonBackground,         0xffffffff, palette::blue }, { colours::buttonText,     0xff333333, 0xffffffff },
        { colours::buttonBackgroundOver,     0xfff7f7f9, 0xff3fa2ff }, { colours::buttonTextOver,    0xff333333, 0xffffffff },
        { colours::buttonBackgroundOn,       0xfff7f7f9, palette::blue }, { colours::buttonTextOn,   0xff333333, 0xffffffff },
        { colours::buttonBackgroundDisabled, 0xffffffff, palette::blue & 0x4cffffff }, { colours::buttonTextDisabled, 0xff333333, 0xffffffff },
        { colours::buttonOutline,            0xffcccccc, 0x00000000 }, { colours::buttonOutlineOver, palette::blue, 0x00000000 },
    };
    for (auto& c : table)
    {
        cancelButton.setColour (c.id, juce::Colour (c.cancel));
        okButton.setColour (c.id, juce::Colour (c.ok));
    }
    for (auto* button : { &cancelButton, &okButton })
    {
        button->setFont (makeYaHeiFont (18.0f));
        footer.addAndMakeVisible (button);
    }
    addAndMakeVisible (footer);
    okButton.setExplicitFocusOrder (2);                         // Tab leads to it first, though it stands last
    cancelButton.onClick = [this] { endDialog (*this, 0); };
    okButton.onClick = [this] { confirm(); };
    okButton.setEnabled (false);
    setWantsKeyboardFocus (true);
    if (withJoin)
        addJoin();
}

void ChoiceDialog::addJoin()
{
    struct Join { const wchar_t *text, *explanation; int tipOffset; };
    static const Join table[] = { { L"且", L"满足所有已选条件的股票才能入选", 24 }, { L"或", L"满足任一已选条件的股票都将入选", 94 } };

    joinTip.setColour (colours::tip, builder::dialogField);
    joinTip.setColour (colours::tipOutline, builder::dialogField);
    joinTip.setColour (colours::tipText, builder::dialogSubText);
    for (size_t i = 0; i < joins.size(); ++i)
    {
        auto& join = joins[i];
        join = std::make_unique<CRadioButton> (1000, i == 0, table[i].text);
        join->setFont (makeYaHeiFont (20.0f));
        join->setTextGap (10);
        join->setTextColour (builder::dialogText);
        join->setItemsEnabled (false);
        join->setClickable (false);
        join->addToParent (this);
        join->onSelected = [this, i]
        {
            all = i == 0;
            joinTip.showBelowWindow (this, table[i].explanation, 2000, table[i].tipOffset);
        };
    }
}

void ChoiceDialog::setAndOr (bool allOfThem)
{
    all = allOfThem;
    if (joins[0] != nullptr)
        joins[all ? 0 : 1]->setToggleState (true, juce::dontSendNotification);
}

void ChoiceDialog::confirm()
{
    endDialog (*this, 1);
}

int ChoiceDialog::run (const juce::String& title, int width, int height)
{
    setSize (width, height);
    return showComponentDialog (*this, title);
}

juce::Rectangle<int> ChoiceDialog::layoutFooter()
{
    footer.setBounds (getWidth() - 146, getHeight() - 38, 136, 28);
    okButton.setBounds (72, 0, 64, 28);
    cancelButton.setBounds (0, 0, 64, 28);
    int x = 24;
    for (auto& join : joins)
        if (join != nullptr)
        {
            join->setItemBounds ({ x, footer.getY() + 5, 50, 22 });
            x += 70;
        }
    return getLocalBounds().withTrimmedBottom (48);
}

void ChoiceDialog::paint (juce::Graphics& g)
{
    g.fillAll (builder::dialog);
}
