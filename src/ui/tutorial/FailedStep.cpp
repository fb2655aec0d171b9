#include "ui/tutorial/FailedStep.h"

#include "text/common.h"
#include "text/initialize.h"
#include "text/misc_menu.h"
#include "ui/popup/Popup.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/RZNormalScene.h"

void offerStepAgain(RZNormalScene& screen, ASYNC_RESULT result, std::function<void()> again) {
    if (readNewsFirst(screen, result)) {
        again();
        return;
    }
    screen.popups().show(
        {.rows = {rzresource::common::UNEXPECTED_ERROR_MSG},
         .buttons = {
             {rzresource::misc_menu::GOTO_TITLE, [&screen] { screen.goToTitle(); }},
             {.label = rzresource::initialize::RETRY, .then = std::move(again), .isBack = true}}});
}
