/*
 * Passes a short message on to Java with its place and duration, and ignores any answer.
 */
#include "framework/platform/WNToast.h"

#include "engine/JavaClass.h"

namespace lussetApp::ui {

namespace {

const engine::JavaClass g_manager(JAVA_PACKAGE "WNToastManager");

}  // namespace

void WNToast::showMessage(const char* text, int anchor, int showTime) {
    g_manager.call("showMessage", text, anchor, showTime);
}

}  // namespace lussetApp::ui
