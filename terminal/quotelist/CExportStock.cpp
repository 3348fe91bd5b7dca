#include "quotelist/CExportStock.h"

#include "quotelist/ExportPages.h"
#include "sys/Open.h"
#include "sys/gui/Presses.h"
#include "widgets/dialogs/CQNCommonDialog.h"

CExportStock::CExportStock (CQuotationViewBase& view)
    : source (view), nextButton (L"下一步"), previousButton (L"上一步"), cancelButton (L"取消")
{
    for (auto* button : { &nextButton, &previousButton, &cancelButton })
        addAndMakeVisible (*button);
    previousButton.setEnabled (false);
    nextButton.setExplicitFocusOrder (1);
    previousButton.onClick = [this] { page->prevStep (*this); };
    nextButton.onClick = [this]
    {
        if (nextButton.getButtonText() == juce::String (L"完成"))
            endDialog (*this, 0);
        else
            page->nextStep (*this);
    };
    cancelButton.onClick = [this] { endDialog (*this, 0); };

    setSize (400, 430);
    setPage (std::make_unique<CSelectFile>());
}

void CExportStock::setPage (std::unique_ptr<CSelectState> newPage)
{
    sys::gui::endPress();                        // it would be for this page
    page = std::move (newPage);
    addAndMakeVisible (*page);
    resized();
}

void CExportStock::resized()
{
    auto area = getLocalBounds();
    auto bar = area.removeFromBottom (50).reduced (21, 0).withTrimmedBottom (20);
    cancelButton.setBounds (bar.removeFromLeft (80));
    nextButton.setBounds (bar.removeFromRight (90));
    bar.removeFromRight (10);
    previousButton.setBounds (bar.removeFromRight (90));
    if (page != nullptr)
        page->setBounds (area);
}

void CExportStock::startExport (std::function<void (bool, juce::String)> done)
{
    std::vector<std::string> codes, quoteColumns;
    if (isFullListExport (columns))
        source.getQuotationData()->copyAllCodes (codes);
    else
        source.getQuotationData()->copyVisibleCodes (codes);
    for (auto& key : columns)
        if (CQuotationTitleMgr::getInstance()->getColumnGroup (key) == QuoteColumn::quote)
            quoteColumns.push_back (key.toStdString());

    fetched->requestValues (quoteColumns, codes, [this, codes, done] (bool ok)
    {
        juce::String error (L"行情数据获取失败，请稍后重试。");
        if (ok)
            ok = writeExportFile (filePath, exportText (source, codes, columns, *fetched, filePath), error);
        const auto path = filePath.toStdString();
        done (ok, error);                        // its message may be the last thing that this wizard sees
        if (ok)
            sys::openDocument (path);
    });
}

void showExportStockDialog (CQuotationViewBase* source, const juce::String& title)
{
    if (source == nullptr)
        return;
    CExportStock wizard (*source);
    showComponentDialog (wizard, title);
}
