#include <algorithm>
#include <array>

#include "battle/passives/CaptainSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/Reach.h"

namespace Quest {
namespace {

constexpr int LONGEST = 99;

// Which counter an effect raises or lowers.
struct Row {
    EffectType type;
    Counter counter;
};
constexpr std::array ROWS{
    Row{EffectType::OwnBind, Counter::Bind},
    Row{EffectType::Bind, Counter::Bind},
    Row{EffectType::OwnLeaderSkillBind, Counter::LeaderSkillBind},
    Row{EffectType::LeaderSkillBind, Counter::LeaderSkillBind},
    Row{EffectType::OwnSkillBind, Counter::SkillBind},
    Row{EffectType::SkillBind, Counter::SkillBind},
    Row{EffectType::MemberSkillBind, Counter::MemberSkillBind},
    Row{EffectType::Silence, Counter::Silence},
    Row{EffectType::DisableSlot, Counter::DisabledSlot},
    Row{EffectType::FixSkillTurns, Counter::SkillTurnFixed},
    Row{EffectType::Charm, Counter::Charm},
    Row{EffectType::LockCharm, Counter::CharmLock},
    Row{EffectType::Formidable, Counter::Formidable},
    Row{EffectType::EndBind, Counter::Bind},
    Row{EffectType::EndLeaderSkillBind, Counter::LeaderSkillBind},
    Row{EffectType::EndSkillBind, Counter::SkillBind},
    Row{EffectType::EndMemberSkillBind, Counter::MemberSkillBind},
    Row{EffectType::EndSilence, Counter::Silence},
    Row{EffectType::EndParalysis, Counter::Paralysis},
    Row{EffectType::EndBlow, Counter::Blow},
    Row{EffectType::EndDisabledSlot, Counter::DisabledSlot},
    Row{EffectType::EndLockedSlot, Counter::LockedSlot},
};

Counter counterOf(EffectType type) {
    return std::ranges::find(ROWS, type, &Row::type)->counter;
}

// Those of one's own side mean the user when they mean one.
bool isOwn(EffectType type) {
    return type == EffectType::OwnBind || type == EffectType::OwnLeaderSkillBind ||
           type == EffectType::OwnSkillBind;
}

}  // namespace

bool hinderByEffect(EffectRun& run) {
    const int turns = static_cast<int>(run.arguments.number("turn"));
    const std::vector<Actor*> actors =
        reached(run, {.side = isOwn(run.type()) ? run.user.team : run.opponents(),
                      .singleIsTarget = !isOwn(run.type()),
                      .isByCriteria = true,
                      .sparesAvoiding = true});
    for (Actor* const actor : actors) {
        hinder(run.battle, *actor, counterOf(run.type()), turns, run.outcome);
    }
    return !actors.empty();
}

bool endHindrance(EffectRun& run) {
    const Counter counter = counterOf(run.type());
    const char* const key = counter == Counter::LockedSlot ? "count" : "turn";
    const int turns = static_cast<int>(run.arguments.number(key));
    bool hasEnded = false;
    run.field.allies.each([&](Actor& ally) {
        const bool isMeant = ally.isStanding() &&
                             ally.isBlownAway() == (counter == Counter::Blow) &&
                             matches(run.field, run.arguments.criteria(), ally, &run.user);
        if (isMeant && turnsOf(ally, counter) > 0) {
            if (turns > 0) {
                relieve(run.battle, ally, counter, turns, run.outcome);
            } else {
                free(run.battle, ally, counter, run.outcome);
            }
            hasEnded = true;
        }
    });
    if (hasEnded && counter == Counter::Blow) {
        // Who stands there has changed.
        refreshBonuses(run.battle, run.outcome);
    }
    return hasEnded;
}

// Enemies act so much later.
bool delayEnemies(EffectRun& run) {
    if (!setState(run.battle, run.user, run.effect, StateKind::Delay, run.outcome)) {
        return false;
    }
    AbnormalState& state = run.status.state(StateKind::Delay);
    state.delayTargets.clear();
    const int turns = static_cast<int>(run.arguments.number("turn"));
    int longest = 0;
    for (Actor* const enemy : reached(run, {.side = run.opponents(), .singleIsTarget = true})) {
        int& left = enemy->enemyAI.attackTurns;
        left = std::clamp(left + turns, -1, LONGEST);
        enemy->skill.remainingTurns += turns;
        longest = std::max(longest, left);
        state.delayTargets.push_back(enemy->originalSlotIndex);
        run.outcome.entries.push_back(StateChange{StateKind::Delay, enemy, true});
        run.outcome.entries.push_back(Cue{CueKind::TurnCounterUp, enemy});
    }
    state.turn = longest;
    return !state.delayTargets.empty();
}

bool paralyseEnemies(EffectRun& run) {
    const std::vector<Actor*> enemies =
        reached(run, {.side = Team::Enemies, .singleIsTarget = true, .isByCriteria = true});
    for (Actor* const enemy : enemies) {
        CharacterAbnormalState& own = enemy->abnormalState;
        own.enemyParalyzeTurns = static_cast<int>(run.arguments.number("turn"));
        own.enemyParalyzeChance = static_cast<float>(run.arguments.number("rate"));
        run.outcome.entries.push_back(StateChange{StateKind::EnemyParalysis, enemy, true});
    }
    return !enemies.empty();
}

bool paralyseAllies(EffectRun& run) {
    bool isAnybody = false;
    for (Actor* const ally : reached(run, {.side = Team::Allies,
                                           .singleIsTarget = true,
                                           .isByCriteria = true,
                                           .sparesAvoiding = true})) {
        isAnybody = true;
        if (hinder(run.battle, *ally, Counter::Paralysis,
                   static_cast<int>(run.arguments.number("turn")), run.outcome)) {
            ally->abnormalState.paralyzeChance = static_cast<float>(run.arguments.number("rate"));
        }
    }
    return isAnybody;
}

bool faintUser(EffectRun& run) {
    bool isAnybody = false;
    for (Actor* const ally : reached(run, {.side = Team::Allies,
                                           .singleIsTarget = true,
                                           .isByCriteria = true,
                                           .sparesAvoiding = true})) {
        ally->abnormalState.fainted = true;
        ally->abnormalState.faintFactor = run.arguments.number("coefficient", 1);
        run.outcome.entries.push_back(StateChange{StateKind::Faint, ally, true});
        isAnybody = true;
    }
    return isAnybody;
}

bool endFaint(EffectRun& run) {
    bool hasEnded = false;
    run.field.allies.each([&](Actor& ally) {
        CharacterAbnormalState& own = ally.abnormalState;
        if (own.fainted && ally.isStanding() && !ally.isBlownAway() &&
            matches(run.field, run.arguments.criteria(), ally, &run.user)) {
            own.fainted = false;
            own.faintFactor = 1;
            run.outcome.entries.push_back(StateChange{StateKind::Faint, &ally, false});
            hasEnded = true;
        }
    });
    return hasEnded;
}

}  // namespace Quest
