# JUCE is compiled once, into two static libraries: one that knows no window, one on top of it that does.

# Functions of it are replaced by their mangled names (support/gui), and what it does not offer is reached from behind.
file(STRINGS /usr/share/juce/modules/juce_core/juce_core.h version REGEX "^ *version: ")
if(NOT version MATCHES " 7\\.0\\.5$")
  message(FATAL_ERROR "Vorantis needs version 7.0.5 of JUCE, not${version}")
endif()

find_package(PkgConfig REQUIRED)
find_package(CURL REQUIRED)
find_package(ZLIB REQUIRED)
find_package(Threads REQUIRED)
pkg_check_modules(graphics REQUIRED IMPORTED_TARGET freetype2 libpng libjpeg)

# A dialog runs the event loop within itself, which threw away the list that the loop around it was still calling from.
set(event_loop juce_events/native/juce_linux_Messaging.cpp)
file(COPY /usr/share/juce/modules/juce_events DESTINATION ${CMAKE_BINARY_DIR}/juce PATTERN juce_linux_Messaging.cpp EXCLUDE)
file(READ /usr/share/juce/modules/${event_loop} text)
string(REPLACE "callbackStorage.clear();" "std::vector<SharedCallback> callbackStorage;" text "${text}")
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/juce/${event_loop} CONTENT "${text}" @ONLY)

function(add_juce name)
  add_library(${name} STATIC)
  set(include ${CMAKE_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${include})
  foreach(module ${ARGN})
    file(CREATE_LINK /usr/share/juce/modules/${module} ${include}/${module} SYMBOLIC)
    set(modules /usr/share/juce/modules)
    if(module STREQUAL juce_events)
      set(modules ${CMAKE_BINARY_DIR}/juce)
    endif()
    target_sources(${name} PRIVATE ${modules}/${module}/${module}.cpp)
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
