/*
 * Lays out a short letter: title, greeting, body, company and date, with a button near the bottom.
 * The body is painted directly, the rest are child components. setTexts() stores the words and
 * runs the layout, which measures the body and places the lines after it; paint() then draws the
 * body in the measured area.
 */
#include "pages/message/ChangNotifyComponent.h"

#include "sys/gui/Fonts.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

// lineHeight is the least height of the body, used when it is empty.
static constexpr int noticeWidth = 900, noticeHeight = 600, lineHeight = 24;
static const juce::Colour textColour (0xff333333);

ChangNotifyComponent::ChangNotifyComponent()
    : reportButton (juce::String (L"变更报告"))
{
    // The labels need their fonts and texts before setSize(), because the layout measures them.
    buildLabels();
    setSize (noticeWidth, noticeHeight);
}

void ChangNotifyComponent::addLabel (juce::Label& label, const juce::String& text, const juce::Font& font,
                                     juce::Justification justification)
{
    label.setBorderSize (juce::BorderSize<int> (0));
    label.setFont (font);
    label.setText (text, juce::dontSendNotification);
    label.setJustificationType (justification);
    label.setColour (juce::Label::textColourId, textColour);
    addAndMakeVisible (label);
}

void ChangNotifyComponent::buildLabels()
{
    const auto left = juce::Justification::centredLeft;
    addLabel (titleLabel, L"关于变更报告的提醒通知", makeYaHeiFont (26.0f, juce::Font::bold), juce::Justification::centred);
    addLabel (greetingLabel, L"尊敬的投资者：", makeYaHeiFont (20.0f), left);
    // Company and date stay empty until setTexts() fills them.
    addLabel (companyLabel, {}, makeYaHeiFont (20.0f), left);
    addLabel (dateLabel, {}, makeYaHeiFont (20.0f), left);

    reportButton.setFont (makeYaHeiFont (18.0f));
    for (const auto id : { colours::buttonBackground, colours::buttonBackgroundOn })
        reportButton.setColour (id, juce::Colour (palette::blue));
    reportButton.setColour (colours::buttonBackgroundOver, juce::Colour (0xff3fa2ff));
    for (const auto id : { colours::buttonText, colours::buttonTextOver, colours::buttonTextOn })
        reportButton.setColour (id, juce::Colours::white);
    reportButton.onClick = [this]
    {
        // The callback is copied before the call, so it stays whole even if the receiver replaces
        // it.
        if (const auto tell = onReportClicked)
            tell();
    };
    addAndMakeVisible (reportButton);
}

void ChangNotifyComponent::setTexts (const juce::String& text, const juce::String& company, const juce::String& date)
{
    // append() adds to what is there, so the text of an earlier notice has to go first.
    content.setText ({});
    content.append (text, makeYaHeiFont (20.0f), textColour);
    companyLabel.setText (company, juce::dontSendNotification);
    dateLabel.setText (date, juce::dontSendNotification);
    // The size is unchanged, so no layout would follow by itself, yet the new body may be higher
    // and the labels wider.
    resized();
    repaint();
}

void ChangNotifyComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colour (0xffdddddd));
    g.drawHorizontalLine (70, 30.0f, (float) getWidth() - 60.0f);
    // Wrapped to the same width as in resized(); otherwise the lines could break differently and
    // run past the measured height.
    sys::gui::wrapChinese (content, (float) contentArea.getWidth()).draw (g, contentArea.toFloat());
}

void ChangNotifyComponent::resized()
{
    const auto area = getLocalBounds().reduced (38, 30);
    const auto place = [&area] (juce::Label& label, int y)
    {
        // As wide as the text needs plus 20 pixels, so a label grows with its words.
        label.setBounds (area.getX(), y, textWidth (label.getFont(), label.getText()) + 20, 22);
    };
    titleLabel.setBounds (area.withHeight (30));
    place (greetingLabel, titleLabel.getBottom() + 30);

    juce::TextLayout lines;
    lines.createLayout (sys::gui::wrapChinese (content, (float) area.getWidth()), (float) area.getWidth());
    // The height is rounded up to whole pixels. At 900 by 600 the body starts at y 117; when empty
    // it is 24 high, the company line follows at 146 and the date at 168.
    contentArea = { area.getX(), greetingLabel.getBottom() + 5, area.getWidth(),
                    juce::jmax (lineHeight, (int) std::ceil (lines.getHeight())) };
    place (companyLabel, contentArea.getBottom() + 5);
    place (dateLabel, companyLabel.getBottom());
    // Tied to the bottom edge, not to the text: at a height of 600 it starts at y 490 whatever the
    // length of the body.
    reportButton.setBounds ((getWidth() - 160) / 2, getHeight() - 110, 160, 32);
}

void showChangeNotice (std::shared_ptr<ChangNotifyComponent>& panel, std::shared_ptr<CQNCommonDialog>& dialog,
                       const juce::String& content, const juce::String& company, const juce::String& date)
{
    // The panel must exist already, and the caller must keep it as long as the dialog, which gets
    // a plain pointer. A dialog held from an earlier notice is let go here.
    dialog = std::make_shared<CQNCommonDialog> (juce::String (L"系统通知"), panel.get());
    panel->setTexts (content, company, date);
    // before it shows: later its window would be made anew
    dialog->setAlwaysOnTop (true);
    dialog->setSize (noticeWidth, noticeHeight);
    dialog->showNonModal (false);
}
