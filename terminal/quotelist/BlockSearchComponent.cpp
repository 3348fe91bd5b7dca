#include "quotelist/BlockSearchComponent.h"

#include <algorithm>

#include "data/quotes/CPinYinMgr.h"
#include "widgets/looks/Fonts.h"

namespace {

juce::String indexLetter (const juce::String& name)
{
    const auto initials = CPinYinMgr::getInstance()->getInitials (name).toUpperCase();
    return initials.retainCharacters ("ABCDEFGHIJKLMNOPQRSTUVWXYZ").substring (0, 1);
}

}

LetterIndexComponent::LetterIndexComponent()
{
    juce::StringArray labels { juce::String (L"全部") };
    for (auto letter = 'A'; letter <= 'Z'; ++letter)
        labels.add (juce::String::charToString (juce::juce_wchar (letter)));

    for (auto& label : labels)
    {
        auto button = makeSectorButton (label, 19);
        button->setWantsKeyboardFocus (false);                  // Tab leads to the sectors and brings them into sight
        button->onClick = [this, label]
        {
            if (onLetter)
                onLetter (label);
        };
        addAndMakeVisible (*button);
        buttons.push_back (button);
    }
}

void LetterIndexComponent::resized()
{
    auto area = getLocalBounds();
    for (auto& button : buttons)
        button->setBounds (area.removeFromLeft (textWidth (button->getFont(), button->getButtonText()) + 12));
}

//==============================================================================

BlockSearchComponent::BlockSearchComponent (const std::vector<v1::stBlock>& sectors, const juce::String& preselected)
{
    for (auto& sector : sectors)
        if (const auto name = juce::String::fromUTF8 (sector.blockName.c_str()); name.isNotEmpty())
        {
            const auto letter = indexLetter (name);
            groups[letter].push_back ({ name, sector.blockId, letter });
        }

    auto& bar = page.getViewport().getVerticalScrollBar();
    bar.setColour (juce::ScrollBar::backgroundColourId, juce::Colours::white);
    bar.setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xffd8dfe6));
    page.getViewport().setWantsKeyboardFocus (false);
    page.getContent()->setData (groups);
    page.getContent()->onClick = [this] (auto& name, auto& code)
    {
        select (name);
        if (onPicked)
            onPicked (name, code);
    };
    addAndMakeVisible (page);

    letterIndex.onLetter = [this] (auto& letter)
    { page.getViewport().setViewPosition (0, page.getContent()->rowPosition (letter)); };
    addAndMakeVisible (letterIndex);
    setSize (664, 400);
    page.background = juce::Colours::white;
    if (preselected.isNotEmpty())
        selectNames ({ preselected }, true);
}

void BlockSearchComponent::resized()
{
    auto area = getLocalBounds();
    letterIndex.setBounds (area.removeFromTop (70).reduced (15, 0));
    page.setBounds (area.withTrimmedLeft (20));
}

bool BlockSearchComponent::findGroup (const juce::String& name, juce::String& letter) const
{
    for (auto& [group, items] : groups)
        if (std::any_of (items.begin(), items.end(), [&] (auto& item) { return item.name == name; }))
        {
            letter = group;
            return true;
        }
    return false;
}

void BlockSearchComponent::select (const juce::String& name)
{
    if (juce::String letter; findGroup (name, letter))
        page.getContent()->selectItem (letter, name);
}

void BlockSearchComponent::selectNames (const std::vector<juce::String>& names, bool scroll)
{
    juce::String letter;
    if (! names.empty() && ! findGroup (names.back(), letter))
        return;
    page.getContent()->selectItems (names);
    if (scroll)
        page.getViewport().setViewPosition (0, page.getContent()->rowPosition (letter));
}
