#pragma once

// How long the built-in service takes to answer.

#include <chrono>
#include <cstdio>
#include <ctime>
#include <functional>
#include <future>
#include <memory>
#include <nlohmann/json.hpp>
#include <string>

#include "mdlink/service.h"

using json = nlohmann::ordered_json;

struct Answered { json answer; double milliseconds = 0, allCores = 0; };     // allCores: what one core alone would have taken

inline Answered ask (const std::function<void (const mdlink::Reply&)>& operation)
{
    const auto start = std::chrono::steady_clock::now();
    const auto worked = std::clock();
    const auto text = std::make_shared<std::promise<std::string>>();
    operation ([text] (const std::string& answer, const std::string&, mdlink::getter_indicator) { text->set_value (answer); });
    const auto answer = text->get_future().get();
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    return { json::parse (answer, nullptr, false), took.count(), 1000.0 * double (std::clock() - worked) / CLOCKS_PER_SEC };
}

// A condition document of leaves that must all hold.
inline std::string conditionsOf (const std::vector<const char*>& leaves)
{
    json params = json::array();
    for (const char* leaf : leaves)
        params.push_back ({ { "hasAndOr", 2 }, { "ids", leaf } });
    return json { { "params", params }, { "selfParams", json::array() } }.dump();
}
