#include "battle/actors/Battle.h"
#include "battle/effects/TotalDamage.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/PartnerMenus.h"
#include "battle/partner/TurnChange.h"
#include "battle/rules/LaterEffects.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"

namespace Quest::states {
namespace {

using Who = TurnKeeper::Who;

// The partner's turn is looked for every so many ticks.
constexpr int kTicksBetweenLooks = 10;

bool mayTakeTurn(const BattleRun& run) {
    return !run.waits->any({Wait::Skill, Wait::Scroll, Wait::Change});
}

void takeTurn(BattleRun& run) {
    PartnerHub& hub = *run.partner;
    // The partner has seen the battle up to here, and also how he has won the wave.
    hub.recorder().begin();
    if (areEnemiesBeaten(run)) {
        // The partner's crew runs on to the next wave.
        run.battle->isLastWave() ? hub.replay().end() : hub.replay().clear();
        // The wave is over here as it is for the partner.
        ++run.battle->progress.battleTurns;
        ++run.battle->progress.turnsSinceContinue;
        run.logic->enter(DirectorState::PlayerTurn);
        // The next wave's enemies may strike as they come.
        if (!run.battle->isLastWave() && hub.takesGifts()) {
            run.logic->interrupt(DirectorState::CoopSkillEffect);
        }
        return;
    }
    hub.replay().end();
    run.elements->add<TurnChange>(true);
    run.logic->enter(hub.turns().hasPartnerSkipped() ? DirectorState::CoopPlayerTurnStart
                                                     : DirectorState::PlayerTurnStart);
    if (hub.takesGifts()) {
        run.logic->interrupt(DirectorState::CoopSkillEffect);
    }
    if (run.battle->quest.multiBattleData.heldWave > 0) {
        run.logic->interrupt(DirectorState::CoopAutoActivate);
    }
}

// The partner may be lost also while something plays on and on here.
void watchClocks(BattleRun& run) {
    PartnerHub& hub = *run.partner;
    if (hub.isRequesting()) {
        return;
    }
    if (hub.clocks().isPartnerLost()) {
        run.logic->enter(DirectorState::CoopPartnerRetire);
    } else if (hub.clocks().isAlertDue()) {
        hub.noteAlert();
    }
}

}  // namespace

bool waitForServer(BattleRun& run) {
    return !run.partner || !run.partner->isAsking();
}

bool startCoopTurn(BattleRun& run) {
    PartnerHub& hub = *run.partner;
    if (hub.hasPartnerLeft() && hub.turns().isTurnOf(Who::Unknown)) {
        // The room was gone before the battle could be resumed. One that was won needs no partner.
        const bool isWon = run.battle->isLastWave() && areEnemiesBeaten(run);
        run.logic->enter(isWon ? DirectorState::PlayerTurn : DirectorState::CoopPartnerRetire);
        return false;
    }
    if (loseIfFallen(run, GameOverReason::AtTurnStart) || hub.isAsking() ||
        hub.turns().isTurnOf(Who::Unknown) || hub.isTelling()) {
        return false;
    }
    hub.handOver();
    if (hub.turns().isTurnOf(Who::Partner)) {
        // A resumed battle may be over as soon as its last turn is loaded.
        if (!hub.isLoading()) {
            run.elements->add<TurnChange>(false);
        }
        hub.replay().begin();
    }
    hub.startClock();
    return true;
}

bool watchPartner(BattleRun& run) {
    PartnerHub& hub = *run.partner;
    hub.replay().tick();
    if (run.logic->ticksInState() % kTicksBetweenLooks != 0) {
        return false;
    }
    if (!mayTakeTurn(run)) {
        watchClocks(run);
        return false;
    }
    hub.loadTurn();
    if (hub.isLoading()) {
        return false;
    }
    if (run.battle->field.status.teamHp <= 0) {
        // Where one party falls, the battle is lost for both.
        hub.replay().end();
        loseBattle(run, GameOverReason::Resumed);
        return false;
    }
    hub.settle();
    if (hub.turns().isTurnOf(Who::Me) || areEnemiesBeaten(run)) {
        takeTurn(run);
    } else if (hub.hasPartnerLeft()) {
        run.logic->enter(DirectorState::CoopPartnerRetire);
    } else {
        watchClocks(run);
    }
    return false;
}

bool offerToLeave(BattleRun& run) {
    if (run.hasPlayer) {
        run.elements->add<PartnerLostMenu>(!run.partner->hasPartnerLeft());
    } else if (run.partner->hasPartnerLeft()) {
        run.logic->abandon(BattleEnd::PartnerGone);
    }
    return true;
}

void goOnWaiting(BattleRun& run) {
    PartnerHub& hub = *run.partner;
    hub.startClock();
    run.logic->enter(hub.turns().isTurnOf(Who::Me) ? DirectorState::PlayerTurn
                                                   : DirectorState::CoopPartnerTurn);
}

bool takeGifts(BattleRun& run) {
    // Our crew is seen to get them, also where the partner's still stands after his victory.
    run.partner->replay().end();
    Battle& battle = *run.battle;
    const std::vector<SkillEffect> effects =
        std::exchange(battle.field.status.multiBattleSkillEffects, {});
    if (Actor* const captain = battle.field.partnerCaptain()) {
        Outcome outcome;
        applyEffects(battle, *captain, effects, outcome);
        run.logic->show(outcome);
    }
    return true;
}

}  // namespace Quest::states
