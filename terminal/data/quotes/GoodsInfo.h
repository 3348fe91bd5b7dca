#pragma once

// What is known of an instrument: name, kind, decimals. Asked once, kept for the whole run; message thread.

#include <string>

#include <juce_core/juce_core.h>

#include "mdlink/records.h"

void getCachedGoodsInfo (const juce::String& code, v1::ObjInfo& out);    // unknown code: out stays as it is
// the same without a copy; unknown: an empty record
const v1::ObjInfo& goodsInfoOf (const std::string& code);
