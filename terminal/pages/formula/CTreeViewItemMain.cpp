#include "pages/formula/CTreeViewItemMain.h"

#include "data/formula/CFormulaMgr.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

static const juce::Identifier textId ("text"), openId ("initial_open"), levelId ("level"), typeId ("type");

juce::ValueTree formula_node::make (const juce::String& text, int level, int kind, bool open)
{
    return { "TreeItem", { { textId, text }, { openId, open }, { levelId, level }, { typeId, kind } } };
}

juce::String formula_node::textOf (const juce::ValueTree& node)  { return node[textId]; }
int formula_node::levelOf (const juce::ValueTree& node)          { return node[levelId]; }
int formula_node::kindOf (const juce::ValueTree& node)           { return node[typeId]; }

//==============================================================================
CTreeViewItemMain::CTreeViewItemMain (const juce::ValueTree& shown, CListener& owner)
    : node (shown), listener (owner)
{
    setDrawsInLeftMargin (true);
    setOpen (node[openId]);
    node.addListener (this);
}

void CTreeViewItemMain::rebuild()
{
    clearSubItems();
    for (const auto& child : node)
        addSubItem (new CTreeViewItemMain (child, listener));
}

void CTreeViewItemMain::childrenChanged (const juce::ValueTree& parent)
{
    if (parent != node)
        return;
    if (isOpen())
        rebuild();
    treeHasChanged();
}

void CTreeViewItemMain::itemOpennessChanged (bool isNowOpen)
{
    if (isNowOpen)
        return rebuild();
    clearSubItems();
    listener.itemClosed();
}

void CTreeViewItemMain::itemSelectionChanged (bool isNowSelected)
{
    if (isNowSelected)
        listener.itemSelected (formula_node::levelOf (node));
}

void CTreeViewItemMain::itemDoubleClicked (const juce::MouseEvent&)
{
    listener.nodeDoubleClicked (formula_node::levelOf (node), this);
}

//==============================================================================
void CTreeViewItemMain::paintOpenCloseButton (juce::Graphics& g, const juce::Rectangle<float>& area, juce::Colour, bool)
{
    g.drawImage (loadPicture (isOpen() ? "tree_open" : "tree_close"), area.withSizeKeepingCentre (16.0f, 16.0f));
}

// What the user changed or wrote is orange; a formula of the system that is marked as common is blue.
void CTreeViewItemMain::paintItem (juce::Graphics& g, int width, int height)
{
    static const juce::Colour plain (51, 51, 51), orange (255, 144, 0), blue (0, 111, 255);
    const auto text = formula_node::textOf (node);
    const int level = formula_node::levelOf (node);
    const auto& store = *CFormulaMgr::getInstance();
    auto colour = plain;
    juce::String icon;

    if (level == formula_node::formula)
    {
        if (const auto formula = store.findFormula (text.toStdString()))
        {
            icon = formula->isSystem() ? "tree_empty" : "pen";
            colour = ! formula->isSystem() ? orange : formula->isCommon() ? blue : plain;
        }
    }
    else if (node.getNumChildren() == 0)
        icon = "tree_empty";

    if (level == formula_node::group)
    {
        CFormulaMgr::Formulas members;
        store.findByKindAndAlias (members, formula_node::kindOf (node), text.toStdString());
        if (members.empty() || std::any_of (members.begin(), members.end(), [] (const FormulaPtr& one) { return ! one->isSystem(); }))
            colour = orange;
    }

    if (icon.isNotEmpty())
        g.drawImage (loadPicture (icon), juce::Rectangle<int> (-21, (height - 16) / 2, 16, 16).toFloat());
    g.setColour (colour);
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (text, 0, 0, width, height, juce::Justification::centredLeft);
}
