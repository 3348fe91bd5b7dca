/*
 * Makes the buttons of a table cell, places them side by side and shows those that fit the state
 * of the strategy. The constructors of the two derived classes add the buttons; setCellData then
 * reads a number from the cell's text, switches buttons on and off and lays them out again. The
 * order of the addButton calls is a contract: getButton, layOut and the reported click all use
 * that index.
 */
#include "pages/strategy/OperationCells.h"

#include "widgets/buttons/SubHvButton.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

OperationCell::~OperationCell() = default;

SubHvButton& OperationCell::addButton (const Item& item, int style, bool sameImageUnderMouse)
{
    auto button = std::make_shared<SubHvButton> (item.text, style);
    std::vector<juce::Image> images;
    // With fewer than two images the button gets no picture.
    if (CImageMgr::getInstance()->getImages (item.picture, images) && images.size() > 1)
        button->setImages (images[0], images[sameImageUnderMouse ? 0 : 1], SubHvButton::imageLeft);
    button->setFont (makeYaHeiFont (19.0f));
    button->setWantsKeyboardFocus (false);                          // the keys stay with the table
    // A default juce::Colour is fully transparent, so these parts do not show.
    for (const auto id : { colours::buttonBackground, colours::buttonOutlineOver, colours::buttonBackgroundDisabled })
        button->setColour (id, juce::Colour());
    // The place is fixed before the button is stored, so the first one reports 0. Row and column
    // are read at the click, so a cell that has been given another row reports that one.
    button->onClick = [this, place = (int) buttons.size()]
    {
        if (onItemClicked != nullptr)
            onItemClicked (row, column, place);
    };
    addAndMakeVisible (*button);
    buttons.push_back (button);
    return *button;
}

void OperationCell::layOut (juce::Rectangle<int> area, int sharesItsPlace)
{
    for (int i = 0; i < (int) buttons.size(); ++i)
    {
        auto& button = getButton (i);
        if (i == sharesItsPlace)
        {
            // Takes nothing from the area, so the next button follows directly. The index must be
            // at least 1, as the button before it is read. Hidden buttons are placed too.
            button.setBounds (getButton (i - 1).getBounds());
            continue;
        }
        button.setBounds (area.removeFromLeft (button.getIdealWidth()));
        area.removeFromLeft (8);
    }
}

//==============================================================================
TradeStrategyOperation::TradeStrategyOperation()
{
    for (auto& item : { Item { L"运行", pictures::start }, Item { L"停止", pictures::stop }, Item { L"查看", pictures::check }, Item { L"删除", pictures::clear } })
    {
        auto& button = addButton (item, SubHvButton::plain, false);
        button.setColour (colours::buttonText, juce::Colour (0xffabaeb0));
        button.setColour (colours::buttonTextOver, juce::Colour (palette::blue));
        button.setColour (colours::buttonBackgroundOver, juce::Colour());
    }
}

void TradeStrategyOperation::setCellData (std::shared_ptr<CCellBase> data, int newRow, int columnIndex, bool repaintNow)
{
    OperationCell::setCellData (std::move (data), newRow, columnIndex, repaintNow);
    if (cellData == nullptr)
        return;
    const auto running = cellData->text.getIntValue() == 1;
    getButton (0).setVisible (! running);
    getButton (1).setVisible (running);
    resized();
}

void TradeStrategyOperation::resized()
{
    // Centres 180 for the buttons and two gaps of 8: a cell 300 wide starts them at 52.
    layOut (getLocalBounds().withTrimmedLeft ((getWidth() - 180 - 2 * 8) / 2), 1);
}

//==============================================================================
GridStrategyOperation::GridStrategyOperation()
{
    for (auto& item : { Item { L"修改", pictures::orderEdit }, Item { L"暂停", pictures::orderPause }, Item { L"启动", pictures::orderStart }, Item { L"作废", pictures::orderVoid } })
    {
        auto& button = addButton (item, SubHvButton::rectangle, true);
        button.setColour (colours::buttonBackgroundOver, juce::Colour (palette::blue));
        button.setColour (colours::buttonOutline, juce::Colour (0xff656565));
        // True for the first button only; the others wait until setCellData knows the state.
        button.setVisible (buttons.size() == 1);
    }
}

void GridStrategyOperation::setCellData (std::shared_ptr<CCellBase> data, int newRow, int columnIndex, bool repaintNow)
{
    OperationCell::setCellData (std::move (data), newRow, columnIndex, repaintNow);
    if (cellData == nullptr)
        return;
    enum { watching, paused, invalid };
    const auto state = cellData->text.getIntValue();
    // An invalid strategy keeps this button alone, and it then offers a copy instead of an edit.
    getButton (0).setButtonText (state == invalid ? L"复制参数并新建" : L"修改");
    // The upper bound counts as valid here. Any other number leaves the three buttons as they
    // were.
    if (juce::isPositiveAndNotGreaterThan (state, (int) invalid))
    {
        getButton (1).setVisible (state == watching);
        getButton (2).setVisible (state == paused);
        getButton (3).setVisible (state != invalid);
    }
    // The new label may change the ideal width of the first button, which moves those after it.
    resized();
}

void GridStrategyOperation::resized()
{
    layOut (getLocalBounds().reduced (0, 20).withTrimmedLeft (15), 2);
}
