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
    return scrollToRow (0);
}

// The scroll bar alone would tell the list later, and forget it when the rows change until then.
double CTableController::getFirstRow() const
{
    auto& list = view->getListBox();
    return double (list.getViewport()->getViewPositionY()) / list.getRowHeight();
}

bool CTableController::scrollToRow (double row)
{
    auto& list = view->getListBox();
    auto& viewport = *list.getViewport();
    const auto before = viewport.getViewPositionY();
    viewport.setViewPosition (viewport.getViewPositionX(), juce::roundToInt (row * list.getRowHeight()));
    return viewport.getViewPositionY() != before;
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
