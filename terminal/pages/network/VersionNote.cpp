#include "pages/network/VersionNote.h"

#include "settings/Constants.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static const juce::Colour darkText (0xff333333);

juce::String formatVersionNote (const juce::String& note)
{
    return note.trimCharactersAtStart ("$").replace ("$", "\r\n").removeCharacters (" ");
}

static void makeBlue (CHvButton& button)
{
    const juce::Colour blue (palette::blue);
    button.setFont (makeYaHeiFont (17.0f));
    button.setColour (colours::buttonText, juce::Colours::white);
    button.setColour (colours::buttonTextOver, juce::Colours::white);
    button.setColour (colours::buttonBackground, blue);
    button.setColour (colours::buttonBackgroundOver, blue.withAlpha (0.4f));
}

//==============================================================================

CTipInfoComponent::CTipInfoComponent()
{
    addAndMakeVisible (heading);
    heading.setText (L"发现新版本", juce::dontSendNotification);
    heading.setFont (makeYaHeiFont (20.0f));
    heading.setColour (juce::Label::textColourId, darkText);
    heading.setBorderSize ({});

    addAndMakeVisible (text);
    text.setMultiLine (true, true);
    text.setReadOnly (true);
    text.setCaretVisible (false);
    text.setScrollbarsShown (true);
    text.setLineSpacing (1.2f);
    text.setFont (makeYaHeiFont (17.0f));
    text.setColour (juce::TextEditor::textColourId, juce::Colour (0xff555555));
    for (const int id : { juce::TextEditor::backgroundColourId, juce::TextEditor::highlightColourId, juce::TextEditor::outlineColourId,
                          juce::TextEditor::focusedOutlineColourId })
        text.setColour (id, juce::Colours::transparentBlack);
}

void CTipInfoComponent::setVersionNoteText (const juce::String& note)
{
    text.setText (formatVersionNote (note), true);
    text.moveCaretToTop (false);
}

void CTipInfoComponent::resized()
{
    auto area = getLocalBounds().withTrimmedTop (20).reduced (18, 0);
    heading.setBounds (area.removeFromTop (20));
    text.setBounds (area.reduced (0, 6));
}

TipNewVersionComponent::TipNewVersionComponent (const juce::String& note, bool isRequired)
{
    setSize (480, 160);
    onChoice = [this] (Choice choice) { endDialog (*this, choice); };
    addAndMakeVisible (info);
    if (note.isNotEmpty())
        info.setVersionNoteText (note);

    addAndMakeVisible (now);
    makeBlue (now);
    now.onClick = [this] { onChoice (upgradeNow); };

    addChildComponent (later);
    later.setVisible (! isRequired);
    later.setFont (makeYaHeiFont (17.0f));
    for (const int id : { colours::buttonText, colours::buttonTextOver })
        later.setColour (id, darkText);
    for (const int id : { colours::buttonBackground, colours::buttonBackgroundOver })
        later.setColour (id, juce::Colours::transparentBlack);
    for (const int id : { colours::buttonOutline, colours::buttonOutlineOver })
        later.setColour (id, juce::Colour (0xffcccccc));
    later.onClick = [this] { onChoice (upgradeLater); };
    resized();
}

void TipNewVersionComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
}

void TipNewVersionComponent::resized()
{
    info.setBounds (getLocalBounds().withHeight (120));
    now.setBounds (getWidth() - 112, 120, 96, 28);
    later.setBounds (now.getBounds().translated (-104, 0));
}

CTipSuccessComponent::CTipSuccessComponent()
{
    setSize (480, 160);
    setWantsKeyboardFocus (true);
    addAndMakeVisible (okButton);
    makeBlue (okButton);
    okButton.onClick = [this] { endDialog (*this, 0); };
    okButton.setExplicitFocusOrder (1);
    resized();
}

void CTipSuccessComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (darkText);
    g.setFont (makeYaHeiFont (20.0f));
    g.drawText (juce::String (L"当前版本已为最新版本：") + PROGRAM_VERSION, 20, 22, getWidth() - 20, 20, juce::Justification::centredLeft);
}

void CTipSuccessComponent::resized()
{
    okButton.setBounds (getWidth() - 112, 122, 96, 28);
}

//==============================================================================

static const juce::String title (L"检查更新");

static int runModally (juce::Component& content, bool onTop)
{
    CQNCommonDialog dialog (title, &content);
    dialog.escapeCloses = ! onTop;
    return dialog.runModalOnTop (onTop);
}

TipNewVersionComponent::Choice showOffer (const juce::String& note, bool isRequired)
{
    TipNewVersionComponent content (note, isRequired);
    return TipNewVersionComponent::Choice (runModally (content, isRequired));
}

std::shared_ptr<juce::Component> showOfferBeside (const juce::String& note, std::function<void (TipNewVersionComponent::Choice)> answer)
{
    struct Offer
    {
        explicit Offer (const juce::String& text) : content (text, false) {}
        TipNewVersionComponent content;
        CQNCommonDialog dialog { title, &content };
    };
    auto offer = std::make_shared<Offer> (note);
    offer->content.onChoice = answer;
    offer->dialog.onHide = [answer] { answer (TipNewVersionComponent::closed); };
    offer->dialog.showNonModal (false);
    return { offer, &offer->dialog };
}

void showUpToDate()
{
    CTipSuccessComponent content;
    runModally (content, false);
}
