# One precompiled header of standard headers for the library, one that adds GoogleTest for tests.
# It holds nothing of ours, so an edit never rebuilds the world.

function(korvel_precompile target)
  target_precompile_headers(${target} PRIVATE ${ARGN})
  # ccache takes this sum for the header's contents; it changes with the list of headers only.
  string(SHA256 sum "${ARGN} ${CMAKE_CXX_COMPILER_VERSION}")
  file(WRITE ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum ${sum})
endfunction()

set(KORVEL_STANDARD_HEADERS
    <algorithm> <array> <atomic> <chrono> <cmath> <cstdint> <cstdio> <cstdlib> <cstring> <deque>
    <functional> <initializer_list> <limits> <map> <memory> <mutex> <optional> <random> <ranges>
    <semaphore> <set> <span> <string> <string_view> <thread> <tuple> <type_traits> <unordered_map>
    <unordered_set> <utility> <variant> <vector>)
