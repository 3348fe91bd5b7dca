#include "widgets/table/CTableController.h"

CTableController::CTableController (CTableView::Listener* listener, int columnFlagMask)
    : model (std::make_shared<CTableModel>()), view (std::make_shared<CTableView> (listener, model, columnFlagMask))
{
    addAndMakeVisible (*view);
}

CTableController::~CTableController()
{
    view->setListener (nullptr);                                    // the owner that listens is going too
}

bool CTableController::scrollToTop()
{
    auto& bar = view->getListBox().getVerticalScrollBar();
    return bar.scrollToTop();
}

bool CTableController::scrollToBottom()
{
    auto& bar = view->getListBox().getVerticalScrollBar();
    return bar.scrollToBottom();
}

void CTableController::resized()
{
    view->setBounds (getLocalBounds());
}

bool CTableController::keyPressed (const juce::KeyPress& key)
{
    return view->keyPressed (key);
}
