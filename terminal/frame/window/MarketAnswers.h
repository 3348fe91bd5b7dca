#pragma once

// Answers what widgets ask about columns, trading days and the user's stocks. Called once, before the first window.

void answerMarketFacts();
