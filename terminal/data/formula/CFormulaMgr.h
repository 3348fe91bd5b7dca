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

using FormulaPtr = std::shared_ptr<CFormula>;

class CFormulaMgr
{
public:
    struct GroupMember { int id = 0; std::string name; };
    struct Group { int id = 0; std::string name; std::vector<GroupMember> members; };
    using Formulas = std::vector<FormulaPtr>;

    static CFormulaMgr* getInstance();
    explicit CFormulaMgr (const std::string& folder);        // of another folder, for tests and tools; writes only when told
    ~CFormulaMgr();                                          // the one store writes the common marks

    bool loadAll (const std::string& path = {});             // with a path: that formula file alone
    bool saveCustomFormulas();                               // false: nothing was written, the old file stands
    bool hasUnwrittenFormulas() const                        { return unwritten; }     // the last write failed
    bool saveSystemFormulas();                               // for the build
    bool saveParameterFile();
    bool saveCommonFormulas();

    FormulaPtr findFormula (const std::string& name) const;
    bool addFormula (FormulaPtr);                            // replaces one of the same name
    bool deleteFormula (const std::string& name);
    bool renameFormula (const std::string& oldName, const std::string& newName);   // false also for a name in use

    std::function<void()> onNamesChanged;                    // a formula has come, gone or got another name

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

    void tellNamesChanged() const;
    bool isMakers (const CFormula&) const;
    bool readFile (const std::string& path, void (CFormulaMgr::*read) (FormulaReader&));
    bool writeFile (const std::string& name, const FormulaWriter&);
    bool writeFormulas (const std::string& name, bool system);
    bool mayWrite (const std::string& name) const;
    void readFormulas (FormulaReader&);
    void readCommon (FormulaReader&);
    void readParameters (FormulaReader&);

    std::string folder;
    bool loaded = false, sound = false, theStore = false, unwritten = false;
    std::map<std::string, FormulaPtr> formulas;              // by name; a map: few writes, and lists come out in order
    std::map<int, Group> groups;                             // by kind: the names of its formulas' groups
    std::set<std::string> damaged;                           // files that could not be read whole: kept before the next write
    std::set<std::string> absentCommon;                      // marks and values of formulas that are not here now
    std::map<std::string, Values> absentParameters;
    mutable std::shared_mutex lock;                          // guards `formulas`
};
