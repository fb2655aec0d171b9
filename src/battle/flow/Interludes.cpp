#include "battle/flow/Interludes.h"

#include "battle/actors/Battle.h"
#include "battle/flow/BattleEvents.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestEnemyAI.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/states/States.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/special/ExceedSkills.h"
#include "framework/core/Log.h"

namespace Quest {
namespace states {

bool answerAsSupporters(BattleRun& run) {
    notBuilt("answers of supporters to a skill");
    return true;
}

bool answerAsCaptains(BattleRun& run) {
    if (hasPartyFallen(run, GameOverReason::None)) {
        return false;
    }
    notBuilt("answers of captains to a skill");
    return true;
}

bool answerAsEnemies(BattleRun& run) {
    if (hasPartyFallen(run, GameOverReason::BeforeAttack)) {
        return false;
    }
    return run.enemyAI->answer();
}

// One after the other.
bool showExceedSkills(BattleRun& run) {
    Actor* const actor = announceExceed(*run.battle);
    if (actor) {
        playCutIn(run, *actor, CutInKind::ExceedReady, nullptr);
    }
    return !actor;
}

}  // namespace states

void askForAnswers(BattleRun& run, const FinishSkill& event) {
    const Battle& battle = *run.battle;
    if (!event.user || event.user->team != Team::Allies) {
        return;
    }
    // Those asked for last come first.
    const struct {
        CaptainTrigger trigger;
        DirectorState interlude;
    } kAnswers[]{{CaptainTrigger::MemberUsedSkill, DirectorState::UsedMemberSkillTrigger},
                 {CaptainTrigger::OnState, DirectorState::ActivateJsonFromAbnormalState},
                 {CaptainTrigger::OnSkillUse, DirectorState::ActivateJsonSpecificSkillUse}};
    for (const auto& [trigger, interlude] : kAnswers) {
        if (anyActs(battle, trigger)) {
            run.logic->interrupt(interlude);
        }
    }
}

}  // namespace Quest
