#include "pages/login/CExitLoginComponent.h"

#include "analytics/Analytics.h"
#include "data/trade/CTradeData.h"
#include "frame/PageServices.h"
#include "frame/page/CPageMgr.h"
#include "sys/Files.h"
#include "sys/Writer.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

// What would be lost comes first.
static juce::String questionText (const juce::String& otherwise)
{
    juce::String lost;
    if (CPageMgr::getInstance()->hasUnsavedWork ("createStrategy.json"))
        lost << L"正在创建的策略尚未保存，\n";
    if (callService ("formula editor", pageServices().isFormulaUnsaved))
        lost << L"正在修改的公式尚未保存，\n";
    if (const auto why = sys::whyUnsaved())
        lost << L"有修改尚未保存：" << juce::String::fromUTF8 (sys::reasonText (why).c_str()) << L"，\n";
    if (const auto* trade = CTradeData::getInstance(); trade != nullptr && trade->isCommandUnderWay())      // behind a slow broker's lists it would never go out
        lost << L"有交易请求尚无结果，";
    return lost.isEmpty() ? otherwise : lost + L"确定要退出吗？";
}

CExitLoginComponent::CExitLoginComponent (const juce::String& otherwise) : exitButton (juce::String (L"退出")), cancelButton (juce::String (L"取消"))
{
    struct Look { CHvButton& button; juce::uint32 background, over, on, text; };
    for (const auto& look : { Look { exitButton, 0xffffffff, 0xfff7f7f9, 0xfff7f7f9, 0xff333333 }, Look { cancelButton, palette::blue, 0xff3fa2ff, palette::blue, 0xffffffff } })
    {
        look.button.setFont (makeYaHeiFont (18.0f));
        for (const auto& [id, colour] : { std::pair (colours::buttonBackground, look.background), std::pair (colours::buttonBackgroundOver, look.over),
                                          std::pair (colours::buttonBackgroundOn, look.on), std::pair (colours::buttonOutline, juce::uint32 (0xffcccccc)),
                                          std::pair (colours::buttonOutlineOver, juce::uint32 (palette::blue)), std::pair (colours::buttonText, look.text),
                                          std::pair (colours::buttonTextOver, look.text), std::pair (colours::buttonTextOn, look.text) })
            look.button.setColour (id, juce::Colour (colour));
        addAndMakeVisible (look.button);
    }
    exitButton.onClick = [this]
    {
        sys::analytics::track ("$AppEnd", { { "$event_duration", std::int64_t (100) }, { "$screen_name", std::string() }, { "$title", std::string() } });
        endDialog (*this, 1);
    };
    cancelButton.onClick = [this] { endDialog (*this, 0); };
    cancelButton.setExplicitFocusOrder (1);                     // a Return too many ends nothing

    ImageSetMgr::setImage (&picture, pictures::exit);
    addAndMakeVisible (picture);
    question.setText (questionText (otherwise), juce::dontSendNotification);
    question.setFont (makeYaHeiFont (22.0f));
    question.setColour (juce::Label::textColourId, juce::Colour (0xff333333));
    question.setJustificationType (juce::Justification::centred);
    addAndMakeVisible (question);
    setSize (400, 278);
}

void CExitLoginComponent::resized()
{
    exitButton.setBounds (100, 229, 94, 28);
    cancelButton.setBounds (exitButton.getRight() + 8, 229, 94, 28);
    const auto image = picture.getImage().getBounds();
    picture.setBounds (image.withPosition ((getWidth() - image.getWidth()) / 2, 54));
    question.setBounds (0, picture.getBottom() + 4, getWidth(), exitButton.getY() - picture.getBottom() - 8);
}

bool showExitLoginDialog (const juce::String& question)
{
    CExitLoginComponent content (question);
    if (! content.hasQuestion())
        return true;

    CQNCommonDialog dialog (L"退出程序", &content);
    dialog.setDragAnywhere (true);
    dialog.centreWithSize (402, 310);
    return dialog.runModal() != 0;
}
