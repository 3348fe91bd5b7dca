#pragma once

// Pinyin initials of names, for sorting and matching. One instance; read from the shipped table on first use.

#include <string>
#include <unordered_map>

#include <juce_core/juce_core.h>

#include "settings/SingleInstance.h"

class CPinYinMgr final : public SingleInstance<CPinYinMgr>
{
public:
    juce::String getInitials (const juce::String& text) const;           // as written: callers turn it to upper case

private:
    friend class SingleInstance<CPinYinMgr>;
    CPinYinMgr();

    std::unordered_map<juce::juce_wchar, juce::juce_wchar> initials;
};

// of any GB2312 text, in capitals; other bytes stay
std::string toPinyinInitials (const std::string& gbk);
