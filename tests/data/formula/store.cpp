#include <gtest/gtest.h>

#include <stdlib.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

#include "data/formula/CFormulaMgr.h"
#include "data/formula/NameInitials.h"
#include "sys/Files.h"

namespace fs = std::filesystem;

namespace {

class FormulaStore : public testing::Test
{
protected:
    void SetUp() override
    {
        std::string name = (fs::temp_directory_path() / "formulas-XXXXXX").string();
        folder = mkdtemp (name.data());
        CFormulaMgr made (folder.string());
        add (made, "MA", "X:MA(C,N);")->setSystem (true);
        add (made, "KDJ", "X:C;")->setSystem (true);
        ASSERT_TRUE (made.saveSystemFormulas());
    }
    void TearDown() override
    {
        sys::finishWriting();
        fs::permissions (folder, fs::perms::owner_all);
        fs::remove_all (folder);
    }

    static FormulaPtr add (CFormulaMgr& store, const std::string& name, const std::string& source)
    {
        const auto formula = std::make_shared<CIndicator>();
        formula->setName (name);
        formula->setParams ({ { "N", 5, 1, 100, FormulaParam::unset, 1 } });
        formula->setSourceText (source);
        EXPECT_EQ (formula->compile (nullptr, nullptr, nullptr), 0);
        store.addFormula (formula);
        return formula;
    }

    fs::path file (const char* name) const       { return folder / name; }
    static size_t count (const CFormulaMgr& store)
    {
        CFormulaMgr::Formulas all;
        store.getAllFormulas (all);
        return all.size();
    }

    fs::path folder;
};

}

TEST_F (FormulaStore, keepsEverythingAcrossAStart)
{
    {
        CFormulaMgr store (folder.string());
        EXPECT_TRUE (store.loadAll());
        const auto own = add (store, "我的均线", "X:MA(C,N)*1.1,COLORRED; Y:STRLEN('中文');");
        own->setDescription ("说明");
        own->setAlias ("自编");
        own->setMainChart (true);
        const auto trader = std::make_shared<CTrader>();
        trader->setName ("买卖");
        trader->setSourceText ("ENTERLONG:C>O;");
        trader->signalStyles[1] = 3;
        store.addFormula (trader);
        store.findFormula ("MA")->setParamValue (0, 7);
        store.findFormula ("KDJ")->setSourceText ("X:C+1;");          // a system formula, changed: the user's from now on
        store.setCommonByName ("MA");
        store.addToGroup ("自编", 0);
        EXPECT_TRUE (store.saveCustomFormulas());
        EXPECT_TRUE (store.saveParameterFile());
        EXPECT_TRUE (store.saveCommonFormulas());
    }

    CFormulaMgr store (folder.string());
    EXPECT_TRUE (store.loadAll());
    EXPECT_EQ (count (store), 4u);
    const auto own = store.findFormula ("我的均线");
    ASSERT_NE (own, nullptr);
    EXPECT_EQ (own->getSourceText(), "X:MA(C,N)*1.1,COLORRED; Y:STRLEN('中文');");
    EXPECT_EQ (own->getDescription(), "说明");
    EXPECT_EQ (own->getAlias(), "自编");
    EXPECT_EQ (own->getNameInitials(), "WDJX");
    EXPECT_TRUE (own->isMainChart());
    EXPECT_FALSE (own->isChanged());
    ASSERT_NE (own->getProgram(), nullptr);
    EXPECT_EQ (own->getProgram()->literals, (std::vector<std::string> { "1.1", "中文" }));
    EXPECT_EQ (own->getOutputs()[0].line->colour, 0xFF0000);
    EXPECT_EQ (dynamic_cast<CTrader&> (*store.findFormula ("买卖")).getSignalStyle ("EXITLONG"), 3);
    EXPECT_EQ (store.findFormula ("MA")->getParams()[0].getValue(), 7);
    EXPECT_TRUE (store.findFormula ("MA")->isSystem());
    EXPECT_TRUE (store.findFormula ("MA")->isCommon());
    EXPECT_EQ (store.findFormula ("KDJ")->getSourceText(), "X:C+1;");
    EXPECT_EQ (store.getGroupById (0).size(), 1u);
}

TEST_F (FormulaStore, losesNothingWhereFilesAreDamaged)
{
    {
        CFormulaMgr store (folder.string());
        store.loadAll();
        add (store, "A", "X:C;");
        add (store, "B", "X:C;");
        ASSERT_TRUE (store.saveCustomFormulas() && sys::finishWriting());
    }
    const auto whole = *sys::readFile (file ("customFormula.dat"));
    const auto aside = file ("customFormula.dat.damaged");
    for (size_t at = 0; at < whole.size(); at += 3)
    {
        auto wrong = whole;
        wrong[at] = char (wrong[at] ^ 0x24);
        sys::replaceFile (file ("customFormula.dat"), wrong);
        CFormulaMgr store (folder.string());
        store.loadAll();
        const bool all = store.findFormula ("A") != nullptr && store.findFormula ("B") != nullptr;
        ASSERT_TRUE (store.saveCustomFormulas() && sys::finishWriting());
        EXPECT_TRUE (all || fs::exists (aside)) << "byte " << at;
        fs::remove (aside);
    }
    for (size_t length = 0; length < whole.size(); length += 7)
    {
        sys::replaceFile (file ("customFormula.dat"), std::string_view (whole).substr (0, length));
        CFormulaMgr store (folder.string());
        EXPECT_FALSE (store.loadAll());
        EXPECT_NE (store.findFormula ("MA"), nullptr);
        add (store, "NEW", "X:C;");
        ASSERT_TRUE (store.saveCustomFormulas() && sys::finishWriting());
        EXPECT_EQ (sys::readFile (aside)->size(), length) << "what could not be read stays beside the new file";
        fs::remove (aside);
    }

    // Without the system's formulas the user's are still there, and their settings for the system's are kept.
    {
        CFormulaMgr store (folder.string());
        store.loadAll();
        store.findFormula ("MA")->setParamValue (0, 9);
        store.setCommonByName ("MA");
        ASSERT_TRUE (store.saveParameterFile() && store.saveCommonFormulas() && sys::finishWriting());
    }
    const auto system = *sys::readFile (file ("sysFormula.dat"));
    fs::remove (file ("sysFormula.dat"));
    {
        CFormulaMgr store (folder.string());
        EXPECT_FALSE (store.loadAll());
        EXPECT_NE (store.findFormula ("NEW"), nullptr);
        EXPECT_TRUE (store.saveCustomFormulas() && store.saveParameterFile() && store.saveCommonFormulas());
    }
    sys::replaceFile (file ("sysFormula.dat"), system);
    CFormulaMgr store (folder.string());
    EXPECT_TRUE (store.loadAll());
    EXPECT_NE (store.findFormula ("NEW"), nullptr);
    EXPECT_EQ (store.findFormula ("MA")->getParams()[0].getValue(), 9);
    EXPECT_TRUE (store.findFormula ("MA")->isCommon());
}

TEST_F (FormulaStore, saysWhenItCannotWrite)
{
    CFormulaMgr unread (folder.string());
    ASSERT_TRUE (sys::replaceFile (file ("customFormula.dat"), "something"));
    EXPECT_FALSE (unread.saveCustomFormulas()) << "a store that was never loaded would wipe the file";
    EXPECT_EQ (*sys::readFile (file ("customFormula.dat")), "something");

    fs::remove (file ("customFormula.dat"));
    fs::create_directory (file ("customFormula.dat"));       // not to be read, by anybody
    CFormulaMgr store (folder.string());
    store.loadAll();
    EXPECT_FALSE (store.saveCustomFormulas());
    EXPECT_TRUE (store.saveParameterFile());
}

TEST_F (FormulaStore, findsRenamesAndDeletes)
{
    CFormulaMgr store (folder.string());
    store.loadAll();
    int changes = 0;
    store.onChanged = [&] { CFormulaMgr::Formulas all; store.getAllFormulas (all); ++changes; };
    add (store, "MyMa", "X:C;")->setCommon (true);
    const auto held = store.findFormula ("MyMa");
    EXPECT_EQ (held->getNameInitials(), "MYMA");
    EXPECT_FALSE (store.renameFormula ("MyMa", "MA")) << "in use";
    EXPECT_TRUE (store.renameFormula ("MA", "MA"));
    EXPECT_FALSE (store.renameFormula ("NOBODY", "X"));
    EXPECT_TRUE (store.renameFormula ("MyMa", "MyMa2"));
    EXPECT_EQ (held->getNameInitials(), "MYMA2");

    CFormulaMgr::Formulas found;
    store.searchFormulas ("ma", found, true);
    EXPECT_EQ (found.size(), 2u);
    store.searchFormulas ("ma", found, false);
    ASSERT_EQ (found.size(), 1u);
    EXPECT_EQ (found[0]->getName(), "MyMa2");
    store.searchFormulas ("", found, true);
    EXPECT_TRUE (found.empty());

    EXPECT_TRUE (store.deleteFormula ("MyMa2"));
    EXPECT_FALSE (store.deleteFormula ("MyMa2"));
    EXPECT_EQ (changes, 3) << "added, renamed, deleted: nothing else";
    store.change (store.findFormula ("MA"), *add (store, "other", "X:C;"));
    EXPECT_TRUE (store.restoreShipped ("MA"));
    EXPECT_EQ (changes, 6) << "another content, and the old one again";
    EXPECT_NE (held->getProgram(), nullptr) << "a chart may still show it";
}

TEST_F (FormulaStore, bringsBackTheShippedFormulaAsCommonAsTheUsersWas)
{
    for (const bool isCommon : { true, false })
    {
        CFormulaMgr store (folder.string());
        store.loadAll();
        store.setCommonByName ("MA", ! isCommon);
        store.change (store.findFormula ("MA"), *store.findFormula ("KDJ"));
        store.findFormula ("MA")->setName ("MA");
        store.setCommonByName ("MA", isCommon);
        EXPECT_TRUE (store.renameFormula ("MA", "MINE"));
        ASSERT_NE (store.findFormula ("MA"), nullptr);
        EXPECT_EQ (store.findFormula ("MA")->isCommon(), isCommon);
    }
}

TEST_F (FormulaStore, keepsTheUsersFormulasFromOthers)
{
    const auto isPrivate = [this]
    {
        return (fs::status (file ("customFormula.dat")).permissions() & (fs::perms::group_all | fs::perms::others_all)) == fs::perms::none;
    };
    CFormulaMgr store (folder.string());
    store.loadAll();
    ASSERT_TRUE (store.saveCustomFormulas() && sys::finishWriting());
    EXPECT_TRUE (isPrivate());
    fs::permissions (file ("customFormula.dat"), fs::perms::others_read, fs::perm_options::add);
    CFormulaMgr later (folder.string());
    EXPECT_TRUE (later.loadAll());
    EXPECT_TRUE (isPrivate()) << "a file of older versions";
}

TEST (FormulaNames, havePinyinInitials)
{
    const std::pair<const char*, const char*> rows[] = { { "重庆银行", "CQYH" }, { "招商银行", "ZSYH" }, { "ma5", "MA5" }, { "西藏药业", "XZYY" },
                                                          { "Ａ股（１）", "AG1" }, { "一二三四五六七八", "YESSWLQ" }, { "", "" } };
    for (const auto& [name, initials] : rows)
        EXPECT_EQ (pinyinInitials (name), initials) << name;
}
