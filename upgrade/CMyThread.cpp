/*
 * Carries out one upgrade job on a thread of its own and brings the answers back to the message
 * thread. The constructor starts the thread; run() calls doUpgrade(), which gets and checks the
 * package through readPackage(), asks beforeInstalling, then backs up, unpacks and exchanges the
 * program folder. A step that fails through fail() leaves its text in errorText, and run() hands
 * that to finished. A false result with an empty text means that there is no error to show. Both
 * kinds of posted answer carry a weak copy of alive, so they do nothing once the worker is gone.
 */
#include "CMyThread.h"

#include "UpgradeLog.h"
#include "install/Archive.h"
#include "install/Signature.h"
#include "sys/Files.h"
#include "sys/Version.h"
#include "sys/gui/Http.h"

static constexpr int httpTimeoutMs = 30000;
static constexpr juce::int64 largestPackage = 1 << 30;          // whether it is the maker's is known only when all of it is here

CMyThread::CMyThread (Job j) : Thread ("thread_name"), job (std::move (j))
{
    writeLog ("start upgrade");
    startThread();
}

CMyThread::~CMyThread()
{
    // Answers already posted find the pointer expired and call nothing. Only then is the thread
    // asked to end, which the download loop notices between two pieces.
    alive.reset();
    stopThread (httpTimeoutMs);
}

void CMyThread::run()
{
    const bool ok = doUpgrade();
    // finished and the error text are copied into the answer, so it needs nothing of this object
    // when it runs later.
    juce::MessageManager::callAsync ([life = std::weak_ptr<void> (alive), finished = job.finished, ok, error = errorText]
    {
        if (life.expired())
            writeLog ("object expired");
        else
            finished (ok, ok ? juce::String() : error);
    });
}

void CMyThread::reportProgress (double ratio)
{
    juce::MessageManager::callAsync ([life = std::weak_ptr<void> (alive), progressed = job.progressed, ratio]
    {
        if (! life.expired())
            progressed (ratio);
    });
}

bool CMyThread::fail (const std::string& forLog, const juce::String& reason)
{
    // The result is false so that a caller can log, set the text and leave in one statement.
    // downloadPackage() ignores it and returns an empty path instead.
    writeLog (forLog);
    errorText = L"升级失败：" + reason + L"。";
    return false;
}

//==============================================================================

static const wchar_t* const interrupted = L"下载中断";
static const wchar_t* const diskFull = L"磁盘已满";
static const wchar_t* const notWritable = L"程序文件夹无法写入";

static juce::String nameOf (const juce::String& address)
{
    // "files/app.zip?id=7" gives "app.zip"; the query is cut first, as it may hold a "/" too.
    return address.upToFirstOccurrenceOf ("?", false, false).fromLastOccurrenceOf ("/", false, false);
}

static juce::String signatureAddress (const juce::String& address)
{
    // The query has to stay at the end: "files/app.zip?id=7" becomes "files/app.zip.sig?id=7".
    return address.upToFirstOccurrenceOf ("?", false, false) + ".sig" + address.fromFirstOccurrenceOf ("?", true, false);
}

fs::path CMyThread::downloadPackage (const fs::path& folder)
{
    const juce::String address (job.packageUrl);
    writeLog ("packet addr: " + job.packageUrl);
    if (folder.empty())
    {
        fail ("no folder to work in", notWritable);
        return {};
    }

    const auto stream = sys::gui::openHttp (address, httpTimeoutMs);
    if (stream == nullptr)
    {
        fail ("createInputStream fail! ", interrupted);
        return {};
    }

    const auto total = stream->getTotalLength();            // not above 0: not told, the stream ends by itself
    writeLog ("file size : " + std::to_string (total));
    if (total > largestPackage)
    {
        fail ("too large", L"升级包过大");
        return {};
    }
    const auto target = folder / ("package-" + sys::pathPart (nameOf (address).toStdString()));
    writeLog ("download file path : " + target.string());

    juce::FileOutputStream file { juce::File (target.string()) };
    if (! file.openedOk())
    {
        fail ("createOutputStream fail! ", diskFull);
        return {};
    }

    juce::HeapBlock<char> piece (65536);
    juce::int64 received = 0;
    // The length that the server tells may be missing or wrong, so the limit is held against the
    // bytes received as well; at most one piece beyond it is taken.
    for (int size; received <= largestPackage && ! threadShouldExit() && (size = stream->read (piece, 65536)) > 0;)
    {
        // Counted before the write: after a failed write the file is shorter than this count,
        // which is how the check below tells a full disk from a broken connection.
        received += size;
        if (! file.write (piece, size_t (size)))
            break;
        // Adds this piece's share of the 0.8 set aside for the download: 65536 of 1000000 bytes
        // add about 0.052.
        if (total > 0)
            reportProgress (0.8 * size / double (total));
    }
    file.flush();

    const bool isKept = file.getFile().getSize() == received;
    // The loop ends in the same way at the end of the stream and on a read error, so the amount
    // has to show that the package is whole. When no length was told, a package cut short passes
    // here and is left to the signature check.
    if (threadShouldExit() || ! isKept || received == 0 || received > largestPackage || (total > 0 && received != total))
    {
        fail ("incomplete: " + std::to_string (received) + " bytes", isKept ? interrupted : diskFull);
        return {};
    }
    if (total <= 0)
        reportProgress (0.8);

    // Without an answer no file is written, and readPackage() then gives isSigned() an empty
    // signature.
    if (const auto signature = sys::gui::openHttp (signatureAddress (address), httpTimeoutMs))
    {
        juce::MemoryBlock content;
        signature->readIntoMemoryBlock (content, 1024);
        sys::replaceFile (target.string() + ".sig", { static_cast<const char*> (content.getData()), content.getSize() });
    }
    return target;
}

bool CMyThread::readPackage (Installer& installer, std::string& package)
{
    writeLog ("download zip file...");
    auto path = job.localPackage;
    if (! job.packageUrl.empty())
        path = downloadPackage (installer.getWorkFolder());
    else
        reportProgress (0.8);

    if (path.empty())
    {
        writeLog ("fail : download zip file");
        return false;
    }

    writeLog ("zip file path:" + path.string());
    package = sys::readFile (path).value_or ("");
    // What is checked are the bytes in memory, and the same string goes to Archive and later to
    // unpack(), so a file that changes on the disk afterwards has no effect. The check comes
    // before anything in the archive is parsed.
    if (! isSigned (package, sys::readFile (path.string() + ".sig").value_or (""), keyIn (sys::readFile (sys::programFile ("upgrade/config")).value_or (""))))
        return fail ("fail : the package is not signed with the key of \"upgrade/config\"", L"签名无效");

    // An old package keeps its good signature, and its old faults. An update that is none would be offered again without end; a repair
    // may bring what is there already, and only a part of it.
    const Archive archive (package);
    const auto version = archive.read ("upgrade/version"), installed = sys::readFile (sys::programFile ("upgrade/version"));
    const bool isRepair = job.offered.empty();
    // With 2.5 offered and 2.4 installed, a 2.5 package passes if the client's program can be read
    // from it whole, and a 2.4 package is refused. A repair of 2.4 takes 2.4 or newer and does not
    // look for the client.
    if (version && ! sys::isNewer (isRepair ? installed.value_or ("") : job.offered, *version)
        && (isRepair || (sys::isNewer (*version, installed.value_or ("")) && archive.read (job.client.filename().string()))))
        return true;

    return fail ("fail : the package is not the update that was offered, is older than the program, or names no version", L"升级包版本不符");
}

bool CMyThread::doUpgrade()
{
    Installer installer (job.client);
    if (installer.isTaken())                                // by an update that tells its user itself
    {
        writeLog ("another update is at work");
        return false;
    }
    const bool hasPackage = ! job.packageUrl.empty() || ! job.localPackage.empty();
    std::string package;
    if (hasPackage && ! readPackage (installer, package))
        return false;

    // Comes after the checks, so no client is ended here for a package that would be refused. A
    // false answer leaves errorText empty.
    if (! job.beforeInstalling())
    {
        writeLog ("the user goes on working");
        return false;
    }

    writeLog ("backup...");
    if (! installer.backUp (job.cleared))
        return fail ("backup fail", notWritable);

    reportProgress (0.2);
    writeLog ("unzip patch...");
    // Without a package there is nothing to unpack, yet the folder is still exchanged: this is how
    // a job that only clears folders gets done.
    const bool isWhole = ! hasPackage || installer.unpack (package);
    // The package is in memory by now, so the file and its signature can go whether or not
    // unpacking succeeded.
    if (! job.localPackage.empty())
        for (auto* ending : { "", ".sig" })
            if (std::error_code error; ! fs::remove (job.localPackage.string() + ending, error))
                writeLog ("fail delete file : " + job.localPackage.string() + ending);
    if (! isWhole)
    {
        // The program has not been touched yet.
        const auto& failed = installer.getFailed();
        const auto first = failed.empty() ? std::string() : failed[0];
        return fail ("unzip error : " + first + "file count:" + std::to_string (failed.size()),
                     first.empty() ? juce::String (diskFull) : L"无法写入 " + juce::String::fromUTF8 (first.c_str()));
    }

    if (! installer.putInPlace())
        return fail ("the new program folder cannot take the place of the old one; program recover...", notWritable);
    writeLog ("delete backup, zip");
    return true;
}
