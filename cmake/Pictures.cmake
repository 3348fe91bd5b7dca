# The program's pictures, made from assets/pictures.txt when it or one of its drawings has changed. The target `pictures`
# carries the list that the code reads ("pictures/Pictures.h") and the pictures that are compiled in.
set(list ${CMAKE_SOURCE_DIR}/assets/pictures.txt)
set(code ${CMAKE_BINARY_DIR}/include/pictures/pictures)
file(GLOB drawings CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/pictures/*.svg)
file(MAKE_DIRECTORY ${code})

add_custom_command(OUTPUT ${code}/Pictures.h ${code}/Builtin.cpp ${PROGRAM_FOLDER}/res/logo.png
  COMMAND /usr/bin/python3 ${CMAKE_SOURCE_DIR}/cmake/pictures.py ${list} ${PROGRAM_FOLDER}/res ${code}
  DEPENDS ${list} ${drawings} ${CMAKE_SOURCE_DIR}/cmake/pictures.py VERBATIM COMMENT "Pictures")
add_custom_target(picture_files DEPENDS ${code}/Pictures.h ${PROGRAM_FOLDER}/res/logo.png)

add_library(pictures STATIC ${code}/Builtin.cpp)
target_include_directories(pictures PUBLIC ${CMAKE_BINARY_DIR}/include/pictures)
add_dependencies(pictures picture_files)
