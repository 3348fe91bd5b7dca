/*
 * Shows function groups at the left, the functions of the selected group in a table and the help
 * of the selected function below, and hands the chosen name to functionSelected. A change of
 * category and a click on a column header both go through refillFunctionTable(), which also brings
 * the help up to date. The search box works the other way round: it finds a name in the groups,
 * then selects its category and its row. The confirm button and a double click on a row both end
 * in insert().
 */
#include "pages/formula/CInsertFunctionComponent.h"

#include "pages/formula/ScrollBarLooks.h"
#include "widgets/buttons/KeyFocus.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"

static const juce::Colour treeFrame (169, 176, 196);

CInsertFunctionComponent::CInsertFunctionComponent()
    : look (makeScrollBarLook()), categoryList ({}, &categories), functionTable ({}, &functions)
{
    helpField.setReadOnly (true);
    helpField.setMultiLine (true);
    helpField.setFont (makeYaHeiFont (16.0f));
    helpField.setScrollBarThickness (13);
    helpField.setIndents (8, 6);
    helpField.setColour (juce::TextEditor::outlineColourId, treeFrame);
    helpField.setColour (juce::TextEditor::backgroundColourId, juce::Colours::white);
    helpField.setColour (juce::TextEditor::textColourId, juce::Colour (68, 68, 68));
    helpField.setLookAndFeel (look.get());
    addAndMakeVisible (helpField);

    categories.categoryChanged = [this] { refillFunctionTable(); };
    functions.rowSelected = [this] (const juce::String& help) { helpField.setText (help.replace ("\r\n", "\n"), false); };
    functions.rowDoubleClicked = [this] { insert(); };
    auto header = std::make_unique<CCustomTableHeaderComponent> (order);
    // The order changes first, because the refill passes it on with the functions.
    header->sortRequested = [this] (int column) { order.columnClicked (column); refillFunctionTable(); };
    functionTable.setHeader (std::move (header));
    // The cast gives both pointers one type, which the braced list needs.
    for (auto* list : { &categoryList, static_cast<juce::ListBox*> (&functionTable) })
    {
        list->setColour (juce::ListBox::backgroundColourId, juce::Colour (250, 250, 250));
        list->setColour (juce::ListBox::outlineColourId, treeFrame);
        list->setOutlineThickness (1);
        list->getViewport()->setScrollBarThickness (13);
        list->getViewport()->setLookAndFeel (look.get());
        addAndMakeVisible (list);
    }

    insertButton.onClick = [this] { insert(); };
    cancelButton.onClick = [this] { endDialog (*this, -1); };
    addAndMakeVisible (insertButton);
    addAndMakeVisible (cancelButton);

    lookUp.findMatches = [this] (const juce::String& text) { return findMatches (text); };
    lookUp.itemPicked = [this] (const juce::String& name) { show (name); };
    lookUp.attachTo (*this);
    setTabOrder ({ &lookUp, &categoryList, &functionTable, &helpField, &insertButton });
    setSize (800, 650);
    categoryList.updateContent();
    // Comes after categoryChanged is set, so that this first selection can fill the table.
    categoryList.selectRow (0);
}

CInsertFunctionComponent::~CInsertFunctionComponent()
{
    // The widgets only borrow look, which this class owns, so they let go of it before the members
    // are destroyed.
    helpField.setLookAndFeel (nullptr);
    categoryList.getViewport()->setLookAndFeel (nullptr);
    functionTable.getViewport()->setLookAndFeel (nullptr);
}

void CInsertFunctionComponent::refillFunctionTable()
{
    // Without a selected category the row is -1 and the table keeps what it shows.
    const int row = categoryList.getSelectedRow();
    if (! juce::isPositiveAndBelow (row, int (groups.size())))
        return;
    // The model gets its new functions before updateContent(), which asks it for the number of
    // rows.
    functions.setItems (groups[size_t (row)].items, order);
    functionTable.updateContent();
    functionTable.selectRow (0);
    functionTable.repaint();
    functions.selectedRowsChanged (functionTable.getSelectedRow());     // the same row holds another function now
}

void CInsertFunctionComponent::insert()
{
    // Without a name nothing is reported and the dialog stays open.
    const auto name = functions.getName (functionTable.getSelectedRow());
    if (name.isEmpty())
        return;
    // The callback runs while the dialog is still open. It is the only sign of a choice, since
    // showInsertFunctionDialog() drops the result, 0 here and -1 for cancel.
    if (functionSelected)
        functionSelected (name);
    endDialog (*this, 0);
}

juce::StringArray CInsertFunctionComponent::findMatches (const juce::String& text) const
{
    juce::StringArray names;
    if (text.isNotEmpty())
        for (const auto& group : groups)
            for (const auto& item : group.items)
                if (item.name.containsIgnoreCase (text))
                    names.add (item.name);
    return names;
}

// Compares the whole name, case included, and stops at the first group that holds it.
void CInsertFunctionComponent::show (const juce::String& name)
{
    for (size_t i = 0; i < groups.size(); ++i)
        for (const auto& item : groups[i].items)
            if (item.name == name)
            {
                // The category goes first: it changes the functions in the table, and findName()
                // has to look for the row among the new ones.
                categoryList.selectRow (int (i));
                functionTable.selectRow (functions.findName (name));
                return;
            }
}

void CInsertFunctionComponent::resized()
{
    // Neighbours overlap by one pixel so that their outlines form a single line: the list ends at
    // x 220 and the table starts at 219. At 800 by 650 the list and the help field both end at y
    // 600.
    categoryList.setBounds (20, 30, 200, getHeight() - 80);
    functionTable.setBounds (219, 30, getWidth() - 239, 410);
    helpField.setBounds (219, 439, getWidth() - 239, getHeight() - 489);
    lookUp.setBounds (functionTable.getRight() - CLookComponent::width, 3, CLookComponent::width, CLookComponent::height);
    insertButton.setTopLeftPosition (getWidth() - insertButton.getWidth() - 20, helpField.getBottom() + 10);
    cancelButton.setTopLeftPosition (insertButton.getX() - cancelButton.getWidth() - 10, insertButton.getY());
}

void CInsertFunctionComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
}

void showInsertFunctionDialog (std::function<void (const juce::String&)> functionSelected)
{
    CInsertFunctionComponent content;
    content.functionSelected = std::move (functionSelected);
    showComponentDialog (content, L"插入函数");
}
