#pragma once

// What the user's saved strategies add to the program: their list and the page of one.

void installMyStrategies();
