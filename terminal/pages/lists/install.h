#pragma once

// Adds the quotation lists to what page files can show.

void installLists();

// Lists in the place of the user's own one and of a stock's charts, where no page has brought these.
void installStandIns();
