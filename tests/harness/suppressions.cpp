// Debian's spdlog and GLib are built without the thread sanitizer.
extern "C" const char* __tsan_default_suppressions();
extern "C" const char* __tsan_default_suppressions()
{
    return "race:spdlog::\nrace:libglib-2.0\nrace:libgio-2.0\nrace:libgobject-2.0\n";
}
