#pragma once

// The user leaves: broker and account service hear of it, his record is kept, the program ends. Message thread.

void quitApplication (bool clearAutoLogin);
