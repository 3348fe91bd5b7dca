/*
 * Shows a table of facts about the program and the machine, with a button that copies them as text
 * and a statement below. The table pairs each caption with a function that reads its value, and
 * labels are matched to it by index. The first pass fills every row; after that a timer reads just
 * the last one again.
 */
#include "pages/message/AboutComponent.h"

#include "data/trade/CTradeData.h"
#include "settings/Constants.h"
#include "sys/Files.h"
#include "sys/Machine.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

using juce::Colour;

static const juce::String statement (L"声明：行情板块所对应标的的行情数据为非标准的交易所下发数据，是由ZP自行按\n照成分股分类规则进行计算的，存在与其它第三方数据源不一致的情况。如用户需要在\n策略中使用，应自行评估该数据的合理性。ZP不承担相应结果。\n");

// "NA" is shown as a blank. Other text is taken as UTF-8.
static juce::String shown (const std::string& text)     { return text == "NA" ? juce::String() : juce::String::fromUTF8 (text.c_str()); }

// One row of the table. Each reader takes the trade data, even where it doesn't use it, so that
// all fit one plain function pointer; the lambdas therefore can't capture anything.
struct AboutRow
{
    const wchar_t* caption;
    std::string (*read) (CTradeData&);
};

// The public address must stay last, because the timer refreshes the last row alone.
static const AboutRow rows[] = {
    { L"程序版本:",     [] (CTradeData&) { return std::string (PROGRAM_VERSION); } },
    { L"操作系统版本:", [] (CTradeData&) { return sys::systemName(); } },
    { L"主机名称:",     [] (CTradeData& trade) { return trade.getComputerName(); } },
    { L"运行目录:",     [] (CTradeData&) { return sys::fs::current_path().string(); } },
    { L"CPU序列号:",    [] (CTradeData& trade) { return trade.getCpuId(); } },
    { L"硬盘序列号:",   [] (CTradeData& trade) { return trade.getVolumeSerial(); } },
    { L"硬盘分区信息:", [] (CTradeData& trade) { return trade.getDiskInfo(); } },
    { L"系统卷标号:",   [] (CTradeData& trade) { return trade.getSystemVolumeInfo(); } },
    { L"MAC地址:",      [] (CTradeData& trade) { return trade.getMacAddress(); } },
    { L"本地IP:",       [] (CTradeData& trade) { return trade.getLocalAddress(); } },
    { L"外网IP:",       [] (CTradeData& trade) { return trade.getPublicAddress(); } } };

AboutComponent::AboutComponent() : copyButton (juce::String (L"复制"))
{
    // A row added to the table needs rowCount raised in the header, or this stops the build.
    static_assert (std::size (rows) == rowCount);
    // Must come before setSize(), whose layout takes the logo's place from the size of the image.
    ImageSetMgr::setImage (&logo, pictures::logoAbout);
    addAndMakeVisible (logo);
    for (size_t i = 0; i < rowCount; ++i)
    {
        addLabel (captions[i], rows[i].caption, 22.0f, Colour (0xff777777), juce::Justification::centredRight);
        addLabel (values[i], {}, 22.0f, Colour (0xff333333), juce::Justification::centredLeft);
        // Long values are squeezed to 70 percent of their width before they are cut off.
        values[i].setMinimumHorizontalScale (0.7f);
    }
    copyButton.setFont (makeYaHeiFont (20.0f));
    for (const auto id : { colours::buttonBackground, colours::buttonBackgroundOver })
        copyButton.setColour (id, Colour (palette::blue));
    copyButton.onClick = [this] { copyInfo(); };
    addAndMakeVisible (copyButton);
    addLabel (statementLabel, statement.trimEnd(), 16.0f, Colour (0xff999999), juce::Justification::topLeft);
    setWantsKeyboardFocus (true);
    setSize (500, 520);
    // Called by hand before the timer starts, which is how timerCallback() knows that it has to
    // fill all rows.
    timerCallback();
    startTimer (500);
}

void AboutComponent::addLabel (juce::Label& label, const juce::String& text, float height, Colour colour, juce::Justification justification)
{
    label.setBorderSize ({});
    label.setFont (makeYaHeiFont (height));
    label.setText (text, juce::dontSendNotification);
    label.setJustificationType (justification);
    label.setColour (juce::Label::textColourId, colour);
    addAndMakeVisible (label);
}

void AboutComponent::timerCallback()
{
    auto* trade = CTradeData::getInstance();
    if (trade == nullptr)
        return;
    // On the first call the timer isn't running and i goes from 0 to 10; on later ticks it starts
    // at 10, so the other ten values are read once.
    for (size_t i = isTimerRunning() ? rowCount - 1 : 0; i < rowCount; ++i)
    {
        values[i].setText (shown (rows[i].read (*trade)), juce::dontSendNotification);
        values[i].setTooltip (values[i].getText());             // a long path is cut off
    }
}

void AboutComponent::copyInfo()
{
    juce::StringArray lines;
    // Copies the full text of each label, even where the display cuts it off. A value shown as
    // blank leaves just its caption.
    for (size_t i = 0; i < rowCount; ++i)
        lines.add (captions[i].getText() + values[i].getText());
    juce::SystemClipboard::copyTextToClipboard (lines.joinIntoString ("\n"));
    QNBubble::showTipOver (this, L"复制到剪切板成功", QNBubble::plain, 2000);
}

void AboutComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (Colour (0xfff6f7f9));
    // Follows the statement label, so the grey band moves with the layout and reaches the bottom
    // edge.
    g.fillRect (getLocalBounds().withTop (statementLabel.getY() - 10));
}

void AboutComponent::resized()
{
    auto area = getLocalBounds().withTrimmedTop (24);
    const auto image = logo.getImage().getBounds();
    logo.setBounds (area.removeFromTop (image.getHeight()).withSizeKeepingCentre (image.getWidth(), image.getHeight()));
    area.removeFromTop (10);
    // At a width of 500 the captions take x 0 to 170 and the values 180 to 500, a gap of 10. Both
    // columns are cut from the same area and step down by 24, which keeps captions and values
    // level.
    auto left = area.removeFromLeft (170), right = area.removeFromRight (320);
    for (size_t i = 0; i < rowCount; ++i)
    {
        captions[i].setBounds (left.removeFromTop (24));
        values[i].setBounds (right.removeFromTop (24));
    }
    // Placed from the last value downwards: with a logo of height h the rows end at 298 + h, the
    // button starts at 313 + h and the statement at 361 + h.
    copyButton.setBounds ((getWidth() - 96) / 2, values.back().getBottom() + 15, 96, 28);
    statementLabel.setBounds (12, copyButton.getBottom() + 20, getWidth() - 24, 60);
}

void showAboutDialog()
{
    // Declared before the dialog, so it is destroyed after the dialog that points to it.
    AboutComponent content;
    CQNCommonDialog dialog (L"关于", &content);
    dialog.runModal();
}
