# JUCE is compiled once, into two static libraries: one that knows no window, one on top of it that does.

# Functions of it are replaced by their mangled names (support/gui), and what it does not offer is reached from behind.
set(modules /usr/share/juce/modules)
file(STRINGS ${modules}/juce_core/juce_core.h version REGEX "^ *version: ")
if(NOT version MATCHES " 7\\.0\\.5$")
  message(FATAL_ERROR "Vorantis needs version 7.0.5 of JUCE, not${version}")
endif()

find_package(PkgConfig REQUIRED)
find_package(CURL REQUIRED)
find_package(ZLIB REQUIRED)
find_package(Threads REQUIRED)
pkg_check_modules(graphics REQUIRED IMPORTED_TARGET freetype2 libpng libjpeg)

# Mends a file of it in a copy of its module.
function(mend_juce file before after)
  file(READ ${modules}/${file} installed)
  string(REPLACE "${before}" "${after}" mended "${installed}")
  if(mended STREQUAL installed)
    message(FATAL_ERROR "${modules}/${file} is not the file that this program mends")
  endif()
  string(REGEX MATCH "^[^/]+" module ${file})
  if(NOT EXISTS ${CMAKE_BINARY_DIR}/juce/${module})
    file(COPY ${modules}/${module} DESTINATION ${CMAKE_BINARY_DIR}/juce)
  endif()
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/juce/${file} CONTENT "${mended}" @ONLY)
endfunction()

# A dialog runs the event loop within itself, and what the loop around it still has to call may go with the dialog. The framework calls
# it from a list that the inner loop makes anew; in this copy each descriptor is asked about just before its function is called.
mend_juce(juce_events/native/juce_linux_Messaging.cpp [[
        callbackStorage.clear();
        getFunctionsToCallThisTime (callbackStorage);

        // CriticalSection should be available during the callback
        for (auto& fn : callbackStorage)
            (*fn)();

        return ! callbackStorage.empty();
]] [[
        bool anyCalled = false;

        for (const int fd : getRegisteredFds())
        {
            const auto isReady = [&]
            {
                const ScopedLock sl (lock);
                const auto asked = getPollfd (fd);
                return asked != pfds.end() && asked->fd == fd && poll (&*asked, 1, 0) > 0;
            };

            if (isReady())
            {
                dispatchEvent (fd);
                anyCalled = true;
            }
        }

        return anyCalled;
]])

# Whoever holds a button for a third of a second has clicked all the same: only what moves is dragged.
mend_juce(juce_gui_basics/mouse/juce_MouseInputSource.cpp
  "movedSignificantly || lastTime > mouseDowns[0].time + RelativeTime::milliseconds (300)" "movedSignificantly")

# The right button opens menus and chooses nothing in them: held, or pressed once more, it took the first item.
mend_juce(juce_gui_basics/menus/juce_PopupMenu.cpp "isAnyMouseButtonDown()" "isLeftButtonDown()")

function(add_juce name)
  add_library(${name} STATIC)
  set(include ${CMAKE_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${include})
  foreach(module ${ARGN})
    set(folder ${modules}/${module})
    file(CREATE_LINK ${folder} ${include}/${module} SYMBOLIC)
    if(EXISTS ${CMAKE_BINARY_DIR}/juce/${module})
      set(folder ${CMAKE_BINARY_DIR}/juce/${module})
    endif()
    target_sources(${name} PRIVATE ${folder}/${module}.cpp)
  endforeach()
  target_include_directories(${name} SYSTEM PUBLIC ${include})
  target_compile_options(${name} PRIVATE -w)
  set_target_properties(${name} PROPERTIES UNITY_BUILD OFF)
endfunction()

add_juce(juce_data juce_core juce_events juce_data_structures juce_cryptography)
target_compile_definitions(juce_data PUBLIC
  JUCE_GLOBAL_MODULE_SETTINGS_INCLUDED=1 LINUX=1 $<IF:$<CONFIG:Debug>,_DEBUG=1,NDEBUG=1>
  JUCE_MODAL_LOOPS_PERMITTED=1 JUCE_WEB_BROWSER=0 JUCE_USE_CURL=1 JUCE_DISPLAY_SPLASH_SCREEN=0
  JUCE_MODULE_AVAILABLE_juce_gui_extra=1)
target_compile_definitions(juce_data PRIVATE JUCE_LOAD_CURL_SYMBOLS_LAZILY=1)   # and with them thirty libraries that a start has to wait for
target_link_libraries(juce_data PUBLIC ZLIB::ZLIB Threads::Threads rt ${CMAKE_DL_LIBS})

add_juce(juce_gui juce_graphics juce_gui_basics juce_gui_extra)
target_link_libraries(juce_gui PUBLIC juce_data PkgConfig::graphics)
