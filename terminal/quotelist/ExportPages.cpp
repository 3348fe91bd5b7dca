/*
 * Three pages of an export wizard: the file, the columns, then the export with its progress. The
 * first two check their input in nextStep, store it in the wizard and hand over a newly made page
 * through setPage as their last call. Going back makes a new page too, so earlier entries and
 * ticks return to their defaults. The pages also switch the wizard's buttons. Where code needs the
 * page after a dialog or an asynchronous call, a SafePointer tells whether it still exists.
 */
#include "quotelist/ExportPages.h"

#include "sys/gui/FileChoice.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/looks/Fonts.h"

namespace {

const juce::Colour captionColour (0xff333333), hintColour (0xff666666);
constexpr int rowPitch = 22;

// Returns the answer of the box; callers that offer a choice compare it with 1 for consent.
int notice (const juce::String& text, int buttons = CQNMessageBox::ok)
{
    return showMessageBox (L"提示", text, buttons, 300);
}

void paintPanel (juce::Graphics& g, juce::Rectangle<int> area)
{
    g.setColour (juce::Colour (0xfffafafa));
    g.fillRect (area);
    g.setColour (juce::Colour (0xfff0f0f0));
    g.drawRect (area);
}

void paintCaption (juce::Graphics& g, const juce::String& text, juce::Rectangle<int> area)
{
    g.setFont (makeYaHeiFont (20));
    g.setColour (captionColour);
    g.drawText (text, area, juce::Justification::centredLeft);
}

// Falls back to the home folder where the system has no desktop directory.
juce::File desktopFolder()
{
    const auto desktop = juce::File::getSpecialLocation (juce::File::userDesktopDirectory);
    return desktop.isDirectory() ? desktop : juce::File::getSpecialLocation (juce::File::userHomeDirectory);
}

juce::String freeName()                          // "table", "table1", "table2" …
{
    const auto base = desktopFolder().getChildFile ("table").getFullPathName();
    auto name = base;
    // A name counts as taken if either extension exists, because the type can still be changed on
    // the page. With table.csv and table1.txt present the result is table2. After table998 the
    // search ends and table999 is returned unchecked; nextStep still asks before replacing it.
    for (int n = 1; n < 1000 && (juce::File (name + ".csv").exists() || juce::File (name + ".txt").exists()); ++n)
        name = base + juce::String (n);
    return name;
}

// Strips only the two extensions that the page itself adds, both four characters long. So
// report.csv saved as text becomes report.txt, while report.xls keeps its ending and becomes
// report.xls.csv.
juce::String withoutOwnExtension (const juce::String& path)
{
    return path.endsWithIgnoreCase (".csv") || path.endsWithIgnoreCase (".txt") ? path.dropLastCharacters (4) : path;
}

// "~" is the user's folder. Empty: what he typed names no file.
juce::String fullPath (const juce::String& typed, const juce::String& extension)
{
    // With the home folder /home/u and the extension .txt, "~/out.csv" becomes /home/u/out.txt. A
    // relative name such as "out", a folder such as "/tmp/" and a bare "/tmp/.csv", which is
    // stripped to "/tmp/", all give an empty string.
    auto name = withoutOwnExtension (typed.trim());
    if (name.startsWith ("~/"))                  // the framework would take "~/.." for a place below the working folder
        name = juce::File::getSpecialLocation (juce::File::userHomeDirectory).getFullPathName() + name.substring (1);
    const bool isFile = name.startsWithChar ('/') && ! name.endsWithChar ('/');
    return isFile ? juce::File (name + extension).getFullPathName() : juce::String();
}

}

//==============================================================================

CSelectFile::CSelectFile()
{
    pathEditor.setFont (makeYaHeiFont (18));
    pathEditor.setColour (juce::TextEditor::outlineColourId, juce::Colour (0xffe1e1e1));
    pathEditor.setColour (juce::TextEditor::focusedOutlineColourId, juce::Colour (0xffe1e1e1));
    pathEditor.setText (freeName());
    typeBox.addItem (L"Excel文件", 1);
    typeBox.addItem (L"txt文件", 2);
    typeBox.setSelectedId (1, juce::dontSendNotification);
    browseButton.onClick = [this] { browse(); };
    for (auto* child : std::initializer_list<juce::Component*> { &pathEditor, &browseButton, &typeBox })
        addAndMakeVisible (*child);
}

void CSelectFile::browse()
{
    const juce::Component::SafePointer<CSelectFile> page (this);
    const auto file = sys::gui::chooseFile (true, "Choose a file to save...", desktopFolder(), "*.txt;*.csv");
    if (page == nullptr || file == juce::File())
        return;
    // Kept with its extension, though the editor shows the path without .csv or .txt. nextStep
    // does not ask about replacing this one file again; if the type box gives another extension,
    // the path differs and the question comes.
    confirmedPath = file.getFullPathName();
    pathEditor.setText (withoutOwnExtension (confirmedPath));
}

void CSelectFile::nextStep (CExportStock& wizard)
{
    // The type box decides the extension, whatever ending was typed or chosen in the dialog.
    const auto path = fullPath (pathEditor.getText(), typeBox.getSelectedId() == 1 ? ".csv" : ".txt");
    const juce::Component::SafePointer<CSelectFile> page (this);
    if (const auto problem = checkExportFile (path); problem.isNotEmpty())
    {
        notice (problem);
        return;
    }
    // The page is tested after the question, since it may have been closed while the box was open.
    // On any other answer than 1 the user stays here and nothing is stored in the wizard.
    if (path != confirmedPath && juce::File (path).exists()
        && (notice (L"文件已存在，是否替换？", CQNMessageBox::ok | CQNMessageBox::cancel) != 1 || page == nullptr))
        return;

    wizard.setFilePath (path);
    wizard.getPreviousButton().setEnabled (true);
    wizard.setPage (std::make_unique<CSelsectData> (wizard.getTableType()));
}

void CSelectFile::resized()
{
    auto area = getLocalBounds().reduced (20, 1);
    area.removeFromTop (46);
    auto row = area.removeFromTop (28);
    browseButton.setBounds (row.removeFromRight (80));
    pathEditor.setBounds (row);
    // Leaves room for the hint that paint draws from 155 to 180: 1 + 46 + 28 + 108 puts the type
    // box at 183. Change both together.
    area.removeFromTop (108);
    typeBox.setBounds (area.reduced (125, 0).removeFromTop (30));
}

void CSelectFile::paint (juce::Graphics& g)
{
    auto area = getLocalBounds().reduced (20, 1);
    paintCaption (g, L"导出到文件：", area.removeFromTop (26));
    paintPanel (g, area.withTrimmedBottom (16));
    g.setFont (makeYaHeiFont (18));
    g.setColour (hintColour);
    g.drawText (juce::String (L"请选择导出类型"), 0, 155, getWidth(), 25, juce::Justification::centred);
}

//==============================================================================

CTableTitleList::CTableTitleList (int tableType)
{
    std::vector<QuoteColumnView> columns;
    CQuotationTitleMgr::getInstance()->getDisplayColumns (tableType, columns);
    // Columns with these keys are left out of the choice.
    const juce::StringArray withoutText { "XuHao", "CheckBoxComponent", "empty", "CaoZuo" };
    for (auto& column : columns)
    {
        if (withoutText.contains (column.key))
            continue;
        auto* box = boxes.add (new TickBox (column.caption));
        // The column key travels as the component ID, and getSelectedKeys reads it back from
        // there.
        box->setComponentID (column.key);
        box->setColour (juce::ToggleButton::textColourId, captionColour);
        box->setColour (juce::ToggleButton::tickColourId, captionColour);
        box->setColour (juce::ToggleButton::tickDisabledColourId, hintColour);
        // Only these two columns are ticked at first.
        box->setToggleState (column.key == "DaiMa" || column.key == "MingCheng", juce::dontSendNotification);
        box->onClick = [this]
        {
            if (onChange)
                onChange();
        };
        addAndMakeVisible (box);
    }
}

// The keys come in the order of the table's columns, not in the order of ticking.
juce::StringArray CTableTitleList::getSelectedKeys() const
{
    juce::StringArray keys;
    for (auto* box : boxes)
        if (box->getToggleState())
            keys.add (box->getComponentID());
    return keys;
}

void CTableTitleList::setAllSelected (bool selected)
{
    // Sends no notification, so onChange does not run for each box; the caller has to update what
    // depends on the ticks, as the two buttons of CSelsectData do.
    for (auto* box : boxes)
        box->setToggleState (selected, juce::dontSendNotification);
}

void CTableTitleList::fitToWidth (int width)
{
    // The height follows from the number of boxes, for example 20 * 22 + 10 = 450, and the
    // viewport scrolls whatever does not fit.
    setSize (width, boxes.size() * rowPitch + 10);
}

void CTableTitleList::resized()
{
    for (int i = 0; i < boxes.size(); ++i)
        boxes[i]->setBounds (13, i * rowPitch, getWidth() - 13, rowPitch);
}

//==============================================================================

CSelsectData::CSelsectData (int tableType) : columns (tableType)
{
    columns.onChange = [this] { updateCaption(); };
    // The viewport must not delete the list, which is a member of this page.
    viewport.setViewedComponent (&columns, false);
    viewport.setScrollBarsShown (true, false);
    viewport.setScrollBarThickness (12);
    for (int id : { juce::ScrollBar::thumbColourId, juce::ScrollBar::trackColourId })
        viewport.getVerticalScrollBar().setColour (id, juce::Colour (0xffcacaca));

    allButton.onClick = [this] { columns.setAllSelected (true); updateCaption(); };
    clearButton.onClick = [this] { columns.setAllSelected (false); updateCaption(); };
    for (auto* child : std::initializer_list<juce::Component*> { &viewport, &allButton, &clearButton })
        addAndMakeVisible (*child);
    updateCaption();
}

void CSelsectData::updateCaption()
{
    // The ticked columns decide whether the whole list or only the rows on screen are exported, so
    // the caption has to be renewed after every change of ticks.
    caption = isFullListExport (columns.getSelectedKeys()) ? L"导出股票数据:" : L"导出当前屏幕内数据：";
    repaint();
}

void CSelsectData::prevStep (CExportStock& wizard)
{
    // The file page is the first, so there is nothing to go back to from it.
    wizard.getPreviousButton().setEnabled (false);
    wizard.setPage (std::make_unique<CSelectFile>());
}

void CSelsectData::nextStep (CExportStock& wizard)
{
    const auto keys = columns.getSelectedKeys();
    if (keys.isEmpty())
    {
        notice (L"请选择导出内容");
        return;
    }
    wizard.setColumns (keys);
    // Stays disabled while the export runs; onExportFinished enables it again only after a
    // failure.
    wizard.getPreviousButton().setEnabled (false);
    wizard.getNextButton().setButtonText (L"完成");
    wizard.setPage (std::make_unique<CSelectProgress> (wizard));
}

void CSelsectData::resized()
{
    // The viewport ends 21 + 30 + 10 = 61 pixels above the bottom, one pixel short of the panel
    // that paint draws down to 60, which keeps its lower border visible.
    auto area = getLocalBounds().reduced (20, 0).withTrimmedBottom (21);
    auto row = area.removeFromBottom (30);
    allButton.setBounds (row.removeFromLeft (80));
    row.removeFromLeft (10);
    clearButton.setBounds (row.removeFromLeft (80));
    viewport.setBounds (area.withTrimmedBottom (10).withTrimmedTop (75));
    // Needs the new width of the viewport, so it follows setBounds. The bar's thickness is taken
    // off to keep it from covering the boxes.
    columns.fitToWidth (viewport.getWidth() - viewport.getScrollBarThickness());
}

void CSelsectData::paint (juce::Graphics& g)
{
    paintCaption (g, caption, { 20, 24, getWidth() - 20, 30 });
    paintPanel (g, getLocalBounds().reduced (20, 0).withTrimmedTop (75).withTrimmedBottom (60));
}

//==============================================================================

CSelectProgress::CSelectProgress (CExportStock& w) : wizard (w)
{
    progressBar.setColour (juce::ProgressBar::backgroundColourId, juce::Colour (0xffbbbbbb));
    progressBar.setColour (juce::ProgressBar::foregroundColourId, juce::Colour (0xff169dff));
    progressBar.setPercentageDisplay (false);
    addAndMakeVisible (progressBar);

    // Starts the export from a later message, when the constructor has returned and the wizard can
    // have taken the page. The page may vanish before that message or before the result, hence the
    // two tests.
    juce::MessageManager::callAsync ([page = juce::Component::SafePointer<CSelectProgress> (this)]
    {
        if (page != nullptr)
            page->wizard.startExport ([page] (bool ok, juce::String error)
            {
                if (page != nullptr)
                    page->onExportFinished (ok, error);
            });
    });
}

void CSelectProgress::onExportFinished (bool ok, const juce::String& error)
{
    if (ok)
    {
        statusText = L"开始准备数据\n操作完成";
        // The bar starts to move only now: it is an animation after success, not a measure of the
        // work done.
        startTimer (10);
    }
    else
    {
        const juce::Component::SafePointer<CSelectProgress> page (this);
        notice (error);
        if (page == nullptr)
            return;
        statusText = error + juce::String (L"\n保存失败");
        wizard.getPreviousButton().setEnabled (true);
    }
    repaint();
}

void CSelectProgress::timerCallback()
{
    // Counted from 0, six ticks give 0.9 and the seventh 1.05, which stops the timer after about
    // 70 milliseconds.
    progressValue += 0.15;
    if (progressValue >= 0.99)
        stopTimer();
}

void CSelectProgress::prevStep (CExportStock& w)
{
    // Undoes the caption that CSelsectData::nextStep gave the button for the last page.
    w.getNextButton().setButtonText (L"下一步");
    w.setPage (std::make_unique<CSelsectData> (w.getTableType()));
}

void CSelectProgress::resized()
{
    progressBar.setBounds (20, 47, getWidth() - 40, 6);
}

void CSelectProgress::paint (juce::Graphics& g)
{
    paintCaption (g, L"当前进度:", { 20, 13, 200, 20 });
    const auto panel = getLocalBounds().reduced (20, 0).withTrimmedTop (75).withTrimmedBottom (16);
    paintPanel (g, panel);
    g.setFont (makeYaHeiFont (18));
    g.setColour (hintColour);
    // The y value is the baseline of the first line, not its top; line breaks in the status text
    // start new lines.
    g.drawMultiLineText (statusText, panel.getX() + 10, panel.getY() + 20, panel.getWidth() - 10);
}
