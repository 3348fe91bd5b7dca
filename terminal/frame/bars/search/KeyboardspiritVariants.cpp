#include "frame/bars/search/KeyboardspiritVariants.h"

HistoryKeyboardspirit::HistoryKeyboardspirit (int kind, bool categoryColumn, int searchMask, juce::Colour a,
                                              juce::Colour b, bool clickable, int maxRows)
    : keyboardspirit (kind, categoryColumn, searchMask, a, b, clickable, maxRows)
{
    helpText = L"支持输入股票代码、名称";
    help.setText (helpText);
}

// The trade input keeps its keys, except a Return without a text.
bool HistoryKeyboardspirit::handleEditorKey (const juce::KeyPress& key, juce::String text)
{
    if (key.isKeyCode (juce::KeyPress::returnKey) && ! isVisible())
    {
        if (text.isEmpty())
        {
            if (listener != nullptr)
                listener->spiritNothingPicked ({});
            return true;
        }
        if (! keyboardspirit::handleEditorKey (key, text) && listener != nullptr)
            listener->spiritReturnWhileHidden (text);
        return false;
    }
    return keyboardspirit::handleEditorKey (key, text) || key.getKeyCode() > 0;
}

void HistoryKeyboardspirit::mouseUp (const juce::MouseEvent& event)
{
    const auto& bar = list->getVerticalScrollBar();
    const auto at = event.getEventRelativeTo (list.get()).getPosition();
    const int row = list->getRowContainingPosition (at.x, at.y);
    if (! list->isVisible() || row < 0 || ! event.mods.isLeftButtonDown() || ! event.mouseWasClicked() || event.eventComponent == &bar || bar.isParentOf (event.eventComponent))
        return;
    list->selectRow (row);
    pickSelected ({});
}

void HistoryKeyboardspirit::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (juce::Colour (0xff363636));
    g.drawRect (getLocalBounds());
}

void HistoryKeyboardspirit::resized()
{
    keyboardspirit::resized();
    help.setBounds (10, 50, getWidth() - 15, 30);
}

multistockkeyboardspirit::multistockkeyboardspirit (int kind, bool categoryColumn, int searchMask, juce::Colour a,
                                                    juce::Colour b, bool clickable)
    : keyboardspirit (kind, categoryColumn, searchMask, a, b, clickable, -1)
{
    helpText = {};
    help.setText ({});
    historyLabel.setText (L"搜索历史", juce::dontSendNotification);
}
