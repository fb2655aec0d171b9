/*
 * Chooses from the shared count of failures how a step begins: at once, after a pause, or when the
 * player taps the button of a question. It only reads the count; the callers report failures and
 * successes themselves.
 */
#include "app/boot/BootRetry.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "text/initialize.h"
#include "ui/animation/After.h"
#include "ui/download/FreeSpace.h"
#include "ui/popup/Popup.h"

namespace {

constexpr int kSilentFailures = 2;
constexpr float kFirstPause = 1;

}  // namespace

void BootRetry::start(AttentionCommunicationLayer* overlay, std::function<void()> step) {
    start(
        *overlay, [overlay](const Popup& question) { overlay->showNotice(question); },
        std::move(step));
}

void BootRetry::start(engine::Node& screen, const std::function<void(const Popup&)>& show,
                      std::function<void()> step) {
    if (s_failures == 0) {
        step();
        return;
    }
    if (s_failures <= kSilentFailures) {
        // One failure gives 1 << 0, a pause of 1 second; two give 1 << 1, so 2 seconds. The count
        // can't be 0 here, which would make the shift negative and undefined.
        const float pause = kFirstPause * static_cast<float>(1 << (s_failures - 1));
        after(&screen, pause, std::move(step));
        return;
    }
    // On a full disk a better connection wouldn't help.
    show({.rows = {PopupRow::boxed(
              FreeSpace::isLow() ? FreeSpace::text()
                                 : rzresource::initialize::RETRY_UNDER_GOOD_NETWORK_CONDITION)},
          .buttons = {{rzresource::initialize::RETRY, std::move(step)}}});
}
