#pragma once

// How panels ask the main content for something: one function for each command, so that no panel writes JSON by hand.
// Message thread; the command is carried out after the caller has returned.

#include "frame/page/PageParams.h"

using OpenSource = juce::Array<juce::var>;

// Another stock was chosen: every panel of the page that follows the sender shows it.
void postLinkageMessage (const juce::String& senderName, const juce::String& code, const juce::String& blockPath = {},
                         const juce::String& sourceLinkage = {}, int typeLinkage = 0, juce::int64 time = 0,
                         const juce::var& extend = {});

// A visitor asked for something that needs an account. Dialog type 0 is modal, 1 is not.
void postOpenLoginDialog (const juce::String& source, int loginDialogType = 0, bool backToHome = false,
                          bool directlyLogin = false);

void postOpenStockPage (const juce::String& senderName, const juce::String& page, const juce::String& code,
                        int typeLinkage, const juce::String& sourceLinkage, const juce::StringArray& stockList,
                        const juce::var& extend, const OpenSource& openSource);
void postOpenPageMessage (const juce::String& senderName, const juce::String& page, const juce::String& url,
                          const juce::String& pageTitle, const OpenSource& openSource);

void openWebPage (const juce::String& senderName, const juce::String& url, const juce::String& pageTitle, bool secondBlank);
void openMin4Page (const juce::String& senderName, const juce::String& code, int typeLinkage,
                   const juce::String& sourceLinkage, const juce::StringArray& stockList);
void openMyStockPage (const juce::String& senderName, const juce::String& code, int typeLinkage, const juce::String& sourceLinkage);
void openMyStrategyPage (const juce::String& senderName);
void openCreateStrategyPage (const juce::String& senderName, const juce::String& strategyId);     // empty: a new one

// The stock detail page, opened at one of its parts: 0 minutes, 1 K-lines, 2 company, 4 prices, 5 ticks.
void openStockDetailPage (const juce::String& senderName, const PageParams&, const juce::var& extend, const OpenSource&);
void openStockDetail (const juce::String& senderName, const PageParams&, const juce::String& formula = {},
                      const OpenSource& openSource = {}, bool isWeal = false);
void openStockDetailType1 (const juce::String& senderName, const PageParams&, const juce::var& extend = {}, const OpenSource& = {});
void openStockDetailType2 (const juce::String& senderName, const PageParams&, const OpenSource& = {});
void openStockDetailType4 (const juce::String& senderName, const PageParams&, const OpenSource& = {});
void openStockDetailType5 (const juce::String& senderName, const PageParams&, const OpenSource& = {});
void postOpenStockDetail (int detailType, const juce::String& code = {}, const juce::var& extend = {});   // the page is shown already

void trackPageView (const juce::String& pageName);
void trackElementClick (const juce::String& pageName, const juce::String& elementName,
                        const juce::String& firstModule, const juce::String& secondModule);
