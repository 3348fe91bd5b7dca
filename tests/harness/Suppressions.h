#pragma once

// What the sanitizers report of others' code. For the file with main(): a library's object would not be linked for these names alone.

// Debian's spdlog and GLib are built without the thread sanitizer. A window's picture is memory shared with the X server: the
// sanitizer doesn't see it being mapped, and remembers what lay at its place before. The framework ends its message queue
// without a word to the threads that used it earlier.
extern "C" const char* __tsan_default_suppressions();
extern "C" const char* __tsan_default_suppressions()
{
    return "race:spdlog::\nrace:libglib-2.0\nrace:libgio-2.0\nrace:libgobject-2.0\nrace:LinuxRepaintManager\nrace:InternalMessageQueue::~InternalMessageQueue\n";
}

// Calls that are still to come when a program ends are never freed by the framework.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:juce::Timer::callAfterDelay\n";
}
