/*
 * Two popups for a battle with a partner: one for when he seems lost, one for skipping a turn.
 * Both pass the player's choice to answer(), and their tick() closes them once the question no
 * longer matters.
 */
#include "battle/partner/PartnerMenus.h"

#include "battle/actors/Battle.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/menus/BattlePopups.h"
#include "battle/partner/PartnerHub.h"
#include "text/quest.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {

PartnerLostMenu::PartnerLostMenu(BattleRun& run, bool mayWait)
    : BattleMenu(run, rzresource::quest::MENU_RETIRE),
      m_mayWait(mayWait),
      m_signsOfLife(run.partner->signsOfLife()) {
    slideIn(createPartnerLostPopup(
        mayWait, [this] { leave(); }, [this] { goBack(); }));
}

void PartnerLostMenu::tick() {
    // Any change since the menu opened counts as a sign of life. An answer already given stands,
    // so the wait isn't resumed on top of it.
    if (m_mayWait && !hasAnswered() && m_run.partner->signsOfLife() != m_signsOfLife) {
        end();
        states::goOnWaiting(m_run);
    }
}

void PartnerLostMenu::leave() {
    answer([this] { m_run.logic->abandon(BattleEnd::PartnerGone); });
}

void PartnerLostMenu::goBack() {
    if (m_mayWait) {
        answer([&run = m_run] { states::goOnWaiting(run); });
    } else {
        // When waiting is no longer offered, going back means leaving too.
        leave();
    }
}

TurnSkipMenu::TurnSkipMenu(BattleRun& run) : BattleMenu(run) {
    const auto skip = [&run] {
        // The hub refuses while a turn is being sent or a request runs; the state then stays as it
        // is.
        if (run.partner->skipTurn()) {
            run.logic->enter(DirectorState::CoopTurnStart);
        }
    };
    slideIn(createTurnSkipPopup(
        *run.battle, [this, skip] { answer(skip); }, [this] { goBack(); }));
}

void TurnSkipMenu::tick() {
    if (m_run.logic->state() != DirectorState::PlayerTurn) {
        end();
    } else {
        BattleMenu::tick();
    }
}

void TurnSkipMenu::goBack() {
    answer({});
}

}  // namespace Quest
