# Plays a receiver on board of a sample flight: build/release/receiver [port [seconds flown]]
file(GLOB flight_sources CONFIGURE_DEPENDS ${SOURCE_PATTERN}/tools/receiver/*.cpp)
list(REMOVE_ITEM flight_sources ${CMAKE_SOURCE_DIR}/tools/receiver/main.cpp)
add_library(sample_flight STATIC ${flight_sources})
target_include_directories(sample_flight PUBLIC ${CMAKE_SOURCE_DIR}/tools/receiver)
target_link_libraries(sample_flight PUBLIC aurilon_core)
add_executable(receiver ${CMAKE_SOURCE_DIR}/tools/receiver/main.cpp)
target_link_libraries(receiver PRIVATE sample_flight)

# Tells how well the fusion engine follows a flight: build/release/attitude [folder] >/dev/null
file(GLOB replay_sources CONFIGURE_DEPENDS ${SOURCE_PATTERN}/tools/attitude/*.cpp)
list(REMOVE_ITEM replay_sources ${CMAKE_SOURCE_DIR}/tools/attitude/main.cpp)
add_library(fusion_replay STATIC ${replay_sources})
target_include_directories(fusion_replay PUBLIC ${CMAKE_SOURCE_DIR}/tools/attitude)
target_link_libraries(fusion_replay PUBLIC aurilon_core)
add_executable(attitude ${CMAKE_SOURCE_DIR}/tools/attitude/main.cpp)
target_link_libraries(attitude PRIVATE fusion_replay)
foreach(user ahrs_tests bench)
    if(TARGET ${user})
        target_link_libraries(${user} PRIVATE fusion_replay)
    endif()
endforeach()

# Prints what a receiver sends: build/release/listen [port]
add_executable(listen ${CMAKE_SOURCE_DIR}/tools/listen.cpp)
target_link_libraries(listen PRIVATE aurilon_core)

# Makes src/terrain/tiles/ocean.bits anew, see the head of its source
add_executable(oceanBits ${CMAKE_SOURCE_DIR}/tools/oceanBits.cpp)
target_link_libraries(oceanBits PRIVATE aurilon_core)

# Makes chart and terrain data, see tools/packager/README.md
file(GLOB packaging_sources CONFIGURE_DEPENDS ${SOURCE_PATTERN}/tools/packager/*.cpp)
list(REMOVE_ITEM packaging_sources ${CMAKE_SOURCE_DIR}/tools/packager/main.cpp)
add_library(packaging STATIC ${packaging_sources})
compile_folders_as_units(packaging)
target_include_directories(packaging PUBLIC ${CMAKE_SOURCE_DIR}/tools)
target_link_libraries(packaging PUBLIC aurilon_core)
add_executable(packager ${CMAKE_SOURCE_DIR}/tools/packager/main.cpp)
target_link_libraries(packager PRIVATE packaging)
foreach(tests tools_tests app_tests updates_tests)
    if(TARGET ${tests})
        target_link_libraries(${tests} PRIVATE packaging)
    endif()
endforeach()

# Prepares a folder in which the program flies without questions: build/release/prepareHome <program> <folder>
add_executable(prepareHome ${CMAKE_SOURCE_DIR}/tools/prepareHome.cpp)
target_link_libraries(prepareHome PRIVATE packaging)
if(TARGET app_tests)
    add_dependencies(app_tests prepareHome aurilon)
endif()
target_link_libraries(prepareHome PRIVATE sample_flight) # for its flight plan
foreach(tests procedures_tests app_tests)
    if(TARGET ${tests})
        target_link_libraries(${tests} PRIVATE sample_flight)
    endif()
endforeach()

# Takes the pictures for README.md anew, from the running program: ninja -C build/release screenshot
add_custom_target(screenshot
    COMMAND ${CMAKE_SOURCE_DIR}/tools/screenshot ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR}/media/readme
    DEPENDS aurilon font_media receiver prepareHome
    USES_TERMINAL VERBATIM)

# Draws every control to look at: build/release/sheet [folder]
if(AURILON_TESTS)
    add_executable(sheet ${CMAKE_SOURCE_DIR}/tools/sheet.cpp)
    target_link_libraries(sheet PRIVATE test_support)
    add_dependencies(sheet media font_media)

    # Draws every window to look at: build/dev/windows <folder>
    add_executable(windows ${CMAKE_SOURCE_DIR}/tools/windows.cpp)
    target_link_libraries(windows PRIVATE test_support sample_flight)
    add_dependencies(windows aurilon font_media prepareHome)
endif()
