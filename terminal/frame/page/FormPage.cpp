#include "frame/page/FormPage.h"

#include "sys/gui/Presses.h"
#include "widgets/buttons/KeyFocus.h"

FormPage::FormPage (const juce::String& name, const juce::String& second, PageState state) : BaseComponent (name, second, std::move (state))
{
    setWantsKeyboardFocus (true);
    setFocusContainerType (FocusContainerType::keyboardFocusContainer);
    addMouseListener (this, true);
    juce::Desktop::getInstance().addFocusChangeListener (this);
}

FormPage::~FormPage()
{
    juce::Desktop::getInstance().removeFocusChangeListener (this);
}

// A click beside a field ends typing there: a code that is typed then is for the search.
void FormPage::mouseDown (const juce::MouseEvent& event)
{
    BaseComponent::mouseDown (event);
    auto* clicked = event.originalComponent;
    while (! clicked->getWantsKeyboardFocus())
        clicked = clicked->getParentComponent();
    clicked->grabKeyboardFocus();
}

bool FormPage::keyPressed (const juce::KeyPress& key)
{
    auto* focused = getCurrentlyFocusedComponent();
    if (! key.isKeyCode (juce::KeyPress::tabKey))
        return pressButton (key, *this);
    if (isParentOf (focused))
        focused->moveKeyboardFocusToSibling (! key.getModifiers().isShiftDown());
    else if (auto* first = createKeyboardFocusTraverser()->getDefaultComponent (this))
        first->grabKeyboardFocus();
    return true;
}

void FormPage::globalFocusChanged (juce::Component* focused)
{
    showsFocus = sys::gui::timeWithoutKeys() < sys::gui::timeWithoutClicks();      // whoever clicks knows where he is
    repaint();
    if (showsFocus && isParentOf (focused))
        bringIntoView (*focused);
}

void FormPage::paintOverChildren (juce::Graphics& g)
{
    if (showsFocus)
        paintFocusFrame (g, *this);
}
