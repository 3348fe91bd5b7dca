#pragma once

// Adds the quotation lists to what page files can show.

void installLists();
