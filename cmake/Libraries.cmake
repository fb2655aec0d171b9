# The installed libraries that the system calls; packages.txt names their packages.

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

# The Java headers and machine: version 17, also where a newer Java is the default.
file(GLOB javas /usr/lib/jvm/java-17-openjdk-*)
if(javas)
  list(GET javas 0 JAVA_HOME)
  set(ENV{JAVA_HOME} ${JAVA_HOME})
endif()
find_package(JNI REQUIRED COMPONENTS JVM)

add_library(korvel_libraries INTERFACE)
foreach(name sqlite3 yajl libcurl openssl zlib vorbisfile libpng libjpeg libtiff-4 freetype2 glesv2
             sdl2)
  string(MAKE_C_IDENTIFIER ${name} id)
  pkg_check_modules(${id} REQUIRED IMPORTED_TARGET ${name})
  target_link_libraries(korvel_libraries INTERFACE PkgConfig::${id})
endforeach()
target_include_directories(korvel_libraries SYSTEM INTERFACE
                           ${JNI_INCLUDE_DIRS} /usr/include/jxrlib)
target_link_libraries(korvel_libraries INTERFACE leveldb jxrglue jpegxr Threads::Threads)
target_compile_definitions(korvel_libraries INTERFACE MSGPACK_NO_BOOST)
