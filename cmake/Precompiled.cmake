# One precompiled header of standard headers for the library, one that adds GoogleTest for tests.
# It holds nothing of ours, so an edit never rebuilds the world.

function(korvel_precompile target)
  target_precompile_headers(${target} PRIVATE ${ARGN})
  # ccache takes this sum for the header's contents; it changes with the list of headers only.
  string(SHA256 sum "${ARGN} ${CMAKE_CXX_COMPILER_VERSION}")
  file(WRITE ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum ${sum})
endfunction()

# Compiles up to a dozen sources of one folder together, since reading headers takes most of their
# time. Sources that give one short name to different things (namespace text = …) stay apart;
# tools/build lists their lines anew, so that CMake sorts the sources again when one has changed.
option(KORVEL_JOIN "Compile the sources of a folder together" OFF)
file(STRINGS ${CMAKE_SOURCE_DIR}/cmake/own-names own_names)
list(JOIN own_names "|" KORVEL_OWN_NAMES)
if(KORVEL_JOIN)
  file(APPEND ${CMAKE_BINARY_DIR}/own-names "")
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_BINARY_DIR}/own-names)
endif()

function(korvel_join target)
  if(NOT KORVEL_JOIN)
    return()
  endif()
  get_target_property(sources ${target} SOURCES)
  list(FILTER sources INCLUDE REGEX "\\.cpp$")
  foreach(source ${sources})
    file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${source})
    cmake_path(GET folder PARENT_PATH folder)
    set(names)
    if(EXISTS ${source})
      file(STRINGS ${source} names REGEX "${KORVEL_OWN_NAMES}")
    endif()
    string(MD5 group "${folder} ${names}")
    math(EXPR joined_${group} "0${joined_${group}} + 1")
    math(EXPR dozen "(${joined_${group}} - 1) / 12")
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group}_${dozen})
  endforeach()
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
  # It takes joined sources for headers.
  target_compile_options(${target} PRIVATE -Wno-subobject-linkage)
endfunction()

set(KORVEL_STANDARD_HEADERS
    <algorithm> <array> <atomic> <chrono> <cmath> <cstdint> <cstdio> <cstdlib> <cstring> <deque>
    <functional> <initializer_list> <limits> <map> <memory> <mutex> <optional> <random> <ranges>
    <semaphore> <set> <span> <string> <string_view> <thread> <tuple> <type_traits> <unordered_map>
    <unordered_set> <utility> <variant> <vector>)
