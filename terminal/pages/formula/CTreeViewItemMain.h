#pragma once

// One line of the formula manager's trees: a type, a group or a formula. Follows its node; all that a click does is told
// to the manager. Message thread.

#include <juce_data_structures/juce_data_structures.h>
#include <juce_gui_basics/juce_gui_basics.h>

namespace formula_node {
enum Level { root, type, group, formula };
juce::ValueTree make (const juce::String& text, int level, int kind, bool open = false);
juce::String textOf (const juce::ValueTree&);
int levelOf (const juce::ValueTree&);
int kindOf (const juce::ValueTree&);
}

class CTreeViewItemMain final : public juce::TreeViewItem, private juce::ValueTree::Listener
{
public:
    struct CListener
    {
        virtual ~CListener() = default;
        virtual void itemSelected (int level) = 0;
        virtual void nodeDoubleClicked (int level, juce::TreeViewItem*) = 0;
        virtual void itemClosed() = 0;
    };

    CTreeViewItemMain (const juce::ValueTree&, CListener&);

    const juce::ValueTree& getNode() const                       { return node; }

    bool mightContainSubItems() override                         { return node.getNumChildren() > 0; }
    juce::String getUniqueName() const override                  { return formula_node::textOf (node); }
    int getItemHeight() const override                           { return 24; }
    void itemOpennessChanged (bool isNowOpen) override;
    void itemSelectionChanged (bool isNowSelected) override;
    void itemDoubleClicked (const juce::MouseEvent&) override;
    void paintItem (juce::Graphics&, int width, int height) override;
    void paintOpenCloseButton (juce::Graphics&, const juce::Rectangle<float>&, juce::Colour, bool) override;

private:
    void rebuild();
    void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override   { repaintItem(); }
    void valueTreeChildAdded (juce::ValueTree& parent, juce::ValueTree&) override        { childrenChanged (parent); }
    void valueTreeChildRemoved (juce::ValueTree& parent, juce::ValueTree&, int) override { childrenChanged (parent); }
    void valueTreeChildOrderChanged (juce::ValueTree& parent, int, int) override         { childrenChanged (parent); }
    void childrenChanged (const juce::ValueTree& parent);

    juce::ValueTree node;
    CListener& listener;
};
