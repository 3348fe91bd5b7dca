/*
 * Builds the tree of sectors and stock groups and shows it. makeBlockTree() takes a snapshot in
 * plain BlockNodes from fixed boards, the user's groups and the sector query; the tree items hold
 * references into it and create their sub-items when they are opened. The nodes must therefore
 * neither move nor change while items exist. A left click opens or closes a branch and hands the
 * node to the callback.
 */
#include "pages/mystock/BlockTree.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "mdlink/instruments.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

static constexpr int scrollBar = 13;

static BlockNode sectorsOfType (const juce::String& name, int type)
{
    BlockNode category { name, {} };
    std::vector<v1::stBlock> sectors;
    v1::QNdata_GetBlockInfoWithType (type, sectors);
    // Sectors with blank names are dropped; the others keep their text untrimmed.
    for (auto& sector : sectors)
        if (const auto text = juce::String::fromUTF8 (sector.blockName.c_str()); text.trim().isNotEmpty())
            category.children.push_back ({ text, sector.blockId, BlockNode::market });
    return category;
}

BlockNode makeBlockTree()
{
    static constexpr std::pair<const wchar_t*, const char*> boards[] = {
        { L"沪深A股", "qn_1_sec_8" }, { L"上证A股", "SHind365" }, { L"深证A股", "SZI00051" }, { L"中小板", "SZI00052" },
        { L"创业板", "SZI00131" }, { L"上证B股", "SHind366" }, { L"深证B股", "SZI00132" } };

    BlockNode system { L"系统板块", {} }, own { L"自选股", {} };
    for (auto& [text, id] : boards)
        system.children.push_back ({ text, id, BlockNode::market });
    // A group gets no blockId, so its text is what identifies it.
    for (auto& group : my_stock_interface_mgr::getInstance()->getGroups())
        if (group.name.trim().isNotEmpty())
            own.children.push_back ({ group.name, {}, BlockNode::myStockGroup });

    // subTreeView hides this root, so the five categories appear as the top level. The type
    // numbers are arguments of the sector query and do not set the order here.
    return { L"板块", {}, BlockNode::category,
             { std::move (system), std::move (own), sectorsOfType (L"地区板块", 3), sectorsOfType (L"行业板块", 1),
               sectorsOfType (L"热门概念板块", 2) } };
}

//==============================================================================
subTreeView::subTreeView()
{
    setColour (backgroundColourId, juce::Colours::white);
    setColour (selectedItemBackgroundColourId, juce::Colour (0xffe6e6e6));
    setRootItemVisible (false);
    getViewport()->setScrollBarThickness (scrollBar);
    getViewport()->getVerticalScrollBar().setColour (juce::ScrollBar::thumbColourId, juce::Colour (0xff9c9fa9));
}

void subTreeView::paint (juce::Graphics& g)
{
    // The base fills the background, so the bar has to come after it. The items are drawn later by
    // a child component, and their text ends up above the bar.
    juce::TreeView::paint (g);
    if (auto* item = getSelectedItem (0))
    {
        g.setColour (findColour (selectedItemBackgroundColourId));
        g.fillRect (0, item->getItemPosition (true).getY(), getWidth() - scrollBar, item->getItemHeight());
    }
}

//==============================================================================
CStockSelectTreeViewItem::CStockSelectTreeViewItem (const BlockNode& shown, Chosen onChoice) : node (shown), chosen (std::move (onChoice))
{
}

void CStockSelectTreeViewItem::itemOpennessChanged (bool isNowOpen)
{
    // Clears on closing as well, so a branch opened again starts with newly made children.
    clearSubItems();
    if (isNowOpen)
        for (auto& child : node.children)
            addSubItem (new CStockSelectTreeViewItem (child, chosen));
}

void CStockSelectTreeViewItem::itemClicked (const juce::MouseEvent& event)
{
    if (event.mods.isRightButtonDown())
        return;
    if (mightContainSubItems())
        setOpen (! isOpen());
    // Called for categories, too, so the receiver has to look at the node's kind.
    if (chosen)
        chosen (node);
}

void CStockSelectTreeViewItem::paintItem (juce::Graphics& g, int width, int height)
{
    g.setColour (juce::Colour (0xff333333));
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (node.text, 2, 0, width - 2, height, juce::Justification::centredLeft, true);
}

void CStockSelectTreeViewItem::paintOpenCloseButton (juce::Graphics& g, const juce::Rectangle<float>& area, juce::Colour, bool)
{
    const auto picture = loadPicture (isOpen() ? "openbutton" : "closebutton");
    // Without a picture nothing is drawn, but a click on the line still opens the branch.
    if (picture.isValid())
        g.drawImage (picture, juce::Rectangle<float> (area.getX() + 10.0f, area.getCentreY() - 2.5f, 9.0f, 9.0f));
}
