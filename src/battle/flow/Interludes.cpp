/*
 * Puts the answers to a skill between the battle's ordinary states. askForAnswers and
 * askCaptainsAnew check who may answer and interrupt the director with a state for each kind of
 * answer; the functions in states do the work of such a state. Supporters and captains come one by
 * one: their functions return false after an answer, to be called again, and true when nobody is
 * left. What supporters and captains bring about goes through showAnswer, which also fells the
 * enemies beaten by it.
 */
#include "battle/flow/Interludes.h"

#include <algorithm>
#include <cstdlib>

#include "battle/actors/Battle.h"
#include "battle/data/Meanwhile.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Ends.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/QuestEnemyAI.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/Guts.h"
#include "battle/passives/SupportSkills.h"
#include "battle/presentations/ExceedReady.h"
#include "battle/presentations/SupporterCutIns.h"
#include "battle/presentations/SupporterVisit.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/StateEnds.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "db/models/user/PlayerOptions.h"

namespace Quest {
namespace {

constexpr int kTicksBetweenAnswers = 30;

// Those asked for last come first.
constexpr struct {
    // answerAsCaptains looks up the trigger by the running state, so no state may stand in two
    // rows.
    CaptainTrigger trigger;
    DirectorState interlude;
} kAnswers[]{{CaptainTrigger::MemberUsedSkill, DirectorState::UsedMemberSkillTrigger},
             {CaptainTrigger::OnState, DirectorState::ActivateJsonFromAbnormalState},
             {CaptainTrigger::OnSkillUse, DirectorState::ActivateJsonSpecificSkillUse}};

void showAnswer(BattleRun& run, const Outcome& outcome) {
    const int ticks = run.logic->show(outcome);
    // There is no killer to name here, and the fall counts as the work of a skill.
    fellTheBeaten(run, nullptr, true);
    // An outcome that takes 12 ticks still holds the battle for 30, one that takes 50 holds it for
    // 50.
    run.logic->delay(std::max(ticks, kTicksBetweenAnswers));
}

void support(BattleRun& run, Actor& ally) {
    Outcome outcome;
    // The supporter's own entry is put in before endSupport fills in the rest.
    outcome.entries.emplace_back(Acted{&ally, SkillKind::Support});
    endSupport(*run.battle, ally, outcome);
    showAnswer(run, outcome);
}

}  // namespace

bool letCaptainAnswer(BattleRun& run, std::initializer_list<CaptainTrigger> triggers) {
    Outcome outcome;
    const bool hasAnswered = answer(*run.battle, triggers, outcome);
    if (hasAnswered) {
        showAnswer(run, outcome);
    }
    return hasAnswered;
}

void letSupportersCome(BattleRun& run) {
    const std::vector<Actor*> supported = supportedNow(*run.battle, true);
    // The list is copied into act, since a visit may run it after this function has returned.
    const auto act = [&run, supported] {
        for (Actor* const ally : supported) {
            support(run, *ally);
        }
    };
    if (!PlayerOptions::areSupportersShown()) {
        act();
    } else if (supported.size() == 1) {
        run.elements->add<SupporterVisit>(*supported.front(), act);
    } else if (!supported.empty()) {
        std::vector<const Actor*> shown(supported.begin(), supported.end());
        // Another one speaks each time; it changes nothing but what is seen.
        std::ranges::rotate(shown, shown.begin() + std::rand() % std::ssize(shown));
        // With three supporters and a draw of 7 the second leads the picture, as 7 % 3 is 1. act
        // keeps its own list, so the effects still come in the old order.
        run.elements->add<SupporterVisit>(supportersCutIn(*run.battle, shown), act);
    }
}

namespace states {

// One after the other.
bool answerAsSupporters(BattleRun& run) {
    Actor* const ally = nextSupported(*run.battle);
    if (ally) {
        run.elements->add<SupporterVisit>(*ally, [&run, ally] { support(run, *ally); });
    }
    return !ally;
}

bool answerAsCaptains(BattleRun& run) {
    if (loseIfFallen(run, GameOverReason::None)) {
        return false;
    }
    const auto* const found = std::ranges::find(kAnswers, run.logic->state(),
                                                [](const auto& row) { return row.interlude; });
    // A state without a row is over at once; one with a row is over when no captain has answered
    // this time.
    return found == std::end(kAnswers) || !letCaptainAnswer(run, {found->trigger});
}

// All captains at once, and each only once: what one does may be another's occasion.
bool answerPartysHealth(BattleRun& run) {
    if (loseIfFallen(run, GameOverReason::None)) {
        return false;
    }
    // The skill behind which they answer still plays.
    const Meanwhile now(run.battle->memory.skill, SkillKind::Captain);
    Outcome outcome;
    answerHealth(*run.battle, HealthCheck::AfterSkill, outcome);
    if (!outcome.entries.empty()) {
        showAnswer(run, outcome);
    }
    return true;
}

bool answerAsEnemies(BattleRun& run) {
    // The same work is done at the start of the party's turn and elsewhere; only the reason given
    // for a defeat differs.
    const bool isTurnBeginning = run.logic->mainState() == DirectorState::PlayerTurnStart;
    if (loseIfFallen(
            run, isTurnBeginning ? GameOverReason::AtTurnStart : GameOverReason::BeforeAttack)) {
        return false;
    }
    const bool areDone = run.enemyAI->answer();
    if (areDone) {
        // These wait until the last call to the enemies has been worked off, as answer returns
        // false before that.
        run.logic->apply(countDownByHits);
        run.logic->apply(answerLostCountDown);
        run.logic->apply(showWhoStoodIn);
    }
    return areDone;
}

bool showExceedSkills(BattleRun& run) {
    return !showExceedReady(run);
}

}  // namespace states

void askForAnswers(BattleRun& run, const FinishSkill& event, bool isOfOwnAccord) {
    // Nobody answers enemies, the ship or a skill by which the party has felled itself.
    if (!event.user || event.user->team != Team::Allies || event.kind == SkillKind::Ship ||
        run.battle->field.status.teamHp <= 0) {
        return;
    }
    if (!isOfOwnAccord) {
        // By the order noted at kAnswers, the supporters, who are asked for first, come after the
        // captains below, and the check of the party's health comes before both.
        if (nextSupported(*run.battle)) {
            run.logic->interrupt(DirectorState::SupportSkillEffect);
        }
        for (const auto& [trigger, interlude] : kAnswers) {
            if (mayAnswer(*run.battle, trigger)) {
                run.logic->interrupt(interlude);
            }
        }
    }
    // The party's health is answered even where nobody is left to fight.
    if (event.kind == SkillKind::Skill && anyActs(*run.battle, CaptainTrigger::InHpBand)) {
        run.logic->interrupt(DirectorState::WaitLateHpConditionEffect);
    }
}

void askCaptainsAnew(BattleRun& run, Actor& user) {
    if (run.logic->mainState() != DirectorState::PlayerTurn) {
        return;
    }
    // The use is noted first, so that mayAnswer already finds it.
    noteUseForCaptains(*run.battle, user);
    if (mayAnswer(*run.battle, CaptainTrigger::OnSkillUse)) {
        run.logic->interrupt(DirectorState::ActivateJsonSpecificSkillUse);
    }
}

}  // namespace Quest
