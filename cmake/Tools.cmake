# Draws every control to look at: build/release/sheet [folder]
add_executable(sheet ${CMAKE_SOURCE_DIR}/tools/sheet.cpp)
target_link_libraries(sheet PRIVATE test_support)
add_dependencies(sheet media font_media)
