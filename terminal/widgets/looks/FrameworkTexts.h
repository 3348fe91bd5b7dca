#pragma once

// The framework's own texts in the program's language: menus of text fields, the file dialog, empty lists. Message thread.

void useChineseFrameworkTexts();
