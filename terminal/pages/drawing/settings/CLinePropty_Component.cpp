#include "pages/drawing/settings/CLinePropty_Component.h"

#include "pages/drawing/layer/CLine.h"
#include "widgets/looks/Fonts.h"

static const wchar_t* const widthNames[] = { L"细", L"中", L"粗" };
static const wchar_t* const modeNames[] = { L"实  线 ______", L"点划线 ._._._", L"虚  线 ......" };
static const wchar_t* const sizeNames[] = { L"1号", L"5号", L"10号", L"15号", L"20号" };
static const wchar_t* const fontNames[] = { L"宋体", L"黑体", L"楷体", L"仿宋" };
static const juce::Colour ink (0xff333333);

static int heightOf (const juce::String& sizeName)              { return sizeName.getIntValue() + 10; }

static std::unique_ptr<juce::Label> makeLabel (juce::Component& parent, const wchar_t* text, int width, juce::Justification justification)
{
    auto label = std::make_unique<juce::Label> (juce::String(), juce::String (text));
    label->setColour (juce::Label::textColourId, ink);
    label->setFont (makeYaHeiFont (16.0f));
    label->setBorderSize ({});
    label->setMinimumHorizontalScale (1.0f);
    label->setJustificationType (justification);
    label->setSize (width, 24);
    parent.addAndMakeVisible (*label);
    return label;
}

static void addToggle (juce::Component& parent, juce::ToggleButton& button, int width)
{
    button.setColour (juce::ToggleButton::textColourId, ink);
    button.setColour (juce::ToggleButton::tickColourId, ink);
    button.setColour (juce::ToggleButton::tickDisabledColourId, juce::Colours::grey);
    button.setSize (width, 24);
    parent.addAndMakeVisible (button);
}

template <size_t count>
static void fill (juce::Component& parent, juce::ComboBox& box, const wchar_t* const (&names)[count], int width)
{
    for (auto* name : names)
        box.addItem (juce::String (name), box.getNumItems() + 1);
    box.setJustificationType (juce::Justification::centred);
    box.setSize (width, 24);
    parent.addAndMakeVisible (box);
}

// Opens beside its button and follows every change; the button may be gone before it.
static void chooseColour (ColorButton& button, std::function<void (juce::Colour)> chosen)
{
    struct Selector final : juce::ColourSelector, juce::ChangeListener
    {
        Selector() : ColourSelector (showAlphaChannel | showColourAtTop | showSliders | showColourspace, 4, 7)  { addChangeListener (this); }
        ~Selector() override                                    { removeChangeListener (this); }
        void changeListenerCallback (juce::ChangeBroadcaster*) override
        {
            if (button == nullptr)
                return;
            button->setColour (getCurrentColour());
            chosen (getCurrentColour());
        }
        SafePointer<ColorButton> button;
        std::function<void (juce::Colour)> chosen;
    };

    auto selector = std::make_unique<Selector>();
    selector->setCurrentColour (button.getColour(), juce::dontSendNotification);
    selector->setColour (juce::ColourSelector::backgroundColourId, juce::Colours::transparentBlack);
    selector->setColour (juce::ColourSelector::labelTextColourId, juce::Colours::white);       // the box around it is dark in both themes
    selector->button = &button;
    selector->chosen = std::move (chosen);
    selector->setSize (200, 250);
    juce::CallOutBox::launchAsynchronously (std::move (selector), button.getScreenBounds(), nullptr);
}

//======================================================================================================================

CLinePropty_Component::CLinePropty_Component (Line_Data& l, std::function<void()> f) : line (l), changed (std::move (f))
{
    for (auto* text : { L"颜色", L"粗细", L"线型", L"隐藏" })
        labels.push_back (makeLabel (*this, text, 40, juce::Justification::centred));

    addAndMakeVisible (colour);
    colour.setSize (24, 24);
    colour.setColour (juce::Colour (line.Color));
    colour.onClick = [this]
    {
        chooseColour (colour, [this] (juce::Colour c) { line.Color = c.getARGB(); changed(); });
    };

    for (int i = 0; i < 3; ++i)
    {
        auto& button = *widths.emplace_back (std::make_unique<TickBox> (juce::String (widthNames[i])));
        addToggle (*this, button, 50);
        button.setRadioGroupId (34567);
        button.setToggleState (int (line.Thick) == i + 1, juce::dontSendNotification);
        button.onClick = [this, i, &button]
        {
            if (button.getToggleState())
            {
                line.Thick = float (i + 1);
                changed();
            }
        };
    }

    fill (*this, mode, modeNames, 140);
    mode.setTextWhenNothingSelected (juce::String (modeNames[0]));
    mode.setSelectedId (line.LineMode, juce::dontSendNotification);
    mode.onChange = [this] { line.LineMode = mode.getSelectedId(); changed(); };

    addToggle (*this, hide, 80);
    hide.setToggleState (line.IsHide, juce::dontSendNotification);
    hide.onClick = [this] { line.IsHide = hide.getToggleState(); changed(); };
}

void CLinePropty_Component::resized()
{
    auto area = getLocalBounds().reduced (20);
    std::vector<std::vector<juce::Component*>> rows { { &colour }, {}, { &mode }, { &hide } };
    for (auto& button : widths)
        rows[1].push_back (button.get());

    for (size_t i = 0; i < rows.size(); ++i)
    {
        const auto row = area.removeFromTop (44);
        labels[i]->setTopLeftPosition (row.getPosition());
        int x = labels[i]->getRight() + 10;
        for (auto* control : rows[i])
        {
            control->setTopLeftPosition (x, row.getY());
            x = control->getRight();
        }
    }
}

//======================================================================================================================

Set_TextDialog::Set_TextDialog (Line_Data& l, std::function<void()> f) : line (l), changed (std::move (f))
{
    for (auto* text : { L"字体字号", L"颜色双项", L"字体效果", L"隐藏文字" })
        labels.push_back (makeLabel (*this, text, 80, juce::Justification::centredLeft));
    for (auto* text : { L"字体色", L"背景色" })
        labels.push_back (makeLabel (*this, text, 50, juce::Justification::centredLeft));

    fill (*this, fontName, fontNames, 80);
    fontName.setTextWhenNothingSelected (juce::String (fontNames[0]));
    fontName.setText (line.font.name, juce::dontSendNotification);
    fontName.onChange = [this] { line.font.name = fontName.getText(); tell(); };

    fill (*this, fontSize, sizeNames, 80);
    fontSize.setTextWhenNothingSelected (juce::String (sizeNames[1]));
    for (int i = 0; i < fontSize.getNumItems(); ++i)
        if (float (heightOf (fontSize.getItemText (i))) == line.font.height)
            fontSize.setSelectedItemIndex (i, juce::dontSendNotification);
    fontSize.onChange = [this] { line.font.height = float (heightOf (fontSize.getText())); tell(); };

    const auto addColour = [this] (ColorButton& button, std::uint32_t& value)
    {
        addAndMakeVisible (button);
        button.setSize (20, 20);
        button.setColour (juce::Colour (value));
        button.onClick = [this, &button, &value]
        {
            chooseColour (button, [this, &value] (juce::Colour c) { value = c.getARGB(); tell(); });
        };
    };
    addColour (textColour, line.Color);
    addColour (background, line.backgroundColor);

    addToggle (*this, bold, 60);
    bold.setToggleState (line.font.bold, juce::dontSendNotification);
    bold.onClick = [this] { line.font.bold = bold.getToggleState(); tell(); };

    addToggle (*this, hide, 60);
    hide.setToggleState (line.IsHide, juce::dontSendNotification);
    hide.onClick = [this] { line.IsHide = hide.getToggleState(); changed(); };

    addAndMakeVisible (editor);
    editor.setMultiLine (true);
    editor.setReturnKeyStartsNewLine (true);
    editor.setInputRestrictions (200);
    editor.setScrollBarThickness (13);
    editor.setExplicitFocusOrder (1);                           // the user types at once
    editor.setColour (juce::TextEditor::outlineColourId, juce::Colour (0xff808080));
    showStyle();
    if (line.Text != juce::String (L"输入文字"))
        editor.setText (line.Text, false);
    editor.onTextChange = [this] { line.Text = editor.getText(); changed(); };
}

void Set_TextDialog::showStyle()
{
    editor.setColour (juce::TextEditor::backgroundColourId, juce::Colour (line.backgroundColor));
    editor.applyColourToAllText (readableInk (line, juce::Colours::white));
    editor.applyFontToAllText (fontOf (line.font));
}

void Set_TextDialog::resized()
{
    auto area = getLocalBounds().reduced (20);
    const std::vector<juce::Component*> rows[] = { { &fontName, &fontSize }, { labels[4].get(), &textColour, nullptr, labels[5].get(), &background },
                                                   { &bold }, { &hide } };

    for (size_t i = 0; i < 4; ++i)
    {
        const auto row = area.removeFromTop (30);
        labels[i]->setTopLeftPosition (row.getPosition());
        int x = row.getX() + 85;
        for (auto* control : rows[i])
            if (control == nullptr)
                x += 10;
            else
            {
                control->setTopLeftPosition (x, row.getY() + (24 - control->getHeight()) / 2);
                x = control->getRight();
            }
    }

    editor.setBounds (area.withBottom (area.getBottom() + 10));
}
