#include "pages/formula/CFormulaMainComponent.h"

#include "frame/Commands.h"
#include "frame/ComponentRouter.h"
#include "frame/Messages.h"
#include "pages/formula/CFormulaEditorComponent.h"
#include "pages/formula/CTipDialog.h"
#include "pages/formula/ScrollBarLooks.h"
#include "settings/OnceWritten.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

static constexpr int makersType = 20, combinedType = 4;
static constexpr int shownTypes[] = { 0, 1, 2, combinedType, makersType };

CFormulaMainComponent::CFormulaMainComponent (FormulaMainComponentListener* newListener, CFormulaMgr& store)
    : listener (newListener), formulas (store), look (makeScrollBarLook())
{
    header.tabChosen = [this] (int tab) { setCurrentTab (tab); };
    addAndMakeVisible (header);
    for (auto& view : views)
    {
        view.tree.setColour (juce::TreeView::backgroundColourId, juce::Colours::white);
        view.tree.setColour (juce::TreeView::selectedItemBackgroundColourId, juce::Colour (229, 229, 229));
        view.tree.getViewport()->setScrollBarThickness (13);
        view.tree.getViewport()->setLookAndFeel (look.get());
        view.tree.getViewport()->setWantsKeyboardFocus (false);  // the tree has the keys
        view.tree.setRootItemVisible (false);
        view.tree.setIndentSize (24);
        addChildComponent (view.tree);
    }
    for (auto& view : views)
        addChildComponent (view.note);
    addAndMakeVisible (keepOut);
    show (views[all], makeAllNodes());
    views[all].tree.setVisible (true);

    commonButton.onClick = [this] { toggleCommon(); };
    okButton.onClick = [this] { pick(); };
    cancelButton.onClick = [this] { endDialog (*this, -1); };
    for (auto* button : { &commonButton, &okButton, &cancelButton })
        addAndMakeVisible (button);

    lookUp.findMatches = [this] (const juce::String& text)
    {
        CFormulaMgr::Formulas found;
        formulas.searchFormulas (text.toStdString(), found, header.getCurrentTab() == all);
        juce::StringArray names;
        for (const auto& formula : found)
            names.add (toText (formula->getName()));
        return names;
    };
    lookUp.itemPicked = [this] (const juce::String& name) { selectFormula (name); };
    lookUp.attachTo (*this);
    setSize (800, 650);
    updateForSelection();
}

CFormulaMainComponent::~CFormulaMainComponent()
{
    if (listener != nullptr)
        listener->managerClosing();
    for (auto& view : views)
    {
        view.tree.setRootItem (nullptr);
        view.tree.getViewport()->setLookAndFeel (nullptr);
    }
}

//==============================================================================
juce::ValueTree CFormulaMainComponent::makeAllNodes() const
{
    using namespace formula_node;
    const auto addAll = [] (juce::ValueTree& parent, const CFormulaMgr::Formulas& members, int kind)
    {
        for (const auto& one : members)
            parent.appendChild (make (toText (one->getName()), formula, kind), nullptr);
    };

    auto tree = make (L"指标系统", root, 0, true);
    for (const int kind : shownTypes)
    {
        auto typeNode = make (toText (CFormulaMgr::getTypeName (kind)), type, kind, kind == shownTypes[0]);
        CFormulaMgr::Formulas members;
        if (kind == makersType)
        {
            formulas.getCommonList (members);
            addAll (typeNode, members, kind);
        }
        else if (kind != combinedType)
        {
            std::set<std::string> names;                         // those of the store, and those that its formulas carry
            for (const auto& one : formulas.getGroupById (kind))
                names.insert (one.name);
            CFormulaMgr::Formulas everything;
            formulas.getAllFormulas (everything);
            for (const auto& one : everything)
                if (one->getKind() == kind && ! one->isIndicator())
                    names.insert (one->getAlias());
            for (const auto& name : names)
            {
                formulas.findByKindAndAlias (members, kind, name);
                auto groupNode = name.empty() ? typeNode : make (toText (name), group, kind);
                addAll (groupNode, members, kind);
                if (! name.empty())
                    typeNode.appendChild (groupNode, nullptr);
            }
        }
        tree.appendChild (typeNode, nullptr);
    }
    return tree;
}

juce::ValueTree CFormulaMainComponent::makeCommonNodes() const
{
    using namespace formula_node;
    CFormulaMgr::Formulas marked;
    formulas.getFormulaList (marked);
    auto tree = make (L"指标系统", root, 0, true);
    for (const int kind : shownTypes)
    {
        auto typeNode = make (toText (CFormulaMgr::getTypeName (kind)), type, kind, tree.getNumChildren() == 0);
        for (const auto& one : marked)
            if ((one->isIndicator() ? makersType : one->getKind()) == kind)
                typeNode.appendChild (make (toText (one->getName()), formula, kind), nullptr);
        if (typeNode.getNumChildren() > 0)
            tree.appendChild (typeNode, nullptr);
    }
    return tree;
}

void CFormulaMainComponent::show (View& view, const juce::ValueTree& node)
{
    view.tree.setRootItem (nullptr);
    view.node = node;
    view.root = std::make_unique<CTreeViewItemMain> (node, static_cast<CTreeViewItemMain::CListener&> (*this));
    view.tree.setRootItem (view.root.get());
}

void CFormulaMainComponent::setCurrentTab (int tab)
{
    lookUp.clear();
    if (tab == common)
        show (views[common], makeCommonNodes());
    for (int i = 0; i < 2; ++i)
    {
        views[size_t (i)].tree.setVisible (i == tab && views[size_t (i)].node.getNumChildren() > 0);
        views[size_t (i)].note.setVisible (i == tab);
    }
    updateForSelection();
    repaint();
}

//==============================================================================
CTreeViewItemMain* CFormulaMainComponent::getSelectedItem() const
{
    return dynamic_cast<CTreeViewItemMain*> (current().tree.getSelectedItem (0));
}

FormulaPtr CFormulaMainComponent::getSelectedFormula() const
{
    const auto* item = getSelectedItem();
    if (item == nullptr || formula_node::levelOf (item->getNode()) != formula_node::formula)
        return {};
    return formulas.findFormula (formula_node::textOf (item->getNode()).toStdString());
}

void CFormulaMainComponent::updateForSelection()
{
    const auto formula = getSelectedFormula();
    commonButton.setEnable (formula != nullptr);
    okButton.setEnable (formula != nullptr);
    if (formula != nullptr)
        commonButton.setButtonText (formula->isCommon() ? L"取消常用" : L"设为常用");
    showNote (formula);
}

void CFormulaMainComponent::showNote (const FormulaPtr& formula)
{
    auto& view = current();
    const int treeWidth = content.getWidth() / 5 * 2 + 10;
    if (formula == nullptr)
    {
        view.note.close();
        view.tree.setBounds (content.reduced (1));
        return;
    }
    view.tree.setBounds (content.reduced (1).withWidth (treeWidth));
    view.note.setNoteText (toText (formula->getDescription()));
    view.note.setVisible (true);
    view.note.open (content.reduced (0, 1).withTrimmedLeft (treeWidth).withTrimmedRight (1));
}

void CFormulaMainComponent::itemSelected (int)                   { updateForSelection(); }
void CFormulaMainComponent::itemClosed()                         { if (content.getWidth() > 0) updateForSelection(); }

void CFormulaMainComponent::nodeDoubleClicked (int level, juce::TreeViewItem* item)
{
    if (level == formula_node::formula)
        pick();
    else
        item->setOpen (! item->isOpen());
}

// Only the branch that leads to it stays open.
void CFormulaMainComponent::selectFormula (const juce::String& name)
{
    const std::function<juce::ValueTree (const juce::ValueTree&)> find = [&] (const juce::ValueTree& node) -> juce::ValueTree
    {
        if (formula_node::levelOf (node) == formula_node::formula && formula_node::textOf (node) == name)
            return node;
        for (const auto& child : node)
            if (auto found = find (child); found.isValid())
                return found;
        return {};
    };
    auto& view = current();
    const auto wanted = find (view.node);
    if (name.isEmpty() || ! wanted.isValid())
        return;

    for (juce::TreeViewItem* item = view.root.get(); item != nullptr;)
    {
        juce::TreeViewItem* next = nullptr;
        for (int i = 0; i < item->getNumSubItems(); ++i)
        {
            auto* child = dynamic_cast<CTreeViewItemMain*> (item->getSubItem (i));
            const bool leadsThere = child->getNode() == wanted || wanted.isAChildOf (child->getNode());
            child->setOpen (leadsThere && child->getNode() != wanted);
            if (child->getNode() == wanted)
            {
                child->setSelected (true, true);
                view.tree.scrollToKeepItemVisible (child);
                return;
            }
            if (leadsThere)
                next = child;
        }
        item = next;
    }
}

//==============================================================================
void CFormulaMainComponent::pick()
{
    const auto formula = getSelectedFormula();
    if (formula == nullptr)
        return;
    if (auto* told = std::exchange (listener, nullptr))
        told->formulaChosen (toText (formula->getName()));
    endDialog (*this, 1);
}

void CFormulaMainComponent::toggleCommon()
{
    const auto formula = getSelectedFormula();
    if (formula == nullptr)
        return;
    const bool isCommon = ! formula->isCommon();
    formula->setCommon (isCommon);
    if (listener != nullptr)
        listener->commonChanged (formula, isCommon);
    if (header.getCurrentTab() == common)
    {
        auto node = getSelectedItem()->getNode();
        node.getParent().removeChild (node, nullptr);
    }
    updateForSelection();
    const auto tell = [self = SafePointer<CFormulaMainComponent> (this)]
    {
        if (self != nullptr)
            showTipDialog (L"提示", CTipDialog::success, L"设置成功", {});
    };
    if (! formulas.saveCommonFormulas (onceWritten (tell)))
        showTipDialog (L"提示", CTipDialog::failure, L"设置失败", "saveFormula failed");
}

//==============================================================================
void CFormulaMainComponent::resized()
{
    header.setBounds (20, 20, getWidth() - 40, 30);
    lookUp.setBounds (header.getRight() - 199, header.getY() + 3, CLookComponent::width, CLookComponent::height);
    content = { header.getX(), header.getBottom(), header.getWidth(), getHeight() - header.getHeight() - 70 };
    const int noteWidth = content.getWidth() - content.getWidth() / 5 * 2 - 11;
    for (auto& view : views)
    {
        view.tree.setBounds (content.reduced (1));
        view.note.setClosedBounds ({ getWidth() - 20, content.getY() + 1, noteWidth, content.getHeight() - 2 });
    }
    keepOut.setBounds (getWidth() - 21, content.getY() + 1, 21, content.getHeight() - 2);

    const int y = content.getBottom() + 9;
    commonButton.setTopLeftPosition (20, y);
    cancelButton.setTopLeftPosition (getWidth() - cancelButton.getWidth() - 20, y);
    okButton.setTopLeftPosition (cancelButton.getX() - okButton.getWidth() - 10, y);
}

void CFormulaMainComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colour (169, 176, 196));
    g.drawRect (content.withTop (content.getY() - 1));
    if (header.getCurrentTab() == all || current().node.getNumChildren() > 0)
        return;
    const auto picture = loadPicture ("no_common");
    const auto place = getLocalBounds().withSizeKeepingCentre (picture.getWidth(), picture.getHeight());
    g.drawImageAt (picture, place.getX(), place.getY());
    g.setColour (juce::Colours::black);
    g.setFont (makeYaHeiFont (16.0f));
    g.drawText (L"无常用公式，请添加！", 0, place.getBottom() + 5, getWidth(), 22, juce::Justification::centred);
}

//==============================================================================
static int runManager (FormulaMainComponentListener* listener, const juce::String& selected)
{
    CFormulaMainComponent manager (listener);
    manager.selectFormula (selected);
    return showComponentDialog (manager, L"公式管理");
}

int showFormulaManager (FormulaMainComponentListener* listener)
{
    static bool isOpen = false;
    if (isOpen)
        return -2;
    const juce::ScopedValueSetter<bool> open (isOpen, true);
    if (listener != nullptr)
        return runManager (listener, {});

    struct Choice final : FormulaMainComponentListener
    {
        void formulaChosen (const juce::String& chosen) override { name = chosen; }
        void commonChanged (const FormulaPtr&, bool) override
        {
            ComponentRouter::getInstance()->sendMessage (messageText ({ { "TO_COMPONENT_NAME", "KChart" }, { "FunctionNo", commands::commonFormulasChanged } }));
        }
        juce::String name;
    } choice;
    int result;
    while ((result = runManager (&choice, choice.name)) == 1)
        if (const auto formula = CFormulaMgr::getInstance()->findFormula (choice.name.toStdString()))
            choice.name = toText (showFormulaEditor (formula->getKind(), formula, nullptr)->getName());
    return result;
}
