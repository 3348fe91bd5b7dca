#pragma once

// Functions that want to hear of something, called in the order in which they came. One of them may add or remove others,
// or itself, while it is called. One thread.

#include <functional>
#include <map>

template <class... Arguments>
class CallbackList
{
public:
    using Function = std::function<void (Arguments...)>;

    explicit CallbackList (int firstId = 0) : next (firstId) {}

    int add (Function function)                         // an id, never used again; -1 for an empty function
    {
        if (! function)
            return -1;
        functions[next] = std::move (function);
        return next++;
    }

    void remove (int id)  { functions.erase (id); }

    void call (Arguments... arguments) const
    {
        for (const auto& [id, function] : std::map (functions))
            if (functions.count (id) > 0)
                function (arguments...);
    }

private:
    std::map<int, Function> functions;
    int next;
};
