// broker FOLDER: the built-in trade server on its own, in the market that the terminal of a test has too. Prints its port; then
// each line of its input gives it one fault: kind, request, value, text; or "seen" and a request: how often has it come? Its book
// lies in FOLDER and is written every second.

#include <algorithm>
#include <iostream>
#include <sstream>

#include "harness/BuiltInMarket.h"
#include "mdlink/trade_server.h"

using mdlink::services::Fault;

int main (int, char** arguments)
{
    const test::BuiltInMarket market ("2024-01-05 10:30:00", 600);
    mdlink::services::TradeBooks books ({}, arguments[1]);
    books.set ("80010001", "123456", 5000000, { { "SH600000", 1000 }, { "SZ000001", 500 } });
    books.addPast ("80010001", 45);
    mdlink::services::TradeServer server ({}, books, "");
    std::cout << server.start ("127.0.0.1", 0) << std::endl;

    const std::map<std::string, Fault::Kind> kinds { { "late", Fault::late }, { "refuse", Fault::refuse }, { "dropBefore", Fault::dropBefore },
                                                     { "dropAfter", Fault::dropAfter }, { "repeat", Fault::foreignFrame }, { "silence", Fault::silence } };
    for (std::string line, kind, text; std::getline (std::cin, line);)
    {
        std::istringstream words (line);
        Fault fault {};
        words >> kind >> std::hex >> fault.id >> std::dec >> fault.value >> text;
        if (kind == "seen")
        {
            const auto seen = server.seen();
            std::cout << std::ranges::count (seen, fault.id, &mdlink::services::Seen::id) << std::endl;
            continue;
        }
        fault.kind = kinds.at (kind);
        fault.code = fault.text = text;
        server.fault (fault);
        std::cout << kind << std::endl;
    }
}
