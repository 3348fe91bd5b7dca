#pragma once

// The one store of all formulas: the system's, the user's, the user's common marks and parameter values.
// Changed on the message thread; findFormula may be called on any thread, by runs that refer to other formulas.

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <shared_mutex>
#include <string>
#include <vector>

#include "data/formula/CFormula.h"
#include "sys/Writer.h"

using FormulaPtr = std::shared_ptr<CFormula>;

class CFormulaMgr
{
public:
    struct GroupMember { int id = 0; std::string name; };
    struct Group { int id = 0; std::string name; std::vector<GroupMember> members; };
    using Formulas = std::vector<FormulaPtr>;

    static CFormulaMgr* getInstance();
    explicit CFormulaMgr (const std::string& folder);        // of another folder, for tests and tools; writes only when told

    // False: the file could not be read, and stays as it is.
    bool loadAll (const std::string& path = {});             // with a path: that formula file alone
    bool saveCustomFormulas();
    bool saveSystemFormulas();                               // for the build
    bool saveParameterFile();
    bool saveCommonFormulas (sys::Written = {});

    FormulaPtr findFormula (const std::string& name) const;
    FormulaPtr findWritten (const std::string& name) const;  // as texts of formulas name it: in any letters where its own name is in capitals
    bool addFormula (FormulaPtr);                            // replaces one of the same name
    bool deleteFormula (const std::string& name);
    bool renameFormula (std::string oldName, std::string newName);   // copies: one may be the text that changes. False also for a name in use

    // What the system ships under a name that the user may have changed; none: it is his alone.
    FormulaPtr getShipped (const std::string& name) const;
    bool isShippedAverage (const CFormula&) const;           // "MA": each line has its parameter, the last one is their number
    void change (const FormulaPtr& stored, const CFormula& content);      // the shipped one is remembered
    bool restoreShipped (const std::string& name);

    std::function<void()> onChanged;                         // a formula has come or gone, or has another name or content
    std::function<void (const std::string& from, const std::string& to)> onRenamed;

    void getAllFormulas (Formulas& out) const;               // all lists: in name order
    void getFormulaList (Formulas& out) const;               // the user's common ones
    void getMainChartIndicators (Formulas& out) const;
    void findByKindAndAlias (Formulas& out, int kind, const std::string& alias) const;
    void searchFormulas (const std::string& text, Formulas& out, bool all) const;
    void setCommonByName (const std::string& name, bool common = true);            // kept at once

    std::vector<GroupMember> getGroupById (int id) const;
    bool addToGroup (const std::string& name, int id);
    bool removeFromGroup (const std::string& name, int id);
    bool renameInGroup (int id, const std::string& oldName, const std::string& newName);

    void getCommonList (Formulas& out) const;                // the maker's indicators
    bool isInCommonList (const std::string& name) const;
    static std::string getTypeName (int type);

private:
    using Values = std::map<std::string, float>;

    void tellChanged() const;
    bool isMakers (const CFormula&) const;
    bool readFile (const std::string& path, void (CFormulaMgr::*read) (FormulaReader&));
    bool writeFile (const std::string& name, const FormulaWriter&, sys::Written = {});
    bool writeFormulas (const std::string& name, bool system);
    bool mayWrite (const std::string& name) const;
    void readFormulas (FormulaReader&);
    void readCustomFormulas (FormulaReader&);
    void readCommon (FormulaReader&);
    void readParameters (FormulaReader&);

    std::string folder;
    bool loaded = false, sound = false, theStore = false;
    std::map<std::string, FormulaPtr> formulas;              // by name; a map: few writes, and lists come out in order
    std::map<int, Group> groups;                             // by kind: the names of its formulas' groups
    std::map<std::string, FormulaPtr> shipped;               // only those that the user has changed
    std::set<std::string> damaged;                           // files that could not be read whole: kept before the next write
    std::set<std::string> unreadable;                        // never written
    std::set<std::string> absentCommon;                      // marks and values of formulas that are not here now
    std::map<std::string, Values> absentParameters;
    mutable std::shared_mutex lock;                          // guards `formulas`
};
