/*
 * Carries a function and its argument to the main thread through Java's handler: both travel as
 * 64-bit integers and come back in the native callback at the end, which calls the one with the
 * other. postToMainThread() builds on this with a closure on the heap, which runWork() frees.
 * Where there is no Java environment, work goes into a queue under a mutex instead, and
 * runPostedWork() empties that.
 */
#include "framework/platform/MainThread.h"

#include <deque>
#include <mutex>

#include "engine/JavaClass.h"
#include "framework/core/Log.h"
#include "jni/jp_co_wenara_lusset_lib_LTHandler.h"

namespace {

using Work = std::function<void()>;

const engine::JavaClass g_handler(JAVA_PACKAGE "LTHandlerDispatcherNotify");

std::mutex g_mutex;
std::deque<Work> g_withoutJava;
void (*g_guard)(const Work& work) = nullptr;

void runWork(void* argument) {
    // Takes over the closure that postToMainThread() allocated, so it is freed even if the work
    // throws.
    const std::unique_ptr<Work> work(static_cast<Work*>(argument));
    g_guard ? g_guard(*work) : (*work)();
}

}  // namespace

void handlerPost(void (*function)(void*), void* argument, int count) {
    if (!engine::JniHelper::environment()) {
        const std::lock_guard lock(g_mutex);
        g_withoutJava.push_back([=] { function(argument); });
    } else if (!g_handler.call("handlerPost", reinterpret_cast<int64_t>(function),
                               reinterpret_cast<int64_t>(argument), count)) {
        logMessage(LogLevel::Error, "MainThread", "Java refuses work for the main thread");
    }
}

void postToMainThread(Work work) {
    handlerPost(runWork, new Work(std::move(work)), 1);
}

void guardPostedWork(void (*guard)(const std::function<void()>& work)) {
    g_guard = guard;
}

void attachThread() {
    engine::JniHelper::environment();
}

void detachThread() {
    engine::JniHelper::detachThread();
}

void runPostedWork() {
    std::deque<Work> posted;
    {
        // Swapped out under the lock but run without it: work that posts again would otherwise
        // lock the mutex a second time. What it posts waits for the next call.
        const std::lock_guard lock(g_mutex);
        posted.swap(g_withoutJava);
    }
    for (const Work& work : posted) {
        work();
    }
}

void Java_jp_co_wenara_lusset_lib_LTHandler_nativeCallbackFuncForHandlerPost(JNIEnv*, jclass,
                                                                             jlong function,
                                                                             jlong argument) {
    reinterpret_cast<void (*)(void*)>(function)(reinterpret_cast<void*>(argument));
}
