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

add_compile_options(
  -fPIC -fno-semantic-interposition -Wall -Wextra -Werror -Wno-unused-parameter
  -Wno-missing-field-initializers -Wnon-virtual-dtor -Woverloaded-virtual -Wno-psabi)
add_link_options(-fuse-ld=mold -Wl,--as-needed)
if(KORVEL_SANITIZE)
  add_compile_options(-fsanitize=${KORVEL_SANITIZE} -fno-omit-frame-pointer
                      -fno-sanitize-recover=undefined)
  # The checks of the sanitizers make GCC see paths that cannot be taken.
  add_compile_options(-Wno-maybe-uninitialized -Wno-stringop-overflow -Wno-stringop-overread
                      -Wno-array-bounds)
  add_link_options(-fsanitize=${KORVEL_SANITIZE})
else()
  # GCC 12 sees overruns in joined texts where there are none.
  add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow
                      -Wno-stringop-overread)
endif()
