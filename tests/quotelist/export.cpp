#include <sys/resource.h>

#include <csignal>

#include "harness/ListPage.h"
#include "mdlink/instruments.h"
#include "quotelist/CExportStock.h"
#include "quotelist/CQuotationWithHistory.h"
#include "sys/Files.h"
#include "sys/Processes.h"
#include "sys/Text.h"

namespace {

struct Export : Page
{
    Export()
    {
        list.setPageProperties (entry (R"({"defaultBlock":"HS_A","QuotationViewType":0,"sortTitleId":-2,"asc":true})"));
        test::show (list, 1000, 525);
        EXPECT_TRUE (test::waitFor (
            [this]
            {
                return list.getQuotationData()->dynaOf ("SH600000") != nullptr
                       || list.getQuotationData()->dynaOf ("SZ000001") != nullptr;
            }));
    }

    static std::vector<std::string> linesOf (const std::string& file)
    {
        std::vector<std::string> lines;
        for (auto& line :
             juce::StringArray::fromTokens (juce::String (sys::fromGbk (sys::readFile (file).value_or (""))), "\n", {}))
            lines.push_back (line.toStdString());
        return lines;
    }

    void press (juce::Component& inside, const juce::String& text)
    {
        for (auto* child : inside.getChildren())
            if (auto* button = dynamic_cast<juce::Button*> (child);
                button != nullptr && button->getButtonText() == text)
                return test::click (*button, { 10, 10 });
        FAIL() << text;
    }

    CQuotationWithHistory list { "ReportList", "" };
    const std::string folder = sys::privateFolder();
    const std::string file = folder + "/table.csv";
    juce::String error;
};

}

TEST_F (Export, WritesGbkWithASeparatorBehindEachField)
{
    const BlockSortDataMgr nothing;
    const auto text = exportText (list, { "SH600000", "", "SZ000001" }, { "DaiMa", "MingCheng" }, nothing, file);
    EXPECT_EQ (text, L"代码,名称,\n600000,岚川银行,\n000001," + juce::String::fromUTF8 (v1::QNdata_GetCNName ("SZ000001").c_str()) + ",\n");
    // no such character in GBK
    ASSERT_TRUE (writeExportFile (file, text + juce::String::charToString (0x1f600), error)) << error;
    EXPECT_EQ (sys::readFile (file), sys::toGbk (text.toStdString()));
    EXPECT_EQ (sys::readFile (file)->substr (0, 10), "\xb4\xfa\xc2\xeb,\xc3\xfb\xb3\xc6,");
    EXPECT_TRUE (exportText (list, { "SH600000" }, { "DaiMa" }, nothing, "/a/b.TXT").contains ("\t\n"));
}

TEST_F (Export, AFullDiskLeavesTheOldFile)
{
    ASSERT_TRUE (writeExportFile (file, "old", error));
    rlimit old {};
    getrlimit (RLIMIT_FSIZE, &old);
    const rlimit none { 100, old.rlim_max };
    std::signal (SIGXFSZ, SIG_IGN);
    setrlimit (RLIMIT_FSIZE, &none);
    const auto written = writeExportFile (file, juce::String::repeatedString ("x", 10000), error);
    setrlimit (RLIMIT_FSIZE, &old);
    EXPECT_FALSE (written);
    EXPECT_TRUE (error.isNotEmpty());
    EXPECT_EQ (sys::readFile (file), "old");
}

TEST_F (Export, TheWizardWritesTheWholeListOrWhatIsOnScreen)
{
    CExportStock wizard (list);
    test::show (wizard, 400, 430);
    bool ok = false;
    for (auto& [column, lines] : { std::pair ("XianJia", list.getQuotationData()->listSize()),
                                   { "HangYe", list.getQuotationData()->listSize() } })
    {
        ok = false;
        wizard.setFilePath (file);
        wizard.setColumns ({ "DaiMa", column });
        wizard.startExport ([&] (bool result, juce::String) { ok = result; });
        ASSERT_TRUE (test::waitFor ([&] { return ok; }));
        const auto written = linesOf (file);
        // the header, and nothing behind the last line
        EXPECT_EQ (int (written.size()), lines + 2) << column;
        for (size_t i = 1; i + 1 < written.size(); ++i)
            EXPECT_EQ (std::count (written[i].begin(), written[i].end(), ','), 2) << written[i];
    }

    list.setTableType (10);                                      // finance is known for what is on screen only
    ok = false;
    wizard.setColumns ({ "DaiMa", "MeiGuShouYi" });
    wizard.startExport ([&] (bool result, juce::String) { ok = result; });
    ASSERT_TRUE (test::waitFor ([&] { return ok; }));
    EXPECT_LT (linesOf (file).size(), 30u);
}

TEST_F (Export, ASilentMarketEndsTheExportAsFailed)
{
    mdlink::market::settle();
    mdlink::market::hold (true);
    auto fetched = std::make_shared<BlockSortDataMgr>();
    int answers = 0;
    bool result = true;
    fetched->requestValues ({ "XianJia", "ZhangFu%" }, [&] (bool ok) { ++answers; result = ok; }, 50);
    EXPECT_TRUE (test::waitFor ([&] { return answers == 1; }));
    EXPECT_FALSE (result);
    mdlink::market::hold (false);
    test::runLoop (50);
    EXPECT_EQ (answers, 1);
}

TEST_F (Export, LeadsThroughItsSteps)
{
    setenv ("HOME", folder.c_str(), 1);
    CExportStock wizard (list);
    test::show (wizard, 400, 430);
    test::keepPicture (test::picture (wizard), "export-1");
    press (wizard, L"下一步");
    test::keepPicture (test::picture (wizard), "export-2");
    press (wizard, L"下一步");
    ASSERT_TRUE (test::waitFor ([&] { return sys::readFile (file).has_value(); }));
    test::runLoop (200);
    test::keepPicture (test::picture (wizard), "export-3");
    EXPECT_EQ (linesOf (file).front(), "代码,名称,");
}
