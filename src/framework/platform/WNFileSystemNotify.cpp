/*
 * Ties objects that watch a path to Java's notices. An accepted path goes into a map from path to
 * watcher, and release() takes it out, from the destructor too. Java's callback posts the path as
 * text to the main thread and looks it up there, so a notice that arrives after release() finds no
 * watcher and is dropped.
 */
#include "framework/platform/WNFileSystemNotify.h"

#include <map>

#include "engine/JavaClass.h"
#include "framework/core/Directory.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_WNFileSystemNotifyHelper.h"

namespace lussetApp::platform {

namespace {

const engine::JavaClass g_fileSystem(JAVA_PACKAGE "WNFileSystemNotifyHelper");

// Only used on the main thread.
std::map<std::string, WNFileSystemNotify*>& watchers() {
    static std::map<std::string, WNFileSystemNotify*> watchers;
    return watchers;
}

}  // namespace

WNFileSystemNotify::~WNFileSystemNotify() {
    release();
}

bool WNFileSystemNotify::setPath(const char* path) {
    const auto* const directory = lussetBase::IO::Directory::getIMP();
    const std::string documents = directory->getDocumentsPath();
    // The slash keeps neighbours out: with /data/docs as the folder, /data/docs/a passes and
    // /data/docs2/a doesn't.
    const bool isInside =
        path && (path == documents || std::string_view(path).starts_with(documents + "/"));
    if (!isInside || !directory->exists(path) || watchers().contains(path)) {
        return false;
    }
    // A path refused above leaves the old watch alone; from here on it is given up, even if Java
    // refuses the new one.
    release();
    if (!g_fileSystem.call<bool>("initialize").value_or(false) ||
        !g_fileSystem.call<bool>("setPath", path).value_or(false)) {
        return false;
    }
    m_path = path;
    watchers()[m_path] = this;
    return true;
}

void WNFileSystemNotify::release() {
    if (!m_path.empty()) {
        g_fileSystem.call("unsetPath", m_path);
        watchers().erase(m_path);
        m_path.clear();
    }
}

void WNFileSystemNotify::notify(const std::string& path) {
    const auto found = watchers().find(path);
    if (found != watchers().end() && found->second->m_listener) {
        found->second->m_listener->fileSystemChanged(WNFileSystemNotifyEventListener::kChanged);
    }
}

}  // namespace lussetApp::platform

void Java_jp_co_wenara_lusset_lib_WNFileSystemNotifyHelper_nativeCallbackFuncForReceiveNotify(
    JNIEnv* env, jclass, jstring event, jstring path) {
    if (fromJavaText(env, event) == "NOTIFY_UPDATE") {
        postToMainThread([path = fromJavaText(env, path)] {
            lussetApp::platform::WNFileSystemNotify::notify(path);
        });
    }
}
