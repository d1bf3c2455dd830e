# Lays out the files that the program reads from its home folder.
configure_file(${CMAKE_SOURCE_DIR}/media/desktopConfig.ini ${AURILON_HOME}/desktopConfig.ini COPYONLY)
