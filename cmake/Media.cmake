# Lays out the files that the program reads from its home folder.
configure_file(${CMAKE_SOURCE_DIR}/media/desktopConfig.ini ${AURILON_HOME}/desktopConfig.ini COPYONLY)

find_program(RSVG_CONVERT rsvg-convert REQUIRED)
set(media_files "")

# Pictures: each drawing in the size that it names itself.
add_executable(pictures ${CMAKE_SOURCE_DIR}/tools/pictures.cpp)
target_include_directories(pictures PRIVATE ${CMAKE_SOURCE_DIR}/src)
target_link_libraries(pictures PRIVATE irrlicht)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/art ${AURILON_HOME}/media)
file(GLOB drawings CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/media/art/*.svg)
foreach(drawing ${drawings})
    get_filename_component(name ${drawing} NAME_WE)
    set(raw ${CMAKE_BINARY_DIR}/art/${name}.png)
    set(picture ${AURILON_HOME}/media/${name}.png)
    add_custom_command(OUTPUT ${picture}
        COMMAND ${RSVG_CONVERT} ${drawing} -o ${raw}
        COMMAND pictures bleed ${raw} ${picture}
        DEPENDS ${drawing} pictures
        COMMENT "Drawing ${name}.png"
        VERBATIM)
    list(APPEND media_files ${picture})
endforeach()

# Layouts and pages are written by hand and installed as they are.
file(GLOB_RECURSE written RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS
    ${CMAKE_SOURCE_DIR}/media/GUI/* ${CMAKE_SOURCE_DIR}/media/doc/* ${CMAKE_SOURCE_DIR}/media/amlDoc/*)
file(GLOB pages RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/media/*.aml)
foreach(file ${written} ${pages})
    add_custom_command(OUTPUT ${AURILON_HOME}/${file}
        COMMAND ${CMAKE_COMMAND} -E copy ${CMAKE_SOURCE_DIR}/${file} ${AURILON_HOME}/${file}
        DEPENDS ${CMAKE_SOURCE_DIR}/${file}
        VERBATIM)
    list(APPEND media_files ${AURILON_HOME}/${file})
endforeach()

add_custom_target(media ALL DEPENDS ${media_files})
add_dependencies(aurilon media)
