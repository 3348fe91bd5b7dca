#pragma once

// Adds the quotation lists to what page files can show, and answers what widgets ask about the market.

void installLists();
void answerMarketFacts();
