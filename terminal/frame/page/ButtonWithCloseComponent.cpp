#include "frame/page/ButtonWithCloseComponent.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

static constexpr int widestTitle = 77;

static void showImage (juce::ImageButton& button, const juce::Image& image, bool inAllStates)
{
    const juce::Image other = inAllStates ? image : juce::Image();
    button.setImages (false, true, true, image, 1.0f, {}, other, 1.0f, {}, other, 1.0f, {});
}

ButtonWithCloseComponent::ButtonWithCloseComponent (Listener* owner, const OpenPageInfo& info)
    : captionButton (owner != nullptr ? owner->getTabTitle (info) : juce::String (" "), 0), page (info), listener (owner)
{
    addMouseListener (this, true);

    if (page.icon.isValid())
    {
        iconButton = std::make_unique<juce::ImageButton>();
        iconButton->addListener (this);
        showImage (*iconButton, page.icon, true);
        addAndMakeVisible (*iconButton);
    }

    captionButton.addListener (this);

    for (int id : { 0x0a000010, 0x0a000011, 0x0a000012 })
        captionButton.setColour (id, juce::Colours::transparentBlack);

    addAndMakeVisible (captionButton);

    if (! CPageMgr::isHomePage (page.fileName))
    {
        closeButton = std::make_unique<juce::ImageButton>();
        closeButton->addListener (this);
        addAndMakeVisible (*closeButton);
    }

    lookAndFeelChanged();
    setSize (100, 20);
}

ButtonWithCloseComponent::~ButtonWithCloseComponent()
{
    removeMouseListener (this);
}

void ButtonWithCloseComponent::setSelected (bool shouldBeSelected)
{
    selected = shouldBeSelected;

    // The titles of web pages and of the stock page follow their content.
    if (selected && page.kind != 0 && listener != nullptr)
    {
        captionButton.setButtonText (listener->getTabTitle (page));
        resized();
    }

    applyLook();
}

void ButtonWithCloseComponent::lookAndFeelChanged()
{
    std::vector<juce::Image> images;
    CImageMgr::getInstance()->getImages (pictures::tabClose, images);

    if (images.size() >= 2)
    {
        closeImage = images[0];
        closeImageSelected = images[1];
    }

    applyLook();
}

void ButtonWithCloseComponent::applyLook()
{
    const auto text = findColour (int (selected ? 0xa1010306 : hover ? 0xa1010305 : 0xa1010304));
    captionButton.setColour (0x0a000013, text);
    captionButton.setColour (0x0a000014, selected ? text : findColour (int (0xa1010305)));
    captionButton.setFont (makeYaHeiFont (19, selected ? juce::Font::bold : juce::Font::plain));

    if (closeButton != nullptr)
        showImage (*closeButton, selected ? closeImageSelected : closeImage, false);

    repaint();
}

void ButtonWithCloseComponent::paint (juce::Graphics& g)
{
    g.fillAll (findColour (int (selected ? 0xa1010302 : hover ? 0xa1010303 : 0xa1010301)));
    g.setColour (findColour (int (0xa1010300)));
    g.fillRect (getWidth() - 1, 0, 1, getHeight());
}

void ButtonWithCloseComponent::resized()
{
    if (iconButton != nullptr)
        iconButton->setBounds (5, (getHeight() - 18) / 2 + 1, 18, 18);

    const auto cross = closeButton != nullptr ? closeImage.getWidth() : 0;
    const auto widest = closeButton != nullptr ? widestTitle - cross - 5 : widestTitle;
    const auto wanted = textWidth (captionButton.getFont(), captionButton.getButtonText()) + 18;
    captionButton.setBounds (8, 0, juce::jmin (widest, wanted) + 4, getHeight());

    if (closeButton != nullptr)
        closeButton->setBounds (captionButton.getRight(), juce::jmax (0, (getHeight() - cross) / 2), cross, cross);

    setSize (closeButton != nullptr ? closeButton->getRight() + 5 : captionButton.getRight(), getHeight());
}

// The owner may delete the tab, and the button that called has still work to do.
void ButtonWithCloseComponent::report (int command)
{
    juce::MessageManager::callAsync ([tab = SafePointer<ButtonWithCloseComponent> (this), command]
    {
        if (tab != nullptr && tab->listener != nullptr)
            tab->listener->tabCommand (tab, command);
    });
}

void ButtonWithCloseComponent::mouseDown (const juce::MouseEvent& event)
{
    if (closeButton != nullptr && closeButton->isShowing() && event.getEventRelativeTo (this).x >= getWidth() - 20)
        report (closePage);
}

void ButtonWithCloseComponent::buttonClicked (juce::Button* button)
{
    if (button == &captionButton && ! selected)
        report (selectPage);
}

void ButtonWithCloseComponent::buttonStateChanged (juce::Button* button)
{
    if (button == iconButton.get())
        return;

    hover = button->getState() != juce::Button::buttonNormal;
    applyLook();
}
