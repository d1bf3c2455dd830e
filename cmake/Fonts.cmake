# Makes the fonts of all texts from outline fonts of the system.
find_package(Freetype REQUIRED)
find_program(FC_MATCH fc-match REQUIRED)

# fc-match answers another family when the one asked for is missing, so its answer is compared.
function(find_font result family package)
    execute_process(COMMAND ${FC_MATCH} --format=%{family[0]}\n%{file} ":family=${family}:weight=80:slant=0:width=100"
        OUTPUT_VARIABLE answer COMMAND_ERROR_IS_FATAL ANY)
    string(REGEX MATCH "^([^\n]*)\n(.*)$" answer "${answer}")
    if(NOT CMAKE_MATCH_1 STREQUAL family)
        message(FATAL_ERROR "The font family ${family} is missing: install ${package}")
    endif()
    set(${result} ${CMAKE_MATCH_2} PARENT_SCOPE)
endfunction()
find_font(roboto Roboto fonts-roboto-unhinted)
find_font(lato Lato fonts-lato)

add_executable(fonts ${CMAKE_SOURCE_DIR}/tools/fonts.cpp)
target_include_directories(fonts PRIVATE ${CMAKE_SOURCE_DIR}/src)
target_link_libraries(fonts PRIVATE irrlicht Freetype::Freetype)

set(font_folder ${AURILON_HOME}/media/sdff)
file(MAKE_DIRECTORY ${font_folder})
configure_file(${CMAKE_SOURCE_DIR}/media/sdff/fonts.ini ${font_folder}/fonts.ini COPYONLY)

# The outline fonts come last, the later ones for letters that the earlier ones lack.
function(make_font name line_height underscore_width)
    add_custom_command(OUTPUT ${font_folder}/${name}.fnt ${font_folder}/${name}.png
        COMMAND fonts ${font_folder}/${name}.fnt ${line_height} ${underscore_width} ${ARGN}
        DEPENDS fonts ${ARGN}
        COMMENT "Making the font ${name}"
        VERBATIM)
endfunction()
make_font(Roboto 38 14 ${roboto})
make_font(Aurilon 42 16 ${lato} ${roboto})  # the licence keeps the name Lato for the original

add_custom_target(font_media DEPENDS ${font_folder}/Roboto.fnt ${font_folder}/Aurilon.fnt)
add_dependencies(media font_media)
