#pragma once

// "添加股票": finds stocks by code, name or initials and puts them into one group, or takes them out. Below the search box
// stands one of three panels: what was found, what was added before, or a note that there is nothing. Message thread.

#include "pages/mystock/CCodeList.h"
#include "widgets/dialogs/emptyData_Component.h"

class CState : public juce::Component
{
public:
    enum Id { tip, history, search };

    explicit CState (int stateId) : id (stateId) {}
    const int id;

    virtual void setData (const std::vector<v1::ObjInfo>&) {}
    virtual void selectRow (int) {}
    void paint (juce::Graphics&) override;
};

class CStateTip final : public CState
{
public:
    CStateTip();
    void resized() override;

private:
    emptyData_Component note;
};

class CStateSearch : public CState
{
public:
    CStateSearch (const juce::String& groupName, std::function<void()> onActedOn, int stateId = search);

    void setData (const std::vector<v1::ObjInfo>& found) override           { list.setItems (found); }
    void selectRow (int row) override                                       { list.selectRow (row); }
    bool keyPressed (const juce::KeyPress& key) override                    { return list.keyPressed (key); }
    void resized() override                                                 { layoutList (getLocalBounds()); }

protected:
    void layoutList (juce::Rectangle<int>);
    CCodeList list;
};

class CStateHistory final : public CStateSearch
{
public:
    CStateHistory (const juce::String& groupName, std::function<void()> onActedOn);
    void resized() override;

private:
    juce::Label title;
};

class CodeListComponent final : public juce::Component, private juce::KeyListener
{
public:
    explicit CodeListComponent (const juce::String& groupName);
    ~CodeListComponent() override;

    int getState() const                         { return current == nullptr ? -1 : current->id; }
    void mouseDown (const juce::MouseEvent&) override;
    void paint (juce::Graphics& g) override      { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    using juce::Component::keyPressed;
    bool keyPressed (const juce::KeyPress&, juce::Component*) override;
    void onSearchTextChanged();
    void setState (int id);

    juce::TextEditor searchBox;
    juce::String searched;                       // the text that the results answer
    std::vector<v1::ObjInfo> results;
    juce::OwnedArray<CState> states;
    CState* current = nullptr;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CodeListComponent)
};

void showAddStockDialog (const juce::String& groupName);
