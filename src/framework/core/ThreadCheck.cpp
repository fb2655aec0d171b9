/*
 * The static is set by the first call, so the main thread has to make one before any other thread
 * does.
 */
#include "framework/core/ThreadCheck.h"

#include <cstdlib>
#include <thread>

#include "framework/core/Log.h"

namespace lussetBase::Threading {

#ifndef NDEBUG
void expectMainThread() {
    static const std::thread::id mainThread = std::this_thread::get_id();
    if (std::this_thread::get_id() != mainThread) {
        logMessage(LogLevel::Error, "Thread", "%s", "this is for the main thread alone");
        std::abort();
    }
}
#endif

}  // namespace lussetBase::Threading
