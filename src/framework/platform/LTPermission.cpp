/*
 * Asks Java about permissions of the system and brings the answers to one listener on the main
 * thread. The three questions go through ask, and their answers return later through the native
 * functions at the end. An answer doesn't say which index it belongs to, so the listener should
 * have only one question open at a time.
 */
#include "framework/platform/LTPermission.h"

#include "engine/JavaClass.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_LTPermissionHelper.h"

namespace lussetBase::Device {

namespace {

const engine::JavaClass g_permission(JAVA_PACKAGE "LTPermissionHelper");

// The weak pointer is read when the task runs, so a listener that has been destroyed by then is
// skipped and the answer is lost.
void tellListener(std::function<void(LTPermissionListener&)> call) {
    postToMainThread([call = std::move(call)] {
        if (LTPermissionListener* const listener = LTPermission::getInstance()->listener.get()) {
            call(*listener);
        }
    });
}

}  // namespace

LTPermission* LTPermission::getInstance() {
    static LTPermission permission;
    return &permission;
}

void LTPermission::checkPermission(int index) {
    ask("checkPermission", index);
}

void LTPermission::shouldShowRequestPermissionRationale(int index) {
    ask("shouldShowRequestPermissionRationale", index);
}

void LTPermission::requestPermission(int index) {
    ask("requestPermission", index);
}

bool LTPermission::isNeedCheckNotificationPermission() const {
    // If Java gives no answer, this says that no check is needed.
    return g_permission.call<bool>("isNeedCheckNotificationPermission").value_or(false);
}

void LTPermission::ask(const char* question, int index) {
    // If the call can't be made, the listener hears resultCheckPermission(0), which means granted,
    // whichever of the three questions was asked. A listener that waits for another answer must
    // accept this one too.
    if (!g_permission.call(question, index)) {
        tellListener([](LTPermissionListener& listener) { listener.resultCheckPermission(0); });
    }
}

}  // namespace lussetBase::Device

using namespace lussetBase::Device;

void Java_jp_co_wenara_lusset_lib_LTPermissionHelper_nativeCheckPermission(JNIEnv*, jclass,
                                                                           jint result) {
    tellListener([=](LTPermissionListener& listener) { listener.resultCheckPermission(result); });
}

void Java_jp_co_wenara_lusset_lib_LTPermissionHelper_nativeShouldShowRequestPermissionRationale(
    JNIEnv*, jclass, jboolean shouldShow) {
    tellListener([=](LTPermissionListener& listener) {
        listener.resultShouldShowRequestPermissionRationale(shouldShow);
    });
}

void Java_jp_co_wenara_lusset_lib_LTPermissionHelper_nativePermissionResult(JNIEnv*, jclass,
                                                                            jboolean isGranted) {
    tellListener(
        [=](LTPermissionListener& listener) { listener.resultRequestPermission(isGranted); });
}
