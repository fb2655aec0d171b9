/*
 * Decides how a lesson goes on after a failed request: straight to the step again, or by way of a
 * popup with a choice.
 */
#include "ui/tutorial/FailedStep.h"

#include "text/common.h"
#include "text/initialize.h"
#include "text/misc_menu.h"
#include "ui/popup/Popup.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/RZNormalScene.h"

void offerStepAgain(RZNormalScene& screen, ASYNC_RESULT result, std::function<void()> again) {
    // When this returns true no popup is shown, and the step starts again at once.
    if (readNewsFirst(screen, result)) {
        again();
        return;
    }
    // The server may have said what is wrong.
    screen.popups().show(
        {.title = rzresource::common::ERROR_STR,
         .buttons = {
             {rzresource::misc_menu::GOTO_TITLE, [&screen] { screen.goToTitle(); }},
             {.label = rzresource::initialize::RETRY, .then = std::move(again), .isBack = true}}});
}
