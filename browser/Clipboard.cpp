#include "Clipboard.h"

#include <dlfcn.h>
#include <gtk/gtk.h>

#include <memory>

static gint64 expectedUntil = 0;

void expectKeys (bool areExpected)
{
    expectedUntil = areExpected ? g_get_monotonic_time() + G_USEC_PER_SEC : 0;
}

bool hasKeys()
{
    if (g_get_monotonic_time() < expectedUntil)
        return true;

    const std::unique_ptr<GList, decltype (&g_list_free)> windows (gtk_window_list_toplevels(), &g_list_free);
    return g_list_find_custom (windows.get(), nullptr, [] (gconstpointer window, gconstpointer) -> gint
    {
        return ! gtk_window_has_toplevel_focus (GTK_WINDOW (window));
    }) != nullptr;
}

// Takes the place of the toolkit's function, which the engine calls.
extern "C" gboolean gtk_clipboard_set_with_data (GtkClipboard* clipboard, const GtkTargetEntry* kinds, guint count, GtkClipboardGetFunc give,
                                                 GtkClipboardClearFunc clear, gpointer data)
{
    static const auto original = reinterpret_cast<decltype (&gtk_clipboard_set_with_data)> (dlsym (RTLD_NEXT, "gtk_clipboard_set_with_data"));
    return hasKeys() && original (clipboard, kinds, count, give, clear, data);
}

void takeCopiedText (std::function<void (const std::string&)> take)
{
    if (gdk_selection_owner_get (GDK_SELECTION_CLIPBOARD) == nullptr)       // none of this program's windows
        return;

    gtk_clipboard_request_text (gtk_clipboard_get (GDK_SELECTION_CLIPBOARD), [] (GtkClipboard*, const gchar* text, gpointer data)
    {
        const std::unique_ptr<std::function<void (const std::string&)>> whoAsked (static_cast<std::function<void (const std::string&)>*> (data));

        if (text != nullptr)
            (*whoAsked) (text);
    }, new std::function (std::move (take)));
}
