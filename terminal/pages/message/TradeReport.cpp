/*
 * Lets the user fetch his report, save and open it, and send a changed one. The status answer goes
 * to setReportReady, which sets both buttons: ready allows viewing and uploading, not ready
 * neither, unknown turns the view button into a retry. Viewing runs from the address request
 * through the save dialog and a download into a private folder to finishDownload, which writes the
 * chosen file. Dialogs may outlast the page, so a weak pointer to alive is tested after them
 * before members are used.
 */
#include "pages/message/TradeReport.h"

#include <cstdlib>

#include "data/Answer.h"
#include "data/account/CUserMgr.h"
#include "mdlink/messages.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Open.h"
#include "sys/gui/FileChoice.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/Fonts.h"

static const juce::String fileKinds ("*.xls;*.xlsx;*.csv;*.pdf;*.doc;*.docx");

std::function<bool (const juce::File&)> TradeReport::openReport = [] (const juce::File& file) { return sys::openDocument (file.getFullPathName().toStdString()); };

static void tellFailure (const juce::String& text)      { QNBubble::showTip (text, QNBubble::plain); }
// Without the asterisks the list reads ".xls;.xlsx;...", the form that hasFileExtension takes.
static bool isReportKind (const juce::File& file)       { return file.hasFileExtension (fileKinds.removeCharacters ("*")); }

TradeReport::TradeReport()
    : isVisitor (CUserMgr::getInstance()->isVisitor()),
      viewButton (addBlueHvButton (this, L"查看报告", makeYaHeiFont (16.0f), true)),
      uploadButton (addBlueHvButton (this, L"上传变更报告", makeYaHeiFont (16.0f), true))
{
    for (auto* button : { viewButton.get(), uploadButton.get() })
    {
        button->setColour (colours::buttonBackgroundDisabled, juce::Colour (0xffcccccc));
        button->setColour (colours::buttonTextDisabled, juce::Colours::white);
    }
    viewButton->onClick = [this] { isStateKnown ? viewReport() : askForStatus(); };
    uploadButton->onClick = [this] { uploadReport(); };
    data.onError = [] (bool, const juce::String& message) { tellFailure (message.isEmpty() ? juce::String (L"数据获取失败") : message); };
    if (isVisitor)                                              // the service keeps no report of his
    {
        viewButton->setEnabled (false);
        uploadButton->setEnabled (false);
        // No status is requested for a visitor, so nothing enables the buttons again.
        return;
    }
    setReportReady (false);
    askForStatus();
}

void TradeReport::askForStatus()
{
    // Disabled until the answer comes, so that a second click cannot start another request.
    viewButton->setEnabled (false);
    data.getUploadReportStatus ([this] (std::optional<bool> canBeRead) { setReportReady (canBeRead); });
}

void TradeReport::setReportReady (std::optional<bool> ready)
{
    isStateKnown = ready.has_value();
    viewButton->setButtonText (! isStateKnown ? L"重新加载" : *ready ? L"查看报告" : L"报告审核中");
    // The two defaults differ: with the state unknown this button must work, as it repeats the
    // question, while uploading has to wait for a known state.
    viewButton->setEnabled (ready.value_or (true));
    uploadButton->setEnabled (ready.value_or (false));
}

// Not every home has all folders.
static juce::File userFolder (juce::File::SpecialLocationType kind)
{
    const auto folder = juce::File::getSpecialLocation (kind);
    return folder.isDirectory() ? folder : juce::File::getSpecialLocation (juce::File::userHomeDirectory);
}

// What the service refused is under review by nobody: the state of before comes back.
void TradeReport::uploadReport()
{
    const std::weak_ptr<void> open (alive);
    const auto file = sys::gui::chooseFile (false, L"选择文件", userFolder (juce::File::userDocumentsDirectory), fileKinds);
    // The page may have been closed during the choice; then no member may be touched. An empty
    // file means that nothing was chosen.
    if (open.expired() || file == juce::File())
        return;
    if (! isReportKind (file))
        return tellFailure (L"仅支持以下类型的文件：" + fileKinds.removeCharacters ("*.").replace (";", juce::String (L"、")));
    // Disables both buttons before sending. If the report is accepted this state simply stays;
    // otherwise askForStatus fetches the real one.
    setReportReady (false);
    data.uploadFileReport (file.getFullPathName(), [this] (bool accepted)
    {
        if (! accepted)
            askForStatus();
    });
}

//==============================================================================

juce::String TradeReport::fileNameFromUrl (const juce::String& address)
{
    // The query is cut first because it may contain slashes itself: "files/a.xls?p=x/y" gives
    // "a.xls".
    return address.upToFirstOccurrenceOf ("?", false, false).fromLastOccurrenceOf ("/", false, false);
}

// Where the file arrives: nothing of the user's lies there that it could replace.
struct OwnFolder
{
    // mkdtemp replaces the X's inside path, so path must be declared, and thus initialised, before
    // exists.
    OwnFolder() : path (juce::File::getSpecialLocation (juce::File::tempDirectory).getFullPathName().toStdString() + "/report-XXXXXX"),
                  exists (mkdtemp (path.data()) != nullptr) {}
    // Runs when the last shared_ptr goes, which includes the one in the download callback, so the
    // file is there as long as finishDownload reads it.
    ~OwnFolder()  { if (exists) juce::File (path).deleteRecursively(); }

    std::string path;
    const bool exists;
    bool isDone = false;
};

void TradeReport::viewReport()
{
    // Two quick clicks take the numbers 1 and 2; when the answer to 1 arrives, viewing is 2 and it
    // is dropped, so one save dialog opens.
    data.getDownloadAddress ([this, number = ++viewing] (const juce::String& address) { if (number == viewing) downloadReport (address); });
}

void TradeReport::downloadReport (const juce::String& fileUrl)
{
    if (fileUrl.isEmpty())
        return sys::logError ("empty file url");
    // Made legal for the dialog's suggestion; the downloaded file is looked up later under the
    // unaltered name.
    const auto name = juce::File::createLegalFileName (fileNameFromUrl (fileUrl));
    const std::weak_ptr<void> open (alive);
    auto target = sys::gui::chooseFile (true, L"选择保存位置", userFolder (juce::File::userDesktopDirectory).getChildFile (name), fileKinds);
    if (open.expired() || target == juce::File())
        return;
    bool mayReplace = target.exists();                          // the dialog has asked
    // Adding the extension names a different file, for which the dialog's consent does not count:
    // "report" becomes "report.xls", and if that exists the user is asked again.
    if (target.getFileExtension().isEmpty())
    {
        target = target.withFileExtension (juce::File::createFileWithoutCheckingPath (name).getFileExtension());
        mayReplace = target.exists() && showMessageBox (L"提示", L"文件已存在，是否替换？", CQNMessageBox::ok | CQNMessageBox::cancel) == 1;
        if (open.expired() || (target.exists() && ! mayReplace))
            return;
    }

    const auto folder = std::make_shared<OwnFolder>();
    if (! isReportKind (target) || ! folder->exists)
        return tellFailure (L"文件下载失败");
    mdlink::QNdata_download (fileUrl.toStdString(), folder->path, bindReplyToMessageThread (alive,
        [this, folder, file = fileNameFromUrl (fileUrl), target, mayReplace] (auto, auto, mdlink::getter_indicator indicator)
        {
            // Just the first reply counts; later ones find the flag set and leave.
            if (std::exchange (folder->isDone, true))
                return;
            // Anything but success passes an empty File, which finishDownload reports as a
            // failure.
            finishDownload (indicator == mdlink::indicatorDone ? juce::File (folder->path).getChildFile (file) : juce::File(), target, mayReplace);
        }), false);
}

void TradeReport::finishDownload (const juce::File& downloaded, const juce::File& target, bool mayReplace)
{
    // Tests the target again because a file may have appeared there during the download; without
    // the user's consent it is not overwritten.
    const bool isThere = downloaded.existsAsFile() && isReportKind (downloaded) && (mayReplace || ! target.exists());
    const auto content = isThere ? sys::readFile (downloaded.getFullPathName().toStdString()) : std::nullopt;
    if (! content)
        return tellFailure (L"文件下载失败");
    if (! sys::replaceFile (target.getFullPathName().toStdString(), *content))
    {
        sys::logError ("Failed to rename file");
        return tellFailure (L"文件下载失败");
    }
    // The report is already saved here, so the message gives its name instead of a failure.
    if (! openReport (target))
        tellFailure (L"报告已保存：" + target.getFileName());
}

//==============================================================================

void TradeReport::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    g.setColour (juce::Colour (0xffabaeb0));
    g.setFont (makeYaHeiFont (17.0f));
    g.drawText (isVisitor ? L"请先登录" : L"温馨提示：下载报告并修改，重新上传", 0, uploadButton->getBottom() + 8, getWidth(), 20, juce::Justification::centred);
}

void TradeReport::resized()
{
    viewButton->setBounds ((getWidth() - 160) / 2, 160, 160, 32);
    uploadButton->setBounds (viewButton->getBounds().translated (0, 52));
}
