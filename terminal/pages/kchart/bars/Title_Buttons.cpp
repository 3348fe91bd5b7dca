#include "pages/kchart/bars/Title_Buttons.h"

#include "widgets/buttons/MenuItem.h"
#include "widgets/looks/Fonts.h"

static constexpr int barHeight = 24, buttonsWidth = 266, indicesWidth = 100;
static constexpr int overlayItem = 15, exRightItems = 300, chartCountItems = 400;
static const wchar_t* const exRightNames[] { L"除权", L"前复权", L"后复权" };
static const wchar_t* const addText = L"加自选";
static const wchar_t* const removeText = L"删自选";

static constexpr struct { const wchar_t* name; const char* code; } marketIndices[] {
    { L"上证指数", "SH000001" }, { L"上证50", "SH000016" }, { L"沪深300", "SH000300" }, { L"深证成指", "SZ399001" }, { L"创业板指", "SZ399006" } };

struct Title_Buttons::IndexLook : LookAndFeel_S1
{
    void drawComboBox (juce::Graphics& g, int width, int height, bool, int x, int y, int w, int h, juce::ComboBox& box) override
    {
        const auto frame = juce::Rectangle<int> (width, height).toFloat();
        g.setColour (box.findColour (juce::ComboBox::backgroundColourId));
        g.fillRoundedRectangle (frame, 3.0f);
        g.setColour (box.findColour (box.hasKeyboardFocus (true) ? juce::ComboBox::buttonColourId : juce::ComboBox::outlineColourId));
        g.drawRoundedRectangle (frame.reduced (0.5f), 3.0f, 1.0f);

        const auto zone = juce::Rectangle<int> (x, y, w, h).toFloat();
        juce::Path arrow;
        arrow.addTriangle (zone.getRelativePoint (0.5f, 0.65f), zone.getRelativePoint (0.7f, 0.45f), zone.getRelativePoint (0.3f, 0.45f));
        g.setColour (box.findColour (juce::ComboBox::arrowColourId));
        g.fillPath (arrow);
    }

    juce::Font getComboBoxFont (juce::ComboBox&) override       { return makeYaHeiFont (16.0f); }

    void positionComboBoxText (juce::ComboBox& box, juce::Label& label) override
    {
        label.setBounds (5, 1, box.getWidth() - box.getHeight() - 2, box.getHeight() - 2);
        label.setFont (getComboBoxFont (box));
    }
};

Title_Buttons::Title_Buttons (bool indexVariant)
{
    if (! indexVariant)
    {
        makeButton (myStock, addText, &Title_Buttons::myStockClicked);
        makeButton (charts, L"窗口", &Title_Buttons::chartCountClicked);
        makeButton (overlay, L"叠加", &Title_Buttons::overlayClicked);
        makeButton (exRight, L"除复权", &Title_Buttons::exRightClicked);
        makeButton (drawing, L"画线", &Title_Buttons::drawingClicked);
        makeButton (parameters, L"参数", &Title_Buttons::parametersClicked);
        setSize (buttonsWidth, barHeight);
        return;
    }

    indexLook = std::make_unique<IndexLook>();
    indices = std::make_unique<juce::ComboBox>();
    indices->setLookAndFeel (indexLook.get());
    indices->setMouseCursor (juce::MouseCursor::PointingHandCursor);
    for (const auto& [id, value] : { std::pair<int, juce::uint32> (juce::ComboBox::backgroundColourId, 0x00000000),
                                     { juce::ComboBox::outlineColourId, 0xff999999 }, { juce::ComboBox::textColourId, 0xfff0f0f0 },
                                     { juce::ComboBox::arrowColourId, 0xffffffff }, { juce::ComboBox::buttonColourId, 0xff999999 } })
        indices->setColour (id, juce::Colour (value));
    for (int i = 0; i < int (std::size (marketIndices)); ++i)
        indices->addItem (marketIndices[i].name, i + 1);
    indices->onChange = [this]
    {
        const int index = indices->getSelectedItemIndex();
        if (listener != nullptr && index >= 0)
            listener->onIndexChosen (marketIndices[index].code);
    };
    addAndMakeVisible (*indices);
    indices->setSelectedId (1, juce::sendNotificationAsync);
    setSize (indicesWidth, barHeight);
}

Title_Buttons::~Title_Buttons()
{
    if (indices != nullptr)
        indices->setLookAndFeel (nullptr);
}

int Title_Buttons::getPreferredWidth() const                    { return indices != nullptr ? indicesWidth : buttonsWidth; }

void Title_Buttons::makeButton (titleButton& button, const wchar_t* caption, void (Title_Buttons::*onClick)())
{
    button.setButtonText (caption);
    button.setWantsKeyboardFocus (false);
    button.onClick = [this, onClick] { (this->*onClick)(); };
    addAndMakeVisible (button);
}

void Title_Buttons::setExRightCaption (int mode)
{
    if (juce::isPositiveAndBelow (mode, int (std::size (exRightNames))))
        exRight.setButtonText (exRightNames[mode]);
}

void Title_Buttons::setExRightVisible (bool should)             { exRight.setVisible (should && indices == nullptr); }
void Title_Buttons::setMyStockState (bool isMyStock)            { myStock.setButtonText (isMyStock ? removeText : addText); }

//======================================================================================================================
juce::PopupMenu Title_Buttons::makeChartCountMenu() const
{
    juce::PopupMenu menu;
    const juce::String numbers (L"一二三四五六七八九");
    for (int i = 0; i < numbers.length(); ++i)
        addMenuItem (menu, chartCountItems + i, numbers.substring (i, i + 1) + L"图", "Alt+" + juce::String (i + 1), i == listener->getChartCountIndex());
    return menu;
}

juce::PopupMenu Title_Buttons::makeExRightMenu() const
{
    juce::PopupMenu menu;
    static constexpr const char* shortcuts[] { "Ctrl+N", "Ctrl+V", "Ctrl+B" };
    for (int i = 0; i < int (std::size (exRightNames)); ++i)
        addMenuItem (menu, exRightItems + i, exRightNames[i], shortcuts[i], i == listener->getExRightMode());
    return menu;
}

void Title_Buttons::showMenu (juce::PopupMenu menu, const juce::Component& button)
{
    const auto corner = button.getScreenBounds().getBottomRight();
    menu.showMenuAsync (juce::PopupMenu::Options().withTargetScreenArea ({ corner.x, corner.y, 0, 0 }).withStandardItemHeight (24),
                        juce::ModalCallbackFunction::forComponent (+[] (int id, Title_Buttons* bar)
                        {
                            if (bar != nullptr)
                                bar->onMenuResult (id);
                        }, this));
}

void Title_Buttons::onMenuResult (int id)
{
    if (listener == nullptr)
        return;
    if (id == overlayItem)
        listener->onOverlayRequested();
    else if (id / 100 == chartCountItems / 100)
        listener->onChartCountChosen (id % 100);
    else if (id / 100 == exRightItems / 100)
        listener->onExRightChosen (id % 100);
    else if (id / 100 == overlayItems / 100)
        listener->onOverlayItemChosen (id % 100);
}

void Title_Buttons::myStockClicked()
{
    const bool adds = myStock.getButtonText() == addText;
    if (listener != nullptr && listener->toggleMyStock (adds))
        setMyStockState (adds);
}

void Title_Buttons::chartCountClicked()
{
    if (listener != nullptr)
        showMenu (makeChartCountMenu(), charts);
}

void Title_Buttons::exRightClicked()
{
    if (listener != nullptr)
        showMenu (makeExRightMenu(), exRight);
}

void Title_Buttons::drawingClicked()
{
    if (listener != nullptr)
        listener->onDrawingRequested();
}

void Title_Buttons::parametersClicked()
{
    if (listener != nullptr)
        listener->onParametersRequested();
}

void Title_Buttons::overlayClicked()
{
    juce::PopupMenu menu;
    menu.addItem (overlayItem, juce::String (L"叠加指定品种"));
    if (listener != nullptr)
        listener->fillOverlayMenu (menu);
    showMenu (menu, overlay);
}

//======================================================================================================================
void Title_Buttons::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (juce::Colour (0xff282828));
    g.fillRect (0, getHeight() - 1, getWidth(), 1);
}

void Title_Buttons::resized()
{
    auto area = getLocalBounds().withTrimmedRight (1);
    if (indices != nullptr)
    {
        indices->setBounds (area.removeFromRight (90));
        return;
    }
    myStock.setBounds (area.removeFromRight (55));
    charts.setBounds (area.removeFromRight (40));
    overlay.setBounds (area.removeFromRight (40));
    drawing.setBounds (area.removeFromRight (40));
    parameters.setBounds (area.removeFromRight (40));
    exRight.setBounds (area.removeFromRight (50));
}
