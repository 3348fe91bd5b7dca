#include <sys/resource.h>

#include <csignal>

#include "data/quotes/RowFields.h"
#include "frame/page/ReadJson.h"
#include "harness/Find.h"
#include "harness/ListPage.h"
#include "mdlink/instruments.h"
#include "quotelist/CExportStock.h"
#include "quotelist/CQuotationViewWithResult.h"
#include "quotelist/ExportPages.h"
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

    ~Export() override      { sys::fs::remove_all (folder); }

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
            {
                button->triggerClick();
                return test::runLoop (10);
            }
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
    fetched->requestValues ({ "XianJia", "ZhangFu%" }, {}, [&] (bool ok) { ++answers; result = ok; }, 50);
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

TEST_F (Export, WritesTheFileThatTheUserNames)
{
    setenv ("HOME", folder.c_str(), 1);
    const struct { const char* typed; const char* file; } rows[] {
        { "~/mine", "/mine.csv" }, { "~/new/../beside", "/beside.csv" }, { "~/new/two.txt", "/new/two.csv" }, { "~/", nullptr }, { "~/new/.csv", nullptr },
        { "~", nullptr }, { "~nobody.here/x", nullptr }, { "x", nullptr } };
    struct Answer : juce::Timer
    {
        Answer()                         { startTimer (5); }
        void timerCallback() override
        {
            if (auto* notice = juce::Component::getCurrentlyModalComponent())
                isRefused = true, notice->exitModalState (0);
        }
        bool isRefused = false;
    };
    for (const auto& row : rows)
    {
        CExportStock wizard (list);
        test::show (wizard, 400, 430);
        test::find<juce::TextEditor> (wizard)->setText (row.typed);
        Answer answer;
        press (wizard, L"下一步");
        ASSERT_TRUE (test::waitFor ([&] { return answer.isRefused || test::find<CSelsectData> (wizard) != nullptr; }));
        ASSERT_EQ (answer.isRefused, row.file == nullptr) << row.typed;
        if (answer.isRefused)
            continue;
        press (wizard, L"下一步");
        EXPECT_TRUE (test::waitFor ([&] { return sys::readFile (folder + row.file).has_value(); })) << row.typed;
    }
}

TEST_F (Export, ReturnLeadsOnAndASecondClickSkipsNoStep)
{
    setenv ("HOME", folder.c_str(), 1);
    juce::Timer::callAfterDelay (50, []
    {
        auto& dialog = *juce::Component::getCurrentlyModalComponent();
        const auto choosesColumns = [&] { return test::find<CSelsectData> (dialog) != nullptr; };
        auto& path = *test::find<juce::TextEditor> (dialog);
        EXPECT_TRUE (test::waitFor ([&] { path.grabKeyboardFocus(); return path.hasKeyboardFocus (false); }));
        test::runLoop (20);                                     // the dialog hears a little later who has them
        test::press (dialog, juce::KeyPress (juce::KeyPress::returnKey));
        EXPECT_TRUE (test::waitFor (choosesColumns));

        test::click (*test::findButton (dialog, L"上一步"), { 10, 10 });
        EXPECT_FALSE (choosesColumns());
        test::doubleClick (*test::findButton (dialog, L"下一步"), { 10, 10 });
        EXPECT_TRUE (choosesColumns());
        dialog.exitModalState (0);
    });
    showExportStockDialog (&list, "title");
}

// Shares of every board, indices and a sector of each kind in one list of the user's.
struct OwnList : Page
{
    OwnList()
    {
        v1::stBlock all;
        v1::QNdata_GetBlockInfo ("qn_1_sec_19", all);
        std::map<std::string, std::string> kinds;
        for (auto& code : all.stocks)
        {
            v1::ObjInfo info;
            v1::QNdata_GetGoodsinfo (info, code, 0);
            kinds.emplace (std::to_string (info.type) + code.substr (0, 4), code);
        }
        for (auto& [kind, code] : kinds)
            codes.push_back (code);
        EXPECT_GT (codes.size(), 8u);

        list.setTableType (27);
        test::show (list, 1000, 25 * int (codes.size() + 2));
        list.getQuotationData()->setDataKinds (0xff);
        list.setStockList (codes);
    }

    const juce::String file { "/list.csv" };
    std::vector<std::string> codes;
    CQuotationViewWithResult list { "ReportList", "" };
};

// The kinds of lists that the program's pages name.
static void collectTables (const juce::var& part, std::set<int>& tables)
{
    if (auto* parts = part.getArray())
        for (auto& one : *parts)
            collectTables (one, tables);
    if (auto* object = part.getDynamicObject())
        for (auto& property : object->getProperties())
            property.name.toString() == "QuotationViewType" ? void (tables.insert (property.value)) : collectTables (property.value, tables);
}

TEST_F (OwnList, HasAValueInEveryColumnOfThePages)
{
    std::set<int> tables { 0 };                                  // of lists that name none
    for (auto& file : juce::File (sys::programFile ("Page").string()).findChildFiles (juce::File::findFiles, false, "*.json"))
    {
        juce::var page;
        ASSERT_TRUE (readPageFile (file.getFileName(), page)) << file.getFileName();
        collectTables (page, tables);
    }
    ASSERT_GT (tables.size(), 5u);

    const auto isThere = [] (const juce::String& text) { return text != juce::String (L"一") && ! text.containsOnly ("0.-%"); };
    for (int table : tables)
        for (auto& key : CQuotationTitleMgr::getInstance()->getUserKeys (table))
        {
            const auto isShown = [&] (auto& code) { return isThere (list.createCell (code, key, 1)->text); };
            EXPECT_TRUE (test::waitFor ([&] { return std::any_of (codes.begin(), codes.end(), isShown); }, 1000))
                << key << " of list " << table << " has a value for none of the instruments";
        }
}

TEST_F (OwnList, IsSortedByEveryColumn)
{
    auto& quotes = *list.getQuotationData();
    std::set<int> fields;
    for (auto& column : CQuotationTitleMgr::getInstance()->getCatalogue())
        if ((column.group == QuoteColumn::quote || column.group == QuoteColumn::fundFlow) && column.fieldId > 0 && column.fieldId < 1000)
            fields.insert (column.fieldId);
    ASSERT_GT (fields.size(), 30u);
    const auto valueOf = [&] (int row, int field, bool largestFirst)
    {
        const auto code = codeAt (list, row);
        const auto* dyna = quotes.dynaOf (code);
        const auto* flow = quotes.fundFlowOf (code);
        const auto isFlow = CQuotationTitleMgr::getInstance()->getGroupOfField (field) == QuoteColumn::fundFlow;
        const auto value = isFlow ? flow == nullptr ? std::nan ("") : getFundFlowField (*flow, field) : dyna == nullptr ? std::nan ("") : getDynaField (*dyna, field);
        const auto isMissing = value == 0 && (field == 258 || field == 259);       // an index has no price-earnings: it comes last
        return ! isMissing ? value : largestFirst ? -HUGE_VAL : HUGE_VAL;
    };
    for (int field : fields)
        for (bool largestFirst : { true, false })
        {
            list.sortBy (field, largestFirst);
            juce::String shown;
            const auto isSorted = [&]
            {
                shown.clear();
                bool sorted = true;
                for (int row = 0; row < int (codes.size()); ++row)
                {
                    const auto value = valueOf (row, field, largestFirst), next = row + 1 < int (codes.size()) ? valueOf (row + 1, field, largestFirst) : value;
                    sorted = sorted && (largestFirst ? value >= next : value <= next);
                    shown << codeAt (list, row) << " " << value << ", ";
                }
                return sorted;
            };
            EXPECT_TRUE (test::waitFor (isSorted, 1000)) << field << (largestFirst ? " down: " : " up: ") << shown;
        }
}

TEST_F (OwnList, IsExportedAsEachRowShows)
{
    ASSERT_TRUE (isFilled (list, int (codes.size()) - 1));
    std::vector<std::string> keys;
    for (auto& column : CQuotationTitleMgr::getInstance()->getCatalogue())
        if (column.group == QuoteColumn::quote && column.fieldId < 1000)
            keys.push_back (column.key.toStdString());
    auto fetched = std::make_shared<BlockSortDataMgr>();
    bool done = false;
    fetched->requestValues (keys, codes, [&] (bool ok) { done = ok; });
    ASSERT_TRUE (test::waitFor ([&] { return done; }));

    CQuotationViewWithResult unseen { "ReportList", "" };        // as rows that have never been on screen
    for (auto& code : codes)
        for (auto& key : keys)
            EXPECT_EQ (exportText (unseen, { code }, { key }, *fetched, file).fromFirstOccurrenceOf ("\n", false, false),
                       list.describeCell (code, key, 1).text + ",\n") << code << " " << key;

    mdlink::market::setClock (test::marketTime ("2024-01-08 09:05:00"));
    ASSERT_TRUE (test::waitFor ([&] { return list.getQuotationData()->isTimeToClear(); }));
    const auto morning = exportText (list, { codes.front() }, { "XianJia", "ZuoShou" }, *fetched, file);
    EXPECT_TRUE (morning.contains ("\n,") && ! morning.contains ("\n,,")) << morning << " yesterday's close, no price yet";
}
