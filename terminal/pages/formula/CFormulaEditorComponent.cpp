#include "pages/formula/CFormulaEditorComponent.h"

#include "data/formula/FormulaErrors.h"
#include "data/formula/NameInitials.h"
#include "pages/formula/CInsertFunctionComponent.h"
#include "pages/formula/CTipDialog.h"
#include "pages/formula/ScrollBarLooks.h"
#include "sys/gui/HeldKeys.h"
#include "widgets/looks/Fonts.h"

static constexpr int longestDescription = 1000, makersKind = 20;
static constexpr int mainChart = 2, subChart = 1;               // ids of the chart box
static const juce::Colour frameColour (0xffa9b0c4), focusColour (0xff1f76c4), ink (0xff333333);

static juce::String plainLines (const juce::String& text)       { return text.replace ("\r\n", "\n").trimEnd(); }

class CFormulaEditorComponent::CComboBoxLookAndFeel final : public LookAndFeel_S2
{
public:
    CComboBoxLookAndFeel()
    {
        setColour (colours::menu, juce::Colour (0xfffafafa));
        setColour (colours::menuText, ink);
        setColour (colours::menuHighlight, juce::Colour (0xffc2c2c2));
        setColour (colours::menuHighlightText, juce::Colours::white);
    }
    juce::Font getComboBoxFont (juce::ComboBox&) override        { return makeYaHeiFont (17.0f); }
};

//==============================================================================
CFormulaEditorComponent::CFormulaEditorComponent (int newKind, FormulaPtr formula, Listener* newListener, CFormulaMgr& manager)
    : kind (newKind), stored (std::move (formula)), working (stored->clone()), listener (newListener), formulas (manager), params (newKind),
      scrollBarLook (makeScrollBarLook()), comboLook (std::make_unique<CComboBoxLookAndFeel>()),
      previewButton (L"预览图效", CFormulaDrawButton::ownColour, 115), insertButton (L"插入函数", CFormulaDrawButton::ownColour, 115),
      importButton (L"引入公式", CFormulaDrawButton::ownColour, 115), restoreButton (L"恢复默认", CFormulaDrawButton::ownColour, 115),
      testButton (L"测试公式", CFormulaDrawButton::ownColour, 115)
{
    setUpFields();
    setUpBoxes();
    setUpButtons();
    for (auto* part : std::initializer_list<juce::Component*> { &remainingLabel, &params, &resultLabel, &codeEditor })
        addAndMakeVisible (part);
    document.addListener (this);
    codeEditor.attachSuggestionList();
    codeEditor.isParameter = [this] (const juce::String& name) { return params.hasName (name); };
    addChildComponent (nameTip);
    setSize (800, 650);                                          // a code editor without a place would scroll its text out of sight
    fill (*stored);
    document.clearUndoHistory();
}

CFormulaEditorComponent::~CFormulaEditorComponent()
{
    for (auto* box : { &chartBox, &signalBox, &priceBox })
        box->setLookAndFeel (nullptr);
    descriptionField.setLookAndFeel (nullptr);
}

void CFormulaEditorComponent::setUpFields()
{
    for (auto* field : { &nameField, &shortcutField, &descriptionField })
    {
        field->setFont (makeYaHeiFont (16.0f));
        field->setColour (juce::TextEditor::textColourId, ink);
        field->setColour (juce::TextEditor::backgroundColourId, juce::Colours::white);
        field->setColour (juce::TextEditor::outlineColourId, frameColour);
        field->setColour (juce::TextEditor::focusedOutlineColourId, focusColour);
        addAndMakeVisible (field);
    }
    for (auto* field : { &nameField, &shortcutField })
    {
        field->setJustification (juce::Justification::centredLeft);
        field->setIndents (4, 0);
    }
    nameField.setInputFilter (new CGroupInputFilter(), true);
    nameField.onTextChange = [this] { nameChanged(); };
    shortcutField.setReadOnly (true);

    descriptionField.setLookAndFeel (scrollBarLook.get());
    descriptionField.setColour (juce::TextEditor::outlineColourId, juce::Colours::transparentWhite);
    descriptionField.setColour (juce::TextEditor::focusedOutlineColourId, juce::Colours::transparentWhite);
    descriptionField.setScrollBarThickness (12);
    descriptionField.setIndents (4, 4);
    descriptionField.setMultiLine (true);
    descriptionField.setReturnKeyStartsNewLine (true);
    descriptionField.onTextChange = [this] { descriptionChanged(); };
}

void CFormulaEditorComponent::setUpBoxes()
{
    for (auto* box : { &chartBox, &signalBox, &priceBox })
    {
        box->setLookAndFeel (comboLook.get());
        box->setColour (juce::ComboBox::textColourId, ink);
        box->setColour (juce::ComboBox::backgroundColourId, juce::Colours::white);
        box->setColour (juce::ComboBox::outlineColourId, frameColour);
        box->setColour (juce::ComboBox::buttonColourId, juce::Colours::lightgrey);
        box->setColour (juce::ComboBox::arrowColourId, juce::Colours::grey);
        box->setJustificationType (juce::Justification::centredLeft);
    }
    addAndMakeVisible (chartBox);
    chartBox.addItem (L"主图", mainChart);
    if (isIndicator() || kind == makersKind)
        chartBox.addItem (L"副图", subChart);
    addChildComponent (hideKLineBox);
    chartBox.onChange = [this] { hideKLineBox.setVisible (isIndicator() && chartBox.getSelectedId() == mainChart); repaint(); };

    addChildComponent (signalBox);
    addChildComponent (priceBox);
    signalBox.setVisible (isTrader());
    priceBox.setVisible (isTrader());
    for (auto* text : { L"多头买入", L"多头卖出", L"空头买入", L"空头卖出" })
        signalBox.addItem (text, signalBox.getNumItems() + 1);
    for (auto* text : { L"本周期中价", L"本周期开盘价", L"本周期最高价", L"本周期最低价", L"本周期收盘价",
                        L"次周期中价", L"次周期开盘价", L"次周期最高价", L"次周期最低价", L"次周期收盘价" })
        priceBox.addItem (text, priceBox.getNumItems() + 1);
    signalBox.setSelectedId (1, juce::dontSendNotification);
    signalBox.onChange = [this] { signalChanged(); };
    priceBox.onChange = [this] { signalPrices[size_t (signalBox.getSelectedItemIndex())] = priceBox.getSelectedItemIndex(); };
}

void CFormulaEditorComponent::setUpButtons()
{
    for (auto* button : { &okButton, &cancelButton, &insertButton, &importButton, &restoreButton, &testButton })
        addAndMakeVisible (button);
    addChildComponent (previewButton);
    previewButton.setVisible (listener != nullptr);
    importButton.setEnable (false);

    okButton.onClick = [this] { confirm(); };
    cancelButton.onClick = [this] { cancel(); };
    restoreButton.onClick = [this]
    {
        const auto shipped = formulas.getShipped (stored->getName());
        fill (shipped != nullptr ? *shipped : *stored);
    };
    testButton.onClick = [this] { testCompile (false); };
    previewButton.onClick = [this]
    {
        if (testCompile (false))
            listener->previewFormula (working->clone());
    };
    insertButton.onClick = [this]
    {
        showInsertFunctionDialog ([this] (const juce::String& name) { codeEditor.insertTextAtCaret (name); });
        sys::gui::returnKeys (&codeEditor);
    };
}

void CFormulaEditorComponent::fill (const CFormula& formula)
{
    nameField.setText (toText (formula.getName()), false);
    nameChanged();
    descriptionField.setText (plainLines (toText (formula.getDescription())), false);
    descriptionChanged();
    document.newTransaction();                                   // "恢复默认" stands beside "测试公式": what was typed can come back
    document.replaceAllContent (toText (formula.getSourceText()));
    codeEditor.moveCaretToTop (false);
    codeEditor.setPlaceholderVisible (document.getNumCharacters() == 0);

    params.clearAll();
    int row = 0;
    for (const auto& one : formula.getParams())
        params.setRow (row++, { toText (one.name), one.defaultValue, one.minimum, one.maximum, one.step });

    chartBox.setSelectedId (formula.isMainChart() || chartBox.getNumItems() == 1 ? mainChart : subChart, juce::dontSendNotification);
    hideKLineBox.setState (formula.areKLinesShown() ? CCheckBox::unchecked : CCheckBox::checked);
    chartBox.onChange();
    if (const auto* trader = dynamic_cast<const CTrader*> (&formula))
        for (size_t i = 0; i < signalPrices.size(); ++i)
            signalPrices[i] = trader->signalStyles[i];
    signalChanged();
}

//==============================================================================
juce::String CFormulaEditorComponent::faultOfName() const
{
    const auto name = nameField.getText();
    if (name.isEmpty())
        return L"请输入指标名称！";
    if (name.length() > CGroupInputFilter::longest)
        return L"已超出字数限制，请调整！";
    const bool isOwn = name == toText (stored->getName()) || (listener != nullptr && name == listener->getSelectedText());
    const bool isTaken = formulas.findFormula (name.toStdString()) != nullptr || (listener != nullptr && listener->hasNodeNamed (name));
    return isTaken && ! isOwn ? juce::String (L"存在同名指标，请修改！") : juce::String();
}

void CFormulaEditorComponent::nameChanged()
{
    shortcutField.setText (toText (pinyinInitials (nameField.getText().toStdString())), false);
    const auto fault = faultOfName();
    nameTip.setText (fault);
    nameTip.setVisible (fault.isNotEmpty());
    nameTip.toFront (false);
    const juce::Colour red (255, 65, 74);
    nameField.setColour (juce::TextEditor::outlineColourId, fault.isEmpty() ? frameColour : red);
    nameField.setColour (juce::TextEditor::focusedOutlineColourId, fault.isEmpty() ? focusColour : red);
    nameField.setColour (juce::TextEditor::backgroundColourId, fault.isEmpty() ? juce::Colours::white : juce::Colour (251, 234, 235));
    nameField.repaint();
}

void CFormulaEditorComponent::descriptionChanged()
{
    if (descriptionField.getTotalNumChars() > longestDescription)
        descriptionField.setText (descriptionField.getText().substring (0, longestDescription), false);
    remainingLabel.setRemaining (longestDescription - descriptionField.getTotalNumChars());
}

void CFormulaEditorComponent::signalChanged()
{
    priceBox.setSelectedItemIndex (signalPrices[size_t (signalBox.getSelectedItemIndex())], juce::dontSendNotification);
}

//==============================================================================
void CFormulaEditorComponent::confirm()
{
    if (saveFormula())
        endDialog (*this, 1);
}

void CFormulaEditorComponent::cancel()
{
    if (listener != nullptr)
        listener->editorClosedUnsaved();
    endDialog (*this, -1);
}

bool CFormulaEditorComponent::differsFrom (const CFormula& formula)
{
    if (nameField.getText() != toText (formula.getName())
        || plainLines (descriptionField.getText()) != plainLines (toText (formula.getDescription()))
        || plainLines (document.getAllContent()) != plainLines (toText (formula.getSourceText())))
        return true;

    const auto rows = params.collectParams();
    const auto& old = formula.getParams();
    if (! rows || rows->size() != old.size())
        return true;
    const auto differ = [] (double a, double b) { return std::abs (a - b) >= 1e-6 * juce::jmax (1.0, std::abs (b)); };
    for (size_t i = 0; i < old.size(); ++i)
    {
        const auto& row = (*rows)[i];
        if (row.name != toText (old[i].name) || differ (row.defaultValue, old[i].defaultValue) || differ (row.maximum, old[i].maximum)
            || differ (row.minimum, old[i].minimum) || (isTrader() && differ (row.step, old[i].step)))
            return true;
    }

    if (chartBox.getNumItems() > 1 && (chartBox.getSelectedId() == mainChart) != formula.isMainChart())
        return true;
    if (hideKLineBox.isVisible() && (hideKLineBox.getState() == CCheckBox::checked) == formula.areKLinesShown())
        return true;
    const auto* trader = dynamic_cast<const CTrader*> (&formula);
    return trader != nullptr && ! std::equal (signalPrices.begin(), signalPrices.end(), trader->signalStyles.begin());
}

// Every way out tells the listener: either the stored formula has changed, or a preview is void.
bool CFormulaEditorComponent::saveFormula()
{
    if (! testCompile (true))
        return false;
    if (! hasInput())
    {
        if (listener != nullptr)
            listener->editorClosedUnsaved();
        return true;
    }
    if (! store (working->getName()))
        showTipDialog (L"提示 ", CTipDialog::failure, L"修改失败", "saveFormula failed");
    if (listener != nullptr)
    {
        listener->formulaRenamed (nameField.getText());
        listener->formulaChangedByEditor();
    }
    return true;
}

// False: it is changed, but its file must stay as it is.
bool CFormulaEditorComponent::store (const std::string& newName)
{
    const bool renamed = stored->getName() != newName;
    if (renamed && stored->isSystem())
    {
        // The system's own comes back with every start, so it stays: this one is new.
        stored = working->clone();
        stored->setCommon (false);
        formulas.addFormula (stored);
    }
    else
    {
        formulas.renameFormula (stored->getName(), newName);
        const auto shipped = formulas.getShipped (newName);
        if (shipped == nullptr || differsFrom (*shipped) || ! formulas.restoreShipped (newName))
            formulas.change (stored, *working);
    }
    return formulas.saveCustomFormulas() && formulas.saveCommonFormulas() && formulas.saveParameterFile();
}

//==============================================================================
juce::String CFormulaEditorComponent::faultOfParams()
{
    const auto rows = params.collectParams();
    if (! rows)
        return L"请输入合理的参数！";

    std::vector<FormulaParam> made;
    for (const auto& row : *rows)
    {
        const auto number = juce::String (L"参数") + juce::String (int (made.size()) + 1);
        if (row.defaultValue > row.maximum)
            return number + juce::String (L"缺省值超出范围最大！");
        if (row.maximum < row.minimum)
            return number + juce::String (L"最小值超出范围最大！");
        if (row.defaultValue < row.minimum)
            return number + juce::String (L"缺省值超出范围最小！");

        FormulaParam param { row.name.toStdString(), float (row.defaultValue), float (row.minimum), float (row.maximum) };
        const auto& old = stored->getParams();
        const auto same = std::find_if (old.begin(), old.end(), [&] (const FormulaParam& one) { return one.name == param.name; });
        param.step = isTrader() ? float (row.step) : same != old.end() ? same->step : 1.0f;
        made.push_back (std::move (param));
    }
    working->setParams (std::move (made));
    return {};
}

bool CFormulaEditorComponent::testCompile (bool checkName)
{
    if (checkName && faultOfName().isNotEmpty())
    {
        nameChanged();
        return false;
    }
    codeEditor.markErrorLine (-1);
    if (const auto fault = faultOfParams(); fault.isNotEmpty())
    {
        resultLabel.setMessage (fault);
        return false;
    }
    const auto text = document.getAllContent(), source = text.trim();
    if (source.isEmpty())
    {
        resultLabel.setMessage (L"指标算法为空！");
        return false;
    }

    working->setName (nameField.getText().toStdString());
    working->setNameInitials (shortcutField.getText().toStdString());
    working->setDescription (descriptionField.getText().toStdString());
    working->setMainChart (chartBox.getSelectedId() == mainChart);
    if (hideKLineBox.isVisible())
        working->setKLinesShown (hideKLineBox.getState() != CCheckBox::checked);
    working->setSourceText (source.toStdString());
    if (auto* trader = dynamic_cast<CTrader*> (working.get()))
        std::copy (signalPrices.begin(), signalPrices.end(), trader->signalStyles.begin());

    int line = -1;
    const int code = working->compile (nullptr, nullptr, &line);
    if (code == 0)
    {
        resultLabel.setMessage ({});
        return true;
    }
    const auto above = text.upToFirstOccurrenceOf (source.substring (0, 1), false, false);      // blank lines that were cut off
    line += above.length() - above.removeCharacters ("\n").length();
    codeEditor.markErrorLine (line);
    if (codeEditor.isShowing())
        codeEditor.grabKeyboardFocus();
    resultLabel.setMessage (compileErrorText (line, code));
    return false;
}

//==============================================================================
void CFormulaEditorComponent::resized()
{
    constexpr int row = 30;
    nameField.setBounds (86, 20, 180, row);
    shortcutField.setBounds (339, 20, 180, row);
    nameTip.setBounds (nameField.getX(), nameField.getBottom() - CInputTipBox::arrow, nameField.getWidth(), row + CInputTipBox::arrow);

    descriptionFrame = { 86, 60, getWidth() - 106, 80 };
    auto inner = descriptionFrame.reduced (2);
    descriptionField.setBounds (inner.removeFromTop (58));
    remainingLabel.setBounds (inner);

    chartBox.setBounds (86, 150, 193, row);
    params.setBounds (20, 190, 260, 410);
    const int x = params.getRight() + 10;
    hideKLineBox.setBounds (x, chartBox.getY() + 8, 14, 14);
    signalBox.setBounds (x + 70, chartBox.getY(), 160, row);
    priceBox.setBounds (signalBox.getRight() + 80, chartBox.getY(), 160, row);

    int buttonX = x;
    for (auto* button : { &insertButton, &importButton, &restoreButton, &testButton })
    {
        button->setTopLeftPosition (buttonX, chartBox.getBottom() + 10);
        buttonX = button->getRight() + 10;
    }
    const int codeY = insertButton.getBottom() + 10;
    codeEditor.setBounds (juce::Rectangle<int> (x, codeY, getWidth() - x - 20, getHeight() - codeY - 110).reduced (1));
    resultLabel.setBounds (juce::Rectangle<int> (x, codeEditor.getBottom() + 10, getWidth() - x - 20, 50).reduced (1));
    cancelButton.setTopLeftPosition (resultLabel.getRight() - cancelButton.getWidth(), resultLabel.getBottom() + 10);
    okButton.setTopLeftPosition (cancelButton.getX() - okButton.getWidth() - 10, cancelButton.getY());
    previewButton.setTopLeftPosition (okButton.getX() - previewButton.getWidth() - 20, cancelButton.getY());
}

void CFormulaEditorComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setFont (makeYaHeiFont (16.0f));
    g.setColour (juce::Colours::black);
    const auto label = [&g] (const wchar_t* text, int x, int y, int width)
    {
        g.drawText (text, x, y, width, 30, juce::Justification::centredLeft, false);
    };
    label (L"指标名称", 20, 20, 66);
    label (L"快捷码", 288, 20, 50);
    label (L"指标注释", 20, 60, 66);
    label (L"公式类型", 20, 150, 66);
    if (isTrader())
    {
        label (L"介入时机", signalBox.getX() - 70, 150, 66);
        label (L"介入价位", priceBox.getX() - 70, 150, 66);
    }
    if (hideKLineBox.isVisible())
        label (L"隐藏主图K线", hideKLineBox.getRight() + 6, 150, 110);

    const auto frame = [&g] (juce::Rectangle<int> area, bool focused)
    {
        g.setColour (focused ? focusColour : frameColour);
        g.drawRect (area);
    };
    frame (resultLabel.getBounds().expanded (1), false);
    frame (codeEditor.getBounds().expanded (1), codeEditor.hasKeyboardFocus (true));
    frame (descriptionFrame, descriptionField.hasKeyboardFocus (true));
    frame (params.getBounds().expanded (1), params.isEditing());
}

//==============================================================================
FormulaPtr showFormulaEditor (int kind, const FormulaPtr& formula, FormulaEditorListener* listener)
{
    if (formula == nullptr)
        return {};
    CFormulaEditorComponent editor (kind, formula, listener);
    CModifiableTipDlg dialog (L"修改指标", L"公式编辑器-修改", &editor, editor);
    dialog.runModal();
    return editor.getStored();
}

bool isFormulaUnsaved()
{
    auto& open = *juce::ModalComponentManager::getInstance();
    for (int i = 0; i < open.getNumModalComponents(); ++i)
        if (auto* dialog = dynamic_cast<CModifiableTipDlg*> (open.getModalComponent (i)))
            return dynamic_cast<CFormulaEditorComponent&> (*dialog->getContentComponent()).hasInput();
    return false;
}
