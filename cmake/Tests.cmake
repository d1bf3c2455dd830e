# One test program for each folder below tests/. CTest runs every test in a process of its own.
# Tests that start threads live in files named *Threads.cpp; only they are built for the thread sanitizer.
find_package(GTest REQUIRED)
include(GoogleTest)

file(GLOB support_sources CONFIGURE_DEPENDS ${SOURCE_PATTERN}/tests/support/*.cpp)
add_library(test_support STATIC ${support_sources})
add_dependencies(test_support media)  # tests look at the installed files
target_include_directories(test_support PUBLIC ${CMAKE_SOURCE_DIR}/tests)
target_link_libraries(test_support PUBLIC aurilon_core GTest::gtest GTest::gmock OpenSSL::SSL)
target_compile_definitions(test_support PUBLIC
    AURILON_HOME="${AURILON_HOME}" AURILON_SOURCE="${CMAKE_SOURCE_DIR}")
target_compile_options(test_support PUBLIC -O0)  # optimising the tests themselves takes longer than running them
precompile_headers(test_support <gtest/gtest.h> <gmock/gmock.h> src/foundation/irrlicht.h)
add_custom_target(tests)

# Once in some hundred windows the thread sanitizer itself crashes, when Mesa ends a thread that still unlocks a mutex.
if(AURILON_SANITIZE STREQUAL "thread")
    set(crash_of_mesa SKIP_REGULAR_EXPRESSION
        "__tsan::[^=]* __interceptor_pthread_mutex_unlock [^#]*#[0-9] <null> <null> .(swrast_dri|libgallium)")
endif()

file(GLOB folders CONFIGURE_DEPENDS ${SOURCE_PATTERN}/tests/*)
foreach(folder ${folders})
    get_filename_component(name ${folder} NAME)
    if(NOT IS_DIRECTORY ${folder} OR name STREQUAL "support")
        continue()
    endif()
    if(AURILON_SANITIZE STREQUAL "thread")
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${SOURCE_PATTERN}/tests/${name}/*Threads.cpp)
    else()
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${SOURCE_PATTERN}/tests/${name}/*.cpp)
    endif()
    if(sources)
        add_executable(${name}_tests ${sources})
        target_link_libraries(${name}_tests PRIVATE test_support)
        compile_folders_as_units(${name}_tests)
        if(AURILON_UNITY)  # g++ takes the files of a unit for headers
            target_compile_options(${name}_tests PRIVATE -Wno-subobject-linkage)
        endif()
        target_precompile_headers(${name}_tests REUSE_FROM test_support)
        add_dependencies(tests ${name}_tests)
        gtest_discover_tests(${name}_tests DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
            PROPERTIES TIMEOUT 300 ${crash_of_mesa})
    endif()
endforeach()

if(TARGET weather_tests)
    target_include_directories(weather_tests PRIVATE ${CMAKE_SOURCE_DIR})
endif()

# These replace operator new to count its calls.
if(TARGET allocations_tests)
    target_sources(allocations_tests PRIVATE
        ${CMAKE_SOURCE_DIR}/bench/support.cpp ${CMAKE_SOURCE_DIR}/bench/SampleFlight.cpp)
    target_include_directories(allocations_tests PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(allocations_tests PRIVATE sample_flight)
    add_dependencies(allocations_tests prepareHome aurilon)
endif()

# The hot paths of each layer. Built with the tests, timed by hand: build/dev/bench
if(NOT AURILON_SANITIZE STREQUAL "thread")
    find_package(benchmark REQUIRED)
    find_library(INIH_LIBRARY inih REQUIRED)  # to compare with
    file(GLOB bench_sources CONFIGURE_DEPENDS ${SOURCE_PATTERN}/bench/*.cpp)
    add_executable(bench ${bench_sources} ${CMAKE_SOURCE_DIR}/tests/support/resizeWindow.cpp)
    target_include_directories(bench PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(bench PRIVATE sample_flight ${INIH_LIBRARY} benchmark::benchmark)
    target_compile_definitions(bench PRIVATE
        AURILON_HOME="${AURILON_HOME}" AURILON_SOURCE="${CMAKE_SOURCE_DIR}")
    add_dependencies(bench prepareHome aurilon media)
endif()
