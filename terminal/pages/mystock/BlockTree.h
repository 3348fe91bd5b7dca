#pragma once

// The sectors and stock groups to choose from in the stock picker: a tree with names on white. Message thread.

#include <functional>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

// One line of the tree. Only leaves stand for a list of stocks.
struct BlockNode
{
    enum Kind { category, market, myStockGroup };

    juce::String text, blockId;
    Kind kind = category;
    std::vector<BlockNode> children {};
};

BlockNode makeBlockTree();                       // from the market's sectors and the user's groups as they are now

// Marks the selected line over the whole width.
class subTreeView final : public juce::TreeView
{
public:
    subTreeView();
    void paint (juce::Graphics&) override;
};

class CStockSelectTreeViewItem final : public juce::TreeViewItem
{
public:
    using Chosen = std::function<void (const BlockNode&)>;

    CStockSelectTreeViewItem (const BlockNode&, Chosen);

    bool mightContainSubItems() override                            { return ! node.children.empty(); }
    juce::String getUniqueName() const override                     { return node.text; }
    int getItemHeight() const override                              { return 24; }
    void itemOpennessChanged (bool isNowOpen) override;
    void itemClicked (const juce::MouseEvent&) override;
    void itemDoubleClicked (const juce::MouseEvent&) override       {}       // the first click has opened it
    void paintItem (juce::Graphics&, int width, int height) override;
    void paintOpenCloseButton (juce::Graphics&, const juce::Rectangle<float>&, juce::Colour, bool isMouseOver) override;

private:
    const BlockNode& node;                       // of the dialog's tree, which outlives its items
    const Chosen chosen;
};
