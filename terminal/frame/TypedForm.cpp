#include "frame/TypedForm.h"

#include <juce_gui_extra/juce_gui_extra.h>

#include "frame/page/BaseContent.h"
#include "sys/gui/HeldKeys.h"
#include "sys/gui/Presses.h"

static juce::Component::SafePointer<juce::Component> field;     // that was typed in last

static struct : juce::FocusChangeListener, juce::MouseListener
{
    // A web page tells of a click only by taking the keys.
    void globalFocusChanged (juce::Component* now) override
    {
        if (now == nullptr || dynamic_cast<juce::Button*> (now) != nullptr)
            return;
        auto* label = dynamic_cast<juce::Label*> (now->getParentComponent());       // its editor goes with the keys
        if (now->findParentComponentOfClass<TypedForm>() != nullptr)
            field = label != nullptr ? label : now;
        else if (dynamic_cast<juce::XEmbedComponent*> (now) != nullptr && now->findParentComponentOfClass<BaseContent>() != nullptr)
        {
            if (field != nullptr && field->isShowing() && sys::gui::mayClickBeSecond())         // it was for the dialog that stood there
                return sys::gui::returnKeys (field);
            field = nullptr;
        }
    }

    // A click into the menus, the status bar or another window changes nothing: he has only looked at something else.
    void mouseDown (const juce::MouseEvent& event) override
    {
        if (event.originalComponent->findParentComponentOfClass<BaseContent>() == nullptr)
            return;
        field = nullptr;
        globalFocusChanged (juce::Component::getCurrentlyFocusedComponent());
    }
} watcher;

TypedForm::TypedForm()
{
    juce::Desktop::getInstance().addFocusChangeListener (&watcher);
    juce::Desktop::getInstance().addGlobalMouseListener (&watcher);
}

static TypedForm* findForm()
{
    auto* form = field != nullptr ? field->findParentComponentOfClass<TypedForm>() : nullptr;
    return form != nullptr && form->isShowing() && ! form->getLocalBounds().isEmpty() && form->awaitsText() ? form : nullptr;
}

bool isFormAwaited()                                            { return findForm() != nullptr; }
void awaitText (juce::Component& next)                          { field = &next; }
void leaveForms()                                               { field = nullptr; }

// After a choice in a list box it is for the next field.
bool typeIntoForm (const juce::KeyPress& key)
{
    const auto modifiers = key.getModifiers();
    const bool isText = key.getTextCharacter() > ' ' && ! modifiers.isCtrlDown() && ! modifiers.isAltDown();
    auto* form = isText || key == juce::KeyPress ('v', juce::ModifierKeys::ctrlModifier, 0) ? findForm() : nullptr;
    if (form == nullptr)
        return false;
    if (dynamic_cast<juce::ComboBox*> (field.getComponent()) != nullptr)
        field = form->fieldAfter (*field);
    if (auto* label = dynamic_cast<juce::Label*> (field.getComponent()))
    {
        label->showEditor();
        label->getCurrentTextEditor()->moveCaretToEnd();
        field = label->getCurrentTextEditor();
    }
    field->grabKeyboardFocus();
    field->keyPressed (key);
    return true;
}
