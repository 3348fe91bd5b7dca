#include "Dialogs.h"

#include <dlfcn.h>

#include <memory>

#include "Clipboard.h"

// The engine's other part there, a text view, makes editing commands of keys.
std::vector<GtkWidget*> dialogsOf (GtkWidget* page)
{
    std::vector<GtkWidget*> dialogs;
    gtk_container_forall (GTK_CONTAINER (page), [] (GtkWidget* part, gpointer found)
    {
        if (! GTK_IS_TEXT_VIEW (part))
            static_cast<std::vector<GtkWidget*>*> (found)->push_back (part);
    }, &dialogs);
    return dialogs;
}

// To the desktop the page's window is none of its own: a dialog that belongs to it vanishes behind the terminal. The window that
// the user is in is the right one, for none opens elsewhere.
void keepDialogsInSight()
{
    g_type_ensure (GTK_TYPE_DIALOG);
    g_signal_add_emission_hook (g_signal_lookup ("realize", GTK_TYPE_WIDGET), 0, [] (GSignalInvocationHint*, guint, const GValue* values, gpointer) -> gboolean
    {
        auto* dialog = GTK_WIDGET (g_value_get_object (values));

        if (! GTK_IS_DIALOG (dialog))
            return TRUE;

        G_GNUC_BEGIN_IGNORE_DEPRECATIONS                        // there is no other way to it on X11
        const std::unique_ptr<GdkWindow, decltype (&g_object_unref)> active (gdk_screen_get_active_window (gtk_widget_get_screen (dialog)), &g_object_unref);
        G_GNUC_END_IGNORE_DEPRECATIONS

        if (active != nullptr)
            gdk_window_set_transient_for (gtk_widget_get_window (dialog), active.get());

        return TRUE;
    }, nullptr, nullptr);
}

void cancelDialogs()
{
    const std::unique_ptr<GList, decltype (&g_list_free)> windows (gtk_window_list_toplevels(), &g_list_free);

    for (auto* one = windows.get(); one != nullptr; one = one->next)
        if (GTK_IS_DIALOG (one->data))
            gtk_dialog_response (GTK_DIALOG (one->data), GTK_RESPONSE_CANCEL);
}

// Both take the place of the toolkit's functions, which the engine calls: the first for lists, the second for calendars.
extern "C" GdkGrabStatus gdk_seat_grab (GdkSeat* seat, GdkWindow* window, GdkSeatCapabilities devices, gboolean ownerEvents, GdkCursor* cursor,
                                        const GdkEvent* event, GdkSeatGrabPrepareFunc prepare, gpointer data)
{
    static const auto original = reinterpret_cast<decltype (&gdk_seat_grab)> (dlsym (RTLD_NEXT, "gdk_seat_grab"));
    return hasKeys() ? original (seat, window, devices, ownerEvents, cursor, event, prepare, data) : GDK_GRAB_FAILED;
}

extern "C" void gtk_popover_popup (GtkPopover* calendar)
{
    static const auto original = reinterpret_cast<decltype (&gtk_popover_popup)> (dlsym (RTLD_NEXT, "gtk_popover_popup"));

    if (hasKeys())
        original (calendar);
}
