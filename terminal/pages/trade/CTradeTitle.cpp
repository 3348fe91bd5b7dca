#include "pages/trade/CTradeTitle.h"

#include "data/trade/CTradeData.h"
#include "widgets/looks/CImageMgr.h"

CUpDownBtn::CUpDownBtn()  { ImageSetMgr::setButtonImages (this, pictures::up); }

void CUpDownBtn::setShowingUp (bool up)
{
    if (std::exchange (showingUp, up) != up) ImageSetMgr::setButtonImages (this, up ? pictures::up : pictures::down);
}

void CUpDownBtn::clicked()
{
    const bool before = showingUp;
    setShowingUp (! before);
    if (const auto tell = onToggled) tell (before);
}

bool CUpDownBtn::keyPressed (const juce::KeyPress& key)
{
    return key.isKeyCode (juce::KeyPress::returnKey) || juce::ImageButton::keyPressed (key);
}

void CImageBtn::setImage (const juce::Image& image)
{
    if (image.isNull()) return;
    picture.setImage (image);
    picture.setInterceptsMouseClicks (false, false);
    addAndMakeVisible (picture);
    resized();
}

void CImageBtn::resized()
{
    CHvButton::resized();
    picture.setBounds (picture.getImage().getBounds().withPosition (6, (getHeight() - picture.getImage().getHeight()) / 2));
}

//==============================================================================
CTradeTitle::CTradeTitle()
{
    using namespace colours;
    ImageSetMgr::setButtonImages (&closeButton, pictures::close);
    closeButton.onClick = [this] { if (onClose) onClose(); };
    upDown.onToggled = [this] (bool larger) { if (onUpDownToggled) onUpDownToggled (larger); };
    lockButton.onClick = [this] { if (onLock) onLock(); };
    refreshButton.onClick = [this] { if (onRefresh) onRefresh(); };

    for (auto* button : std::initializer_list<CHvButton*> { &nameLabel, &accountLabel, &refreshButton, &lockButton })
    {
        button->setFont (makeYaHeiFont (17.0f));
        trade::setColours (*button, { { buttonText, trade::caption }, { buttonTextOver, trade::caption }, { buttonBackground, juce::Colour() },
                                      { buttonBackgroundOver, juce::Colour() }, { buttonBackgroundOn, juce::Colour() } });
    }
    lockButton.setBorderThickness (0.5f);
    trade::setColours (lockButton, { { buttonTextOver, juce::Colour (0xff0078ff) }, { buttonOutline, trade::caption }, { buttonOutlineOver, trade::caption } });
    const auto pale = trade::blue.withAlpha (0.8f);
    trade::setColours (refreshButton, { { buttonText, trade::blue }, { buttonTextOver, pale }, { buttonOutline, trade::blue }, { buttonOutlineOver, pale } });

    std::vector<juce::Image> pictures;
    CImageMgr::getInstance()->getImages (pictures::lock2, pictures);
    if (! pictures.empty()) lockButton.setImage (pictures.front());

    for (auto* child : std::initializer_list<juce::Component*> { &closeButton, &upDown, &nameLabel, &accountLabel, &refreshButton, &lockButton })
    {
        child->setWantsKeyboardFocus (false);
        child->setMouseClickGrabsKeyboardFocus (false);         // a price goes on where it was begun
        child->addMouseListener (this, false);
        addAndMakeVisible (child);
    }
    trade::setColours (accountTip, { { tipText, trade::caption }, { tip, juce::Colour (0xff26292f) } });

    if (auto* session = CTradeData::getInstance())
        accountsCallback = session->onAccountsChanged.add ([this] { showAccount(); });
    showAccount();
}

CTradeTitle::~CTradeTitle()
{
    if (auto* session = CTradeData::getInstance()) session->onAccountsChanged.remove (accountsCallback);
}

void CTradeTitle::showAccount()
{
    const auto* session = CTradeData::getInstance();
    if (session == nullptr) return;
    accountLabel.setButtonText (juce::String (session->getOperatorInfo().operatorCode));
    nameLabel.setButtonText (juce::String (session->getCurrentAccount().secuAcctName));
}

void CTradeTitle::mouseEnter (const juce::MouseEvent& event)
{
    if (event.eventComponent == &accountLabel && getAccountText().isNotEmpty())
        accountTip.showTip (&accountLabel, getAccountText(), TipComponentExx::below, 125, 50, 100000);
    else
        accountTip.setVisible (false);
}

void CTradeTitle::resized()
{
    const auto place = [this] (juce::ImageButton& button, int right)
    {
        const auto picture = button.getNormalImage().getBounds();
        button.setBounds (right - picture.getWidth(), (getHeight() - picture.getHeight()) / 2, picture.getWidth(), picture.getHeight());
    };
    place (closeButton, getWidth());
    place (upDown, closeButton.getX() - 3);
    nameLabel.setBounds (getWidth() - 190, (getHeight() - 20) / 2, 90, 20);
    accountLabel.setBounds (nameLabel.getX() - 98, nameLabel.getY(), 90, 20);
    lockButton.setBounds (accountLabel.getX() - 80, (getHeight() - 20) / 2, 70, 20);
    refreshButton.setBounds (12, lockButton.getY(), 44, 20);
}
