#pragma once

// The commands that panels send each other: "FunctionNo" of a message. Page files ("funcno") use the same numbers.

namespace commands {

enum Command : int
{
    stockChosen = 200,                  // every panel that follows the sender shows it
    openPage = 201,                     // a page file, for a stock
    openAddress = 202,                  // a web page
    functionKey = 203,                  // typed into the search box
    showIndicator = 204,
    showPastDay = 206,
    browserEvent = 207,                 // of a web page
    periodKey = 208,                    // of the search box
    userChanged = 209,                  // signed in or out, or another name
    combinationsChanged = 210,          // one is to be shown, when the message names it
    formulasChanged = 211,
    commonFormulasChanged = 212,
    showDetailPart = 215,
    profileChanged = 222,
    unreadCounts = 223,
    chartHeight = 230,
    chartCursor = 232,
    resetCursors = 234,                 // linked charts show the latest bar
    showWholeTerminal = 241,
    repaintRows = 399,
    refreshList = 400,
    showIndexMembers = 402,             // of an index or a sector
    repaintStocks = 403,                // their cells only
    showGroup = 404,                    // of the user's stocks
    addStock = 407,                     // the user chooses it
    openLogin = 408,
    signedIn = 420,                     // what belongs to the user is asked for
    minimisePanel = 750,                // to its tab bar, and back
    closePanel = 751,                   // the panel gives up its place
    answerToPage = 752                  // of a call that it made
};

}
