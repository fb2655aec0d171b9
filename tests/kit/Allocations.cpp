/*
 * Counts allocations through the hooks of the address sanitizer. The flag and the counter belong
 * to each thread, so what other threads allocate during the steps is left out.
 */
#include "tests/kit/Allocations.h"

#include <cstddef>

#ifdef __SANITIZE_ADDRESS__

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, size_t),
                                                         void (*)(const volatile void*));

namespace {

thread_local bool isCounting = false;
thread_local int allocations = 0;

}  // namespace

int countAllocations(const std::function<void()>& steps) {
    // Static, so the hooks are installed once however often this is called.
    static const int isInstalled = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, size_t) { allocations += isCounting; },
        [](const volatile void*) {});
    allocations = 0;
    isCounting = isInstalled != 0;
    steps();
    isCounting = false;
    return allocations;
}

#else

int countAllocations(const std::function<void()>& steps) {
    steps();
    return 0;
}

#endif
