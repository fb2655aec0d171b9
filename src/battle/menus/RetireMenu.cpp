/*
 * Asks whether to give the battle up. A no leads back to the pause menu, and a yes abandons the
 * battle, unless it has been won by then.
 */
#include "battle/menus/RetireMenu.h"

#include "battle/actors/Battle.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/BattlePopups.h"
#include "battle/menus/PauseMenu.h"
#include "battle/partner/PartnerHub.h"
#include "text/quest.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {

RetireMenu::RetireMenu(BattleRun& run) : BattleMenu(run, rzresource::quest::MENU_RETIRE) {
    slideIn(createRetirePopup(
        *run.battle, [this] { retire(); }, [this] { goBack(); }));
}

void RetireMenu::goBack() {
    openNext<PauseMenu>();
}

void RetireMenu::retire() {
    answer([this] {
        // The partner may have won the battle meanwhile.
        const bool isWon = (m_run.battle->isLastWave() && areEnemiesBeaten(m_run)) ||
                           (m_run.partner && m_run.partner->bringsVictory());
        // A battle that is already won gets no GivenUp end here, so that a late yes can't take the
        // victory away.
        if (!isWon) {
            m_run.logic->abandon(BattleEnd::GivenUp);
        }
    });
}

}  // namespace Quest
