/*
 * Lets the user pick one stock in a modal dialog. The node chosen in the tree reaches showBlock,
 * which fills model.codes; the table paints them and notes the clicked one in model.selected.
 * Typing runs from the search box through keyTyped to the popup, whose pick arrives in
 * spiritItemPicked and is kept in found. getResult joins both ways, and found wins. The dialog
 * ends with 1 for a choice and 2 for cancel, and runModal hands out data only on 1.
 */
#include "pages/mystock/CStockSelect.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/GoodsInfo.h"
#include "data/quotes/SpiritRecordMgr.h"
#include "mdlink/instruments.h"
#include "pages/mystock/DialogButtons.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/dialogs/MessageComponents.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

// getNumRows in the header divides by a 4 of its own, which has to change together with perRow.
static constexpr int perRow = 4, searched = 57;            // shares, indices and sectors
static const juce::Colour stockInk (0xff333333), line (0xff282828), thumb (0xff9c9fa9), frame (0xff3a4053);

static CStockSelect::Choice choiceOf (const v1::ObjInfo& info)
{
    return { juce::String::fromUTF8 (info.code.c_str()), juce::String::fromUTF8 (info.label.c_str()) };
}

CStockSelect::CStockSelect()
    : root (blocks, [this] (auto& node) { showBlock (node); }),
      popup (SpiritRecordMgr::stockPicker, false, searched, juce::Colours::white, juce::Colours::black, true)
{
    root.setOpen (true);
    tree.setRootItem (&root);
    addAndMakeVisible (tree);

    list.setRowHeight (25);
    list.setColour (juce::ListBox::backgroundColourId, juce::Colours::white);
    list.getViewport()->setScrollBarThickness (13);
    list.getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, thumb);
    addAndMakeVisible (list);

    makeBlueButton (okButton, 16.0f);
    makeWhiteButton (cancelButton, 16.0f);
    okButton.onClick = [this] { confirm(); };
    cancelButton.onClick = [this] { endDialog (*this, 2); };
    addAndMakeVisible (okButton);
    addAndMakeVisible (cancelButton);

    searchBox.setColour (juce::TextEditor::backgroundColourId, juce::Colours::white);
    searchBox.setColour (juce::TextEditor::outlineColourId, frame);
    searchBox.setColour (juce::TextEditor::focusedOutlineColourId, frame);
    searchBox.setColour (juce::TextEditor::textColourId, stockInk);
    searchBox.setFont (makeYaHeiFont (14.0f));
    searchBox.setIndents (6, 6);
    searchBox.setListener (this);
    searchBox.setPopup (&popup);
    searchBox.setExplicitFocusOrder (1);         // the user types at once
    addAndMakeVisible (searchBox);

    popup.setListener (this);
    popup.setTitleVisible (false);
    popup.setAlwaysOnTop (true);
    popup.addMouseListener (this, true);
    addChildComponent (popup);
    setSize (600, 400);
}

// The listeners are let go while all members still exist, so no call can reach a half destroyed
// dialog. The tree does not own its root item, which is a member here.
CStockSelect::~CStockSelect()
{
    popup.setListener (nullptr);
    searchBox.setListener (nullptr);
    tree.setRootItem (nullptr);
}

int CStockSelect::runModal (const juce::String& title, Choice& choice, std::vector<std::string>& listCodes)
{
    CStockSelect content;
    CQNCommonDialog dialog (title, &content);
    dialog.setWantsKeyboardFocus (false);        // its search box gets it
    const auto result = dialog.runModal();
    if (result == 1)
    {
        choice = content.getResult();
        // These are the codes the table shows at the end. A stock found by typing need not be
        // among them.
        listCodes = content.model.codes;
    }
    return result;
}

//==============================================================================
CStockSelect::Choice CStockSelect::CModel::choiceAt (int index) const
{
    // Any index outside the list, -1 included, gives an empty choice that is not valid, so callers
    // can pass selected unchecked.
    return juce::isPositiveAndBelow (index, int (codes.size())) ? choiceOf (goodsInfoOf (codes[size_t (index)])) : Choice();
}

CStockSelect::Choice CStockSelect::getResult() const
{
    return found.isValid() ? found : model.choiceAt (model.selected);
}

void CStockSelect::showBlock (const BlockNode& node)
{
    // A category has no stocks of its own: the table and its selection stay as they were.
    if (node.kind == BlockNode::category)
        return;

    // Resets selected too, or the old index would point at some other stock in the new list.
    model = {};
    if (node.kind == BlockNode::myStockGroup)
        for (auto& code : my_stock_interface_mgr::getInstance()->getStockList (node.text))
            model.codes.push_back (code.toStdString());
    else
    {
        v1::stBlock block;
        v1::QNdata_GetBlockInfo (node.blockId.toStdString(), block);
        model.codes.assign (block.stocks.begin(), block.stocks.end());
    }
    list.updateContent();
    list.setVerticalPosition (0);
    list.repaint();
    // After a click in the tree the user can go on typing. A box that is not on screen cannot take
    // the focus.
    if (searchBox.isShowing())
        searchBox.grabKeyboardFocus();
}

void CStockSelect::confirm()
{
    // A valid click in the table goes first, and the popup is left alone. getResult is asked again
    // below because the pick may have set found.
    if (! getResult().isValid())
        popup.pickSelected ({});                 // a result that was only clicked
    if (getResult().isValid())
        endDialog (*this, 1);
    else
        showMessageComponentDialog (L"提示", L"请先选择股票", {});
}

void CStockSelect::stockDoubleClicked()
{
    if (model.choiceAt (model.selected).isValid())
        endDialog (*this, 1);
}

//==============================================================================
// typing

bool CStockSelect::keyTyped (const juce::KeyPress& key, const juce::String& text)
{
    // While the popup is open, Escape goes on to it instead, so the dialog does not close under an
    // open popup.
    if (key.isKeyCode (juce::KeyPress::escapeKey) && ! popup.isVisible())
        return false;                            // closes the dialog
    if (text.isNotEmpty())
        lookForAnother();
    const bool used = popup.handleEditorKey (key, text);
    if (text.isEmpty())
        emptyBoxClicked();                       // nothing found is left
    return used;
}

void CStockSelect::mouseDown (const juce::MouseEvent& event)
{
    // The constructor registered this as a mouse listener on the popup and its children, so their
    // clicks arrive here as well as the dialog's own, which must not clear the selection.
    if (popup.isParentOf (event.eventComponent))
        lookForAnother();
}

// The one in the table is not meant any more.
void CStockSelect::lookForAnother()
{
    model.selected = -1;
    list.repaint();
}

void CStockSelect::emptyBoxClicked()
{
    popup.showHistory (SpiritRecordMgr::stocks | SpiritRecordMgr::blocks | SpiritRecordMgr::indices);
}

void CStockSelect::spiritItemPicked (v1::ObjInfo item, const juce::String&, int, int)
{
    // An item without code or name makes found invalid: the dialog stays open, and getResult looks
    // at the table again.
    found = choiceOf (item);
    if (found.isValid())
        endDialog (*this, 1);
}

//==============================================================================
void CStockSelect::SourceItemListboxContents::listBoxItemClicked (int row, const juce::MouseEvent& event)
{
    auto& list = dialog.list;
    const auto width = juce::jmax (1, list.getVisibleContentWidth());
    const auto x = event.getEventRelativeTo (&list).x;
    // The column comes from x in the list's coordinates: 400 wide, x = 250 gives 250 * 4 / 400 =
    // 2, so in row 3 the index is 14. The limits keep x outside the content in the first or last
    // column. A cell behind the last stock clears the selection.
    const auto index = row * perRow + juce::jlimit (0, perRow - 1, x * perRow / width);
    dialog.model.selected = index < int (dialog.model.codes.size()) ? index : -1;
    list.repaint();
}

void CStockSelect::SourceItemListboxContents::paintListBoxItem (int row, juce::Graphics& g, int width, int height, bool)
{
    static const auto picture = loadPicture ("popup_icon_shares_default");
    const auto font = makeYaHeiFont (16.0f);
    const auto cellWidth = width / perRow;
    for (int i = 0; i < perRow; ++i)
    {
        const auto index = row * perRow + i;
        // Happens in the last row, which getNumRows always leaves partly or wholly empty: 8 stocks
        // make 3 rows, the third blank.
        if (index >= int (dialog.model.codes.size()))
            return;

        // Multiplied before dividing, so the rounding does not add up: a width of 435 starts the
        // cells at 0, 108, 217 and 326.
        juce::Rectangle<int> cell (width * i / perRow, 0, cellWidth, height);
        if (index == dialog.model.selected)
        {
            g.setColour (juce::Colour (0xffadd8e6));
            g.fillRect (cell);
        }
        cell.removeFromLeft (8);
        if (picture.isValid())
        {
            g.drawImageAt (picture, cell.getX(), (height - picture.getHeight()) / 2);
            cell.removeFromLeft (picture.getWidth());
        }
        g.setColour (stockInk);
        g.setFont (font);
        g.drawText (juce::String::fromUTF8 (goodsInfoOf (dialog.model.codes[size_t (index)]).name.c_str()), cell.withTrimmedLeft (10),
                    juce::Justification::centredLeft, true);
    }
}

//==============================================================================
void CStockSelect::paint (juce::Graphics& g)
{
    const auto w = float (getWidth()), h = float (getHeight());
    g.fillAll (juce::Colours::white);
    g.setColour (line);
    g.drawLine (0.0f, h - 40.0f, w, h - 40.0f, 0.5f);
    g.drawLine (w / 4.0f, 0.0f, w / 4.0f, h - 40.0f, 0.5f);
    g.setColour (juce::Colours::black);
    g.setFont (makeYaHeiFont (14.0f));
    g.drawText (juce::String (L"股票代码/简称"), 10, getHeight() - 40, 90, 40, juce::Justification::centred);
}

void CStockSelect::resized()
{
    // Has to agree with paint, which draws its lines at w / 4 and h - 40 and the caption left of
    // the search box, up to x = 100. The popup opens upwards, its lower edge on the top of the
    // box.
    const auto w = getWidth(), h = getHeight();
    tree.setBounds (1, 1, w / 4 - 2, h - 47);
    list.setBounds (w / 4 + 1, 1, w - w / 4 - 2, h - 47);
    okButton.setBounds (w * 3 / 4 - 10, h - 35, 70, 30);
    cancelButton.setBounds (w * 3 / 4 + 70, h - 35, 70, 30);
    searchBox.setBounds (100, h - 35, 160, 30);
    popup.setBounds (searchBox.getX(), searchBox.getY() - 150, 160, 150);
}
