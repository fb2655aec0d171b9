/*
 * Builds a popup whose single row joins two texts, the number of stamina recovery items and that
 * of raid level-ups, each counted when it is made, with one button to close it.
 */
#include "ui/raid/RaidItemsPopup.h"

#include "data/user/HeldTickets.h"
#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"

Popup createRaidItemsPopup() {
    using namespace rzresource::common;
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    return {.rows = {formatText(VINCLA_BATTLE_RECOVERYITEM.get(),
                                user.getVinclaStaminaRecoveryItemNum()) +
                     formatText(VINCLA_BATTLE_RECOVERYITEM_APPEND.get(),
                                static_cast<int>(HeldTickets::raidLevelUps().count()))},
            .buttons = {Popup::close()}};
}
