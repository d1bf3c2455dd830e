# Lays out the files that the program reads from its home folder.
configure_file(${CMAKE_SOURCE_DIR}/media/desktopConfig.ini ${AURILON_HOME}/desktopConfig.ini COPYONLY)
configure_file(${CMAKE_SOURCE_DIR}/NOTICE ${AURILON_HOME}/NOTICE COPYONLY)

find_program(RSVG_CONVERT rsvg-convert REQUIRED)
set(media_files "")

# Tools of the build run without sanitizers: they would paint for minutes.
function(add_tool name)
    file(GLOB sources CONFIGURE_DEPENDS ${SOURCE_PATTERN}/tools/${name}/*.cpp)
    add_executable(${name} ${sources})
    target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(${name} PRIVATE irrlicht)
    set_target_properties(${name} PROPERTIES COMPILE_OPTIONS "-Wall;-Wextra;$<$<BOOL:${AURILON_WERROR}>:-Werror>;-O3;-ffp-contract=off" LINK_OPTIONS "")
endfunction()

# Pictures: each drawing in the size that it names itself, over the landscape of the same name if there is one.
add_tool(pictures)
set(art ${CMAKE_SOURCE_DIR}/media/art)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/art ${AURILON_HOME}/media/photos)
file(GLOB drawings CONFIGURE_DEPENDS ${SOURCE_PATTERN}/media/art/*.svg)
file(GLOB drawing_parts CONFIGURE_DEPENDS ${SOURCE_PATTERN}/media/art/parts/*.svg)
file(GLOB landscapes CONFIGURE_DEPENDS ${SOURCE_PATTERN}/media/art/*.scene)
# The plates of runway numbers are one drawing. 36 is in the file 00.
set(plates "")
foreach(padded RANGE 101 136)
    string(SUBSTRING ${padded} 1 2 number)
    string(REPLACE 36 00 name runway${number})
    configure_file(${art}/numbered/runway.svg ${CMAKE_BINARY_DIR}/art/${name}.svg @ONLY)
    list(APPEND plates ${CMAKE_BINARY_DIR}/art/${name}.svg)
endforeach()
foreach(drawing ${drawings} ${plates})
    get_filename_component(name ${drawing} NAME_WE)
    set(raw ${CMAKE_BINARY_DIR}/art/${name}.png)
    set(picture ${AURILON_HOME}/media/${name}.png)
    string(REPLACE .svg .scene landscape ${drawing})
    if(landscape IN_LIST landscapes)
        set(finish landscape ${landscape} ${raw} ${picture})
    else()
        set(landscape "")
        set(finish bleed ${raw} ${picture})
    endif()
    file(STRINGS ${drawing} others REGEX "[.]svg#")
    if(others)
        set(others ${drawings} ${drawing_parts})
    endif()
    add_custom_command(OUTPUT ${picture}
        COMMAND ${RSVG_CONVERT} ${drawing} -o ${raw}
        COMMAND pictures ${finish}
        DEPENDS ${drawing} ${others} ${landscape} pictures
        COMMENT "Drawing ${name}.png"
        VERBATIM)
    list(APPEND media_files ${picture})
endforeach()

# Photos of the loading screen.
file(GLOB photos CONFIGURE_DEPENDS ${SOURCE_PATTERN}/media/photos/*.scene)
foreach(photo ${photos})
    get_filename_component(name ${photo} NAME_WE)
    set(picture ${AURILON_HOME}/media/photos/${name}.jpg)
    add_custom_command(OUTPUT ${picture}
        COMMAND pictures landscape ${photo} ${picture}
        DEPENDS ${photo} pictures
        COMMENT "Painting photo ${name}"
        VERBATIM)
    list(APPEND media_files ${picture})
endforeach()

# The finest detail of the ground in the 3D view.
set(grain ${AURILON_HOME}/media/detailmap3.jpg)
add_custom_command(OUTPUT ${grain} COMMAND pictures grain ${grain} DEPENDS pictures VERBATIM)
list(APPEND media_files ${grain})

# Models of the 3D views.
add_tool(meshes)
set(models airport obstruction high_obstruction plane traffic rect tablet)
list(TRANSFORM models REPLACE "(.+)" "${AURILON_HOME}/media/\\1.b3d")
add_custom_command(OUTPUT ${models}
    COMMAND meshes ${AURILON_HOME}/media
    DEPENDS meshes
    COMMENT "Building the models"
    VERBATIM)
list(APPEND media_files ${models})

# Layouts and pages are written by hand and installed as they are.
file(GLOB_RECURSE written RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS
    ${SOURCE_PATTERN}/media/GUI/* ${SOURCE_PATTERN}/media/doc/* ${SOURCE_PATTERN}/media/amlDoc/*)
file(GLOB pages RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS ${SOURCE_PATTERN}/media/*.aml)
foreach(file ${written} ${pages})
    add_custom_command(OUTPUT ${AURILON_HOME}/${file}
        COMMAND ${CMAKE_COMMAND} -E copy ${CMAKE_SOURCE_DIR}/${file} ${AURILON_HOME}/${file}
        DEPENDS ${CMAKE_SOURCE_DIR}/${file}
        VERBATIM)
    list(APPEND media_files ${AURILON_HOME}/${file})
endforeach()

add_custom_target(media ALL DEPENDS ${media_files})
add_dependencies(aurilon media)
