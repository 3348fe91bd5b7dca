/*
 * Lists agreements on the left and shows the chosen one on the right, either to be ticked and
 * signed or just read. A copy of the fetched list carries the user's ticks, and the action button
 * in signing mode depends on them. In signing mode a fetch must be answered before there is
 * anything to show, while reading mode starts from what is already known. The service object at
 * the end keeps one signing component across dialogs and passes its load results on.
 */
#include "pages/login/UserAgreementComponent.h"

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

using juce::Colour;

static constexpr int listWidth = 200, footerHeight = 72;
static const Colour lineColour (0xffdddddd), darkText (0xff333333);

AgreementContentComponent::AgreementContentComponent()
{
    text.setPopupMenuEnabled (false);
    text.setIndents (9, 4);
    addAndMakeVisible (text);
}

void AgreementContentComponent::setAgreement (const CustomerAgreement& one)
{
    agreement = one;
    // The text goes to a child that scrolls by itself; title and date are painted here, hence the
    // repaint.
    text.setText (agreement.agreementMainText);
    repaint();
}

void AgreementContentComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (darkText);
    g.setFont (makeYaHeiFont (25.0f, juce::Font::bold));
    g.drawText (agreement.agreementTitle, 20, 30, getWidth() - 40, 30, juce::Justification::centred);
    g.setColour (Colour (0xff555555));
    g.setFont (makeYaHeiFont (20.0f));
    g.drawText (agreement.effectiveDate, 20, 65, getWidth() - 40, 30, juce::Justification::centred);
    g.setColour (lineColour);
    g.fillRect (20, 104, getWidth() - 40, 1);
}

void AgreementContentComponent::resized()
{
    text.setBounds (20, 119, getWidth() - 22, getHeight() - 119);
}

//==============================================================================

UserAgreementComponent::UserAgreementComponent (Mode m)
    : mode (m), readBox (L"我已阅读并同意本协议"), actionButton (addBlueHvButton (this, mode == toSign ? L"确认签署" : L"关闭", makeYaHeiFont (16.0f), true))
{
    list.onClick = [this] (int index, auto&) { onListItemClicked (index); };
    listViewport.setViewedComponent (&list, false);
    listViewport.setScrollBarsShown (true, false);
    listViewport.setScrollBarThickness (8);
    listViewport.setWantsKeyboardFocus (false);
    addAndMakeVisible (listViewport);

    readBox.setColour (juce::ToggleButton::textColourId, darkText);
    readBox.onClick = [this] { onReadTicked(); };
    readBox.setExplicitFocusOrder (1);                          // the button follows; then what there is to read
    actionButton->setExplicitFocusOrder (2);
    actionButton->setColour (colours::buttonBackgroundDisabled, Colour (palette::blue).withAlpha (0.3f));
    actionButton->onClick = [this] { onActionClicked(); };

    // A request may be answered after the dialog has opened. Such a reply changes nothing on
    // screen and isn't passed on, because filling the list again would drop the ticks.
    data.onLoaded = [this] (bool ok)
    {
        if (isOpen())
            return;
        populate();
        if (const auto tell = onAgreementsLoaded)
            tell (ok);
    };
    data.onSigned = [this] (bool ok, const juce::String& msg) { onDataSigned (ok, msg); };

    // Signing mode stays empty until a reply fills it. The tick box is added in that mode alone,
    // so in reading mode it has no parent and doesn't show.
    if (mode == toSign)
        addAndMakeVisible (readBox);
    else
        populate();
    updateSignButton();
    setSize (900, 570);
}

// Not while the user reads: his ticks would be lost, and the dialog would be asked for a second time.
void UserAgreementComponent::requestAgreements()
{
    if (! isOpen())
        data.fetch();
}

void UserAgreementComponent::populate()
{
    // This is a copy, so a tick here doesn't count as a signature: isAllSigned() looks at the
    // shared list, which changes when the service confirms.
    shown = UserAgreementData::agreements();
    isSigning = false;
    // Views are kept by position, so those of the old list would show the wrong agreement under
    // the new one.
    views.clear();
    juce::StringArray captions;
    for (const auto& one : shown)
        captions.add (one.caption);
    list.setItems (captions, makeYaHeiFont (18.0f));
    // The list's height depends on its captions, so it is laid out again before the first entry is
    // selected.
    resized();
    list.setSelectedIndex (0);
    readBox.setVisible (mode == toSign && ! shown.empty());
    updateSignButton();
}

void UserAgreementComponent::onListItemClicked (int index)
{
    current = index;
    // The lookup itself adds an empty entry for a new index; the block below fills it at once, so
    // no null view stays in the map.
    auto& view = views[index];
    if (view == nullptr)
    {
        view = std::make_unique<AgreementContentComponent>();
        view->setAgreement (shown[size_t (index)]);
        addChildComponent (*view);
    }
    for (auto& [place, other] : views)
        other->setVisible (place == index);
    // The one box serves all agreements and takes over the tick of the one now shown. No
    // notification, as the user hasn't clicked it.
    readBox.setToggleState (shown[size_t (index)].selectStatus, juce::dontSendNotification);
    // A view made just now has no bounds yet.
    resized();
}

void UserAgreementComponent::onReadTicked()
{
    // With an empty list, current is still 0 and points at nothing.
    if (juce::isPositiveAndBelow (current, int (shown.size())))
        shown[size_t (current)].selectStatus = readBox.getToggleState();
    updateSignButton();
}

bool UserAgreementComponent::allTicked() const
{
    // std::all_of is true for an empty range, so without the first test the button would be
    // enabled with nothing to sign.
    return ! shown.empty() && std::all_of (shown.begin(), shown.end(), [] (auto& one) { return one.selectStatus; });
}

void UserAgreementComponent::updateSignButton()
{
    // Closing is possible at any time in reading mode. Signing needs every tick and no signature
    // under way, which prevents a second request by double click.
    actionButton->setEnabled (mode == toRead || (allTicked() && ! isSigning));
}

void UserAgreementComponent::onActionClicked()
{
    if (mode == toRead)
        return endDialog (*this, 0);
    // False when nobody is signed in: then nothing is under way and the button stays enabled.
    isSigning = data.sign();
    updateSignButton();
    // Gives the user the button back if no answer comes within 20000 ms. The number ties the timer
    // to its own attempt: if attempt 1 fails and the user starts attempt 2, the timer of 1 finds
    // signature at 2 and does nothing. The SafePointer covers a component that has ended
    // meanwhile.
    juce::Timer::callAfterDelay (longestWait, [alive = SafePointer<UserAgreementComponent> (this), number = ++signature]
    {
        if (alive != nullptr && alive->isSigning && alive->signature == number)
            alive->onDataSigned (false, L"服务器无响应，请稍后重试");
    });
}

// Ends an attempt, whether the service answered or the wait ran out. After a failure the ticks
// stay, so the user can try again at once.
void UserAgreementComponent::onDataSigned (bool ok, const juce::String& msg)
{
    isSigning = false;
    updateSignButton();
    // The 1 becomes the result of showAgreementDialog(). A failure is told only while the dialog
    // is still there to show it.
    if (ok)
        endDialog (*this, 1);
    else if (isOpen())
        QNBubble::showTipOver (this, msg.isEmpty() ? juce::String (L"签署失败，请稍后重试") : msg, QNBubble::bad);
}

void UserAgreementComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (lineColour);
    g.fillRect (listWidth, 0, 1, getHeight());
    g.setColour (juce::Colours::black);
    g.setFont (makeYaHeiFont (20.0f));
    if (shown.empty())
        g.drawText (L"暂无数据", getLocalBounds().withTrimmedLeft (220), juce::Justification::centred);
}

bool UserAgreementComponent::keyPressed (const juce::KeyPress& key)
{
    // Uses find() because operator[] would leave a null view in the map when nothing has been
    // shown yet.
    const auto view = views.find (current);
    return view != views.end() && view->second->keyPressed (key);
}

void UserAgreementComponent::resized()
{
    listViewport.setBounds (0, 3, listWidth, getHeight() - 3);
    // Measured at full width first. If that overflows, the scroll bar takes 8 of the 200 pixels,
    // and the height is asked again for 192, where captions may need more room. The list is at
    // least as high as the viewport.
    const bool scrolls = list.getHeightForWidth (listWidth) > listViewport.getHeight();
    const int width = listWidth - (scrolls ? listViewport.getScrollBarThickness() : 0);
    list.setSize (width, juce::jmax (listViewport.getHeight(), list.getHeightForWidth (width)));
    // Starts one pixel past the dividing line. At 900 by 570 this is x 201 to 900 and 498 high;
    // its centre is 550, so the button starts at x 470.
    const auto area = getLocalBounds().withTrimmedLeft (listWidth + 1).withTrimmedBottom (footerHeight);
    for (auto& [place, view] : views)
        view->setBounds (area);
    readBox.setBounds (220, getHeight() - 43, 200, 25);
    actionButton->setBounds (area.getCentreX() - 80, getHeight() - 46, 160, 32);
}

//==============================================================================

int showAgreementDialog (UserAgreementComponent::Mode mode, UserAgreementComponent& component)
{
    CQNCommonDialog dialog (mode == UserAgreementComponent::toSign ? L"协议签署" : L"查看协议", &component);
    dialog.centreWithSize (900, 600);
    return dialog.runModal();                                  // a notice may lie there already
}

int showAgreementViewer()
{
    // Declared before the dialog runs and destroyed after it. Nothing is fetched here; the list is
    // the one last loaded for this user.
    UserAgreementComponent component (UserAgreementComponent::toRead);
    return showAgreementDialog (UserAgreementComponent::toRead, component);
}

namespace {

// Adapts the signing component to the service interface. The component exists from the start,
// because it must receive the reply before a dialog is opened.
struct Agreements : AgreementService
{
    Agreements()
    {
        // onLoaded is looked up when the reply arrives, so it may be set after construction.
        component->onAgreementsLoaded = [this] (bool ok) { if (const auto tell = onLoaded) tell (ok); };
    }

    void requestAgreements() override   { component->requestAgreements(); }
    bool isAllSigned() override         { return component->isAllSigned(); }

    int showDialog() override
    {
        const auto held = component;                            // this object may end while the dialog runs
        return showAgreementDialog (UserAgreementComponent::toSign, *held);
    }

    const std::shared_ptr<UserAgreementComponent> component = std::make_shared<UserAgreementComponent> (UserAgreementComponent::toSign);
};

}

std::unique_ptr<AgreementService> makeAgreements()
{
    return std::make_unique<Agreements>();
}
