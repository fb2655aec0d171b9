# The Java classes that call and are called by this library, and the headers of their native
# methods: a signature that differs from the Java side's does not compile.

file(GLOB_RECURSE java_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/phone/java/*.java)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${java_sources})
set(KORVEL_JAVA_CLASSES ${CMAKE_BINARY_DIR}/java)

set(native_headers)
foreach(source ${java_sources})
  file(STRINGS ${source} natives REGEX " native .*\\(")
  if(natives)
    file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR}/phone/java ${source})
    string(REPLACE "/" "_" name ${name})
    string(REPLACE ".java" ".h" name ${name})
    list(APPEND native_headers ${KORVEL_GENERATED_DIR}/jni/${name})
  endif()
endforeach()

add_custom_command(
  OUTPUT ${native_headers}
  COMMAND ${CMAKE_COMMAND} -E rm -rf ${KORVEL_JAVA_CLASSES}
  COMMAND ${JAVA_HOME}/bin/javac -encoding UTF-8 -Xlint:all -Werror
          -h ${KORVEL_GENERATED_DIR}/jni -d ${KORVEL_JAVA_CLASSES} ${java_sources}
  DEPENDS ${java_sources}
  COMMENT "Compiling the Java side"
  VERBATIM)
list(APPEND KORVEL_GENERATED ${native_headers})
