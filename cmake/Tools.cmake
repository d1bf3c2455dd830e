# Plays a receiver on board of a sample flight: build/release/receiver [port]
file(GLOB receiver_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/receiver/*.cpp)
add_executable(receiver ${receiver_sources})
target_link_libraries(receiver PRIVATE aurilon_core)

# Prints what a receiver sends: build/release/listen [port]
add_executable(listen ${CMAKE_SOURCE_DIR}/tools/listen.cpp)
target_link_libraries(listen PRIVATE aurilon_core)

# Draws every control to look at: build/release/sheet [folder]
if(AURILON_TESTS)
    add_executable(sheet ${CMAKE_SOURCE_DIR}/tools/sheet.cpp)
    target_link_libraries(sheet PRIVATE test_support)
    add_dependencies(sheet media font_media)
endif()
