#pragma once

// The style that the user last gave each drawing tool: "LineOption.json" beside his drawn lines. Read on the first use, saved
// with each change. Message thread.

#include "data/drawing/Line_Data.h"
#include "settings/SingleInstance.h"
#include "sys/Files.h"

struct LineOption : LineStyle
{
    static constexpr int pen = 70;                              // the free-hand pen; all others are tools

    LineOption() = default;
    LineOption (int toolId, const LineStyle& style) : LineStyle (style), id (toolId) {}

    int id = -1;
};

class LineOptionMgr final : public SingleInstance<LineOptionMgr>
{
public:
    bool getOption (int id, LineOption& out);                   // false: none
    void setOption (const LineOption&);

private:
    friend class SingleInstance<LineOptionMgr>;
    LineOptionMgr()  { load(); }

    void load();
    void save() const;
    void followUser();

    std::vector<LineOption> options;
    juce::String user;
    sys::fs::path file;
    bool mayWrite = false;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (LineOptionMgr)
};
