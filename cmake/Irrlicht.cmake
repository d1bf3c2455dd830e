# Irrlicht's irrXML.h names constructors in a way that C++20 forbids, so the build makes a corrected copy.
find_path(IRRLICHT_INCLUDE irrXML.h PATH_SUFFIXES irrlicht REQUIRED)
find_library(IRRLICHT_LIBRARY Irrlicht REQUIRED)
find_package(OpenGL REQUIRED COMPONENTS OpenGL GLX)
find_package(X11 REQUIRED)

file(READ ${IRRLICHT_INCLUDE}/irrXML.h text)
string(REPLACE "xmlChar<T>(" "xmlChar(" text "${text}")
file(WRITE ${CMAKE_BINARY_DIR}/irr/irrXML_cxx20.h.new "${text}")
file(COPY_FILE ${CMAKE_BINARY_DIR}/irr/irrXML_cxx20.h.new ${CMAKE_BINARY_DIR}/irr/irrXML_cxx20.h ONLY_IF_DIFFERENT)

add_library(irrlicht INTERFACE)
target_include_directories(irrlicht SYSTEM INTERFACE ${CMAKE_BINARY_DIR}/irr ${IRRLICHT_INCLUDE})
target_link_libraries(irrlicht INTERFACE ${IRRLICHT_LIBRARY} OpenGL::GL X11::X11)
