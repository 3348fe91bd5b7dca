#pragma once

// A quotation list as a file: its text, and how it is written. Message thread.

#include "data/quotes/BlockSortDataMgr.h"
#include "quotelist/CQuotationViewBase.h"

bool isFullListExport (const juce::StringArray& columnKeys);             // else only the rows on screen can be exported

// Lines end with the separator and LF: a tab for ".txt", else a comma. Nothing is quoted.
juce::String exportText (CQuotationViewBase&, const std::vector<std::string>& codes,
                         const juce::StringArray& columnKeys, const BlockSortDataMgr& fetched,
                         const juce::String& filePath);

// GBK, whole or not at all
bool writeExportFile (const juce::String& path, const juce::String& text, juce::String& error);
// why nothing can be written there; empty: it can
juce::String checkExportFile (const juce::String& path);
