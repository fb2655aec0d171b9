/*
 * Runs one background task at a time through a Java helper. start() registers the task under a
 * fresh name and gives Java only that name; the callbacks look the task up by it, so a late call
 * for an earlier task finds nothing. The finish callback frees the place and posts a last call to
 * the main thread. The task isn't owned here, so it must live until that last call is over.
 */
#include "framework/platform/WNBackgroundTask.h"

#include <mutex>

#include "engine/JavaClass.h"
#include "framework/core/LT_UUID.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_WNBackgroundTaskHelper.h"

namespace lussetApp::platform {

namespace {

const engine::JavaClass g_backgroundTask(JAVA_PACKAGE "WNBackgroundTaskHelper");

// The task under way and the name by which Java calls it.
std::mutex g_mutex;
WNBackgroundTaskInterface* g_task = nullptr;
std::string g_name;

WNBackgroundTaskInterface* findTask(const std::string& name) {
    const std::lock_guard lock(g_mutex);
    // The name outlasts its task, but g_task is null by then.
    return name == g_name ? g_task : nullptr;
}

}  // namespace

WNBackgroundTask* WNBackgroundTask::getInstance() {
    static WNBackgroundTask task;
    return &task;
}

bool WNBackgroundTask::start(WNBackgroundTaskInterface* task) {
    std::string name;
    {
        const std::lock_guard lock(g_mutex);
        if (!task || g_task) {
            return false;
        }
        // Java may call back before its start() returns.
        g_task = task;
        g_name = name = lussetBase::Data::LT_UUID::create().toGuidString();
    }
    // Called without the lock, since a callback that comes during the call takes it in findTask().
    if (g_backgroundTask.call<bool>("initialize").value_or(false) &&
        g_backgroundTask.call<bool>("start", name).value_or(false)) {
        return true;
    }
    const std::lock_guard lock(g_mutex);
    // Frees the place, so that a later start() isn't refused.
    g_task = nullptr;
    return false;
}

}  // namespace lussetApp::platform

using namespace lussetApp::platform;

void Java_jp_co_wenara_lusset_lib_WNBackgroundTaskHelper_nativeCallbackFuncForTask(JNIEnv* env,
                                                                                   jclass,
                                                                                   jstring name) {
    if (WNBackgroundTaskInterface* const task = findTask(fromJavaText(env, name))) {
        task->backgroundTaskRun(WNBackgroundTask::getInstance());
    }
}

void Java_jp_co_wenara_lusset_lib_WNBackgroundTaskHelper_nativeCallbackFuncForFinish(JNIEnv* env,
                                                                                     jclass,
                                                                                     jstring name) {
    WNBackgroundTaskInterface* const task = findTask(fromJavaText(env, name));
    if (!task) {
        return;
    }
    // The task still holds its place here, so a start() from within this call is refused. The lock
    // is not held, or that start() would block.
    task->backgroundTaskFinished(WNBackgroundTask::getInstance());
    {
        const std::lock_guard lock(g_mutex);
        g_task = nullptr;
    }
    postToMainThread(
        [task] { task->backgroundTaskFinishedOnGLThread(WNBackgroundTask::getInstance()); });
}
