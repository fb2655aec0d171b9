/*
 * Remembers when the toast was last shown and ignores calls that come too soon after it. Ignored
 * calls leave that time alone, so repeated presses don't prolong the pause.
 */
#include "ui/scene/BackKeyNotAvailableToastDisplay.h"

#include "framework/core/Clock.h"
#include "framework/platform/WNToast.h"
#include "text/common.h"

namespace {

constexpr int64_t kPauseMs = 2000;

}  // namespace

BackKeyNotAvailableToastDisplay* BackKeyNotAvailableToastDisplay::getInstance() {
    static BackKeyNotAvailableToastDisplay display;
    return &display;
}

void BackKeyNotAvailableToastDisplay::show() {
    const int64_t now = Clock::monotonicMilliseconds();
    // Shown at 1000, it is skipped at 2999 and shown again at 3000.
    if (m_lastShown && now - *m_lastShown < kPauseMs) {
        return;
    }
    m_lastShown = now;
    lussetApp::ui::WNToast::showMessage(rzresource::common::BACK_KEY_NOT_AVAILABLE_TOAST.get());
}
