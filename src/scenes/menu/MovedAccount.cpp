/*
 * Finishes the move of an account: Yes unbinds the sounds and boots anew, any other answer shows
 * an error notice and then goes to the title.
 */
#include "scenes/menu/MovedAccount.h"

#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/RZNormalScene.h"

void MovedAccount::beginAnew(RZNormalScene& screen, MoveAnswer answer) {
    if (answer == MoveAnswer::Yes) {
        SoundManager::unbindAllWithBlock();
        screen.topScene(BootEntry::create(BootEntry::LAUNCH_AFTER_MIGRATION));
    } else {
        screen.popups().showNotice(rzresource::common::UNEXPECTED_ERROR_MSG,
                                   [&screen] { screen.goToTitle(); });
    }
}
