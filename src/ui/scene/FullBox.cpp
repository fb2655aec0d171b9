/*
 * Weighs the player's characters against a rule for his box, and lets him go on, asks him, or
 * replaces the screen by the one where he makes room.
 */
#include "ui/scene/FullBox.h"

#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/widgets/RZPopupWindow.h"

RZSceneBase* createFullBox(const FullBox& full) {
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    return full.rule.allows(user) ? nullptr : ScreenEntries::fullBox.create(full);
}

bool leaveForRoom(RZNormalScene& screen, const FullBox& full) {
    RZSceneBase* const next = createFullBox(full);
    if (next) {
        screen.replaceScene(next);
    }
    return next;
}

// Three outcomes, tried in this order: BoxRules::anything allows him and go runs at once;
// full.rule forbids him and the screen is replaced; in between, a popup asks, and go is tied to
// its yes.
void whenBoxAllows(RZNormalScene& screen, const RoomQuestion& question, const FullBox& full,
                   const std::function<void()>& go) {
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    if (BoxRules::anything.allows(user)) {
        go();
    } else if (!leaveForRoom(screen, full)) {
        screen.popups().show(
            {.title = question.title,
             .rows = {16, lines({formatText(question.over, user.getOverCapacity()),
                                 formatText(question.most,
                                            user.getAllowableMaxCharacterNumUpperLimit())})},
             .buttons = {Popup::yes(go), Popup::no()}});
    }
}
