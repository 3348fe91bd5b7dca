#pragma once

// The drawn lines of one user on one stock: "UserCustom/<user>/DrawLine/<code>.json", and its copy in the cloud. Whose file
// it is stands fixed from the loading on, whoever signs in meanwhile. Message thread.

#include <functional>

#include "data/drawing/Line_Data.h"
#include "sys/Files.h"

sys::fs::path getDrawLineDir (const juce::String& user);        // made when missing

class DrawLineFile
{
public:
    // Points that a line of this tool has at least; 0: no such tool here. Its lines are kept as they were read.
    using LeastPoints = std::function<int (int toolId)>;

    explicit DrawLineFile (LeastPoints f) : leastPoints (std::move (f)) {}

    std::vector<Line_Data> load (const juce::String& code);
    void save (const std::vector<const Line_Data*>&);           // changes only
    std::vector<v1::ExRight_t> takeExRights();                  // that the prices of the lines don't know yet, once each

private:
    const LeastPoints leastPoints;
    juce::String code, user;
    sys::fs::path file;
    boost::property_tree::ptree stored, foreign;                // all that stands in the file; lines of unknown tools
    std::int64_t exRight = 0;                                   // the last one that they know
    bool mayWrite = false;
};

// Nothing happens unless this user is signed in with an account.
void uploadDrawing (const juce::String& user, const juce::String& key, const std::string& content);
