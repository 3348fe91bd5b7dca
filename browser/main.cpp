// Shows one web page for the main program: inside its window, when it gave a private line; else in a window of its own.

#include <gtk/gtk.h>
#include <gtk/gtkx.h>

#include <cstdlib>

#include "CBrowserHandler.h"

int main (int argc, char** argv)
{
    const auto options = readOptions (argc, argv);
    std::error_code error;
    const auto programFolder = std::filesystem::current_path (error);       // inherited from the main program

    setenv ("TZ", "Asia/Shanghai", 1);                                      // scripts do not understand CST-8
    gdk_set_allowed_backends ("x11");

    // Pages are painted without the graphics card: loading its drivers would only make each start longer.
    setenv ("WEBKIT_DISABLE_COMPOSITING_MODE", "1", 1);
    setenv ("WEBKIT_DISABLE_DMABUF_RENDERER", "1", 1);

    if (error || ! gtk_init_check (&argc, &argv))
        return 1;

    // What the user has set himself for GTK still counts.
    int dpi = 0;
    g_object_get (gtk_settings_get_default(), "gtk-xft-dpi", &dpi, nullptr);
    if (dpi > 0)
        g_object_set (gtk_settings_get_default(), "gtk-xft-dpi", int (std::int64_t (dpi) * options.textScale / 1000), nullptr);

    CBrowserHandler handler (options, programFolder);
    const bool isEmbedded = options.channel >= 0, isChild = ! isEmbedded && options.parentWindow > 0;
    auto* window = isEmbedded ? gtk_plug_new (0) : isChild ? gtk_plug_new (options.parentWindow) : gtk_window_new (GTK_WINDOW_TOPLEVEL);

    // Until the page is painted its window is seen: in a dark terminal GTK's own ground would flash up.
    auto* ground = gtk_css_provider_new();
    gtk_css_provider_load_from_data (ground, options.background == "white" ? "window { background: white }" : "window { background: black }", -1, nullptr);
    gtk_style_context_add_provider (gtk_widget_get_style_context (window), GTK_STYLE_PROVIDER (ground), GTK_STYLE_PROVIDER_PRIORITY_APPLICATION);
    g_object_unref (ground);

    gtk_window_set_title (GTK_WINDOW (window), "QNBrowser");
    gtk_window_set_default_size (GTK_WINDOW (window), 920, 620);
    g_signal_connect (window, "destroy", G_CALLBACK (gtk_main_quit), nullptr);
    gtk_container_add (GTK_CONTAINER (window), handler.getView());
    gtk_widget_show_all (window);
    gtk_widget_grab_focus (handler.getView());                              // it has the keys as soon as the window has them

    if (isChild)                                                            // nobody there who would place and show it
    {
        const auto edges = options.edges.value_or (std::array { 0, 0, 920, 620 });
        gdk_window_move_resize (gtk_widget_get_window (window), edges[0], edges[1], edges[2] - edges[0], edges[3] - edges[1]);
        gdk_window_show (gtk_widget_get_window (window));
    }

    handler.announce (std::uint32_t (GDK_WINDOW_XID (gtk_widget_get_window (window))));
    gtk_main();
    return 0;
}
