#pragma once

// What the engine opens over the page and beside it: questions, choosers, lists. They take the keys, so none opens for a page that
// has them not.

#include <gtk/gtk.h>

#include <vector>

std::vector<GtkWidget*> dialogsOf (GtkWidget* page);            // over it
void keepDialogsInSight();                                      // those beside it: once, before the first
void cancelDialogs();                                           // those beside it
