#pragma once

// All accounts of the broker: who may ask, what is answered, and the files they are kept in. Any thread may call; it waits
// until a change is on the disk.

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "mdlink/broker/Account.h"
#include "mdlink/services/Keeper.h"
#include "mdlink/trade_server.h"

namespace mdlink::services::broker {

struct Session                                          // what one connection has shown of itself
{
    std::string counterSystem, account, cipher;         // of the last login; of the last accepted head
};

class Books
{
public:
    Books (const Market&, const std::string& folder, Keeper*);         // no keeper: its own

    Answer answer (std::uint32_t id, const Fields&, Session&, const std::string& passwordKey);
    void match();

    void set (const std::string& account, const std::string& password, double cash, const std::map<std::string, std::int64_t>&);
    void addPast (const std::string& account, int orders);
    bool fits (const std::string& account, const std::string& password);
    void setPassword (const std::string& account, const std::string& password);
    std::vector<std::pair<std::string, std::string>> marked (const std::string& account, const std::string& mark);
    void cancelMarked (const std::string& account, const std::string& mark);
    void passMark (const std::string& account, const std::string& from, const std::string& to);

    std::function<void (const std::string& account, const std::string& notice)> onMatch;

private:
    using Write = std::string (*) (const Account&);
    using Read = bool (*) (const std::string& text, Account&);
    struct File;
    struct Book;

    Answer carryOut (std::uint32_t id, const Fields&, Session&, const std::string& passwordKey);
    Account* find (const std::string& code);            // from memory, its file, or as the first state has it
    Account* change (const std::string& code);          // the same, to be written
    bool read (Account&, const char* file, Read) const;
    Account& add (Account);
    Account firstState (const std::string& code);
    Account make (const std::string& code, const std::string& password, Money cash, const std::map<std::string, std::int64_t>&);
    void addPast (Account&, int orders, bool allFilled);
    void today (Account&);
    Answer checkHead (const Fields&, Session&, const std::string& passwordKey);
    std::string fileOf (const std::string& account) const;

    const Market market;
    const std::string folder;
    const std::unique_ptr<Keeper> own;
    Keeper& keeper;                                     // guards what follows
    std::map<std::string, std::shared_ptr<Book>> accounts;
};

}
