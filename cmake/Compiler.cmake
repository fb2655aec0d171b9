# Compiler launcher, flags and sanitizers, the same for every target so that they can share one
# precompiled header.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)

# Objects are found again across work trees and fresh clones: paths below the source root are
# hashed as relative ones, and the precompiled header by a sum of its text (see Precompiled.cmake).
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1 ${CCACHE})
endif()

set(KORVEL_SANITIZE "" CACHE STRING "Sanitizers to build with, as -fsanitize takes them")

# Every build has the same warnings. GCC 12 sees unset values and overruns where there are none. Fights
# come out the same on all machines only if none of them joins two steps to one rounding.
add_compile_options(
  -fPIC -fno-semantic-interposition -ffp-contract=off -Wall -Wextra -Wno-unused-parameter
  -Wno-missing-field-initializers -Wnon-virtual-dtor -Woverloaded-virtual -Wno-psabi
  -Wno-maybe-uninitialized -Wno-array-bounds -Wno-restrict -Wno-stringop-overflow
  -Wno-stringop-overread)
add_link_options(-fuse-ld=mold -Wl,--as-needed)
if(KORVEL_SANITIZE)
  add_compile_options(-fsanitize=${KORVEL_SANITIZE} -fno-omit-frame-pointer
                      -fno-sanitize-recover=undefined)
  add_link_options(-fsanitize=${KORVEL_SANITIZE})
endif()
