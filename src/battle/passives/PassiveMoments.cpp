/*
 * Carries out what passive skills do at set moments, such as after a skill, after damage, when an
 * enemy falls or as turns pass. A walk over the acting skills hands each effect to a lambda, which
 * picks the actors it reaches, changes them and reports to outcome by cues and noteActed. What one
 * moment leaves for another lies in the battle's memory, the team's status and the actors. So
 * answerFallen has to mark a soul before letSoulOut can count it, and answerSkill clears the mark
 * that keeps rebootSkills from acting twice for one use.
 */
#include "battle/passives/PassiveMoments.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/actors/PersistRandoms.h"
#include "battle/actors/SkillCharge.h"
#include "battle/data/Contains.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainBlows.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/Guts.h"
#include "battle/passives/HealthAnswers.h"
#include "battle/passives/MemberSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/passives/Protection.h"
#include "battle/passives/StateSkills.h"
#include "battle/passives/SupportSkills.h"
#include "battle/passives/TapAnswers.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/States.h"
#include "framework/json/JsonText.h"

namespace Quest {
namespace {

// Checks nothing itself: callers make sure first that the ally has a skill and is reached.
void charge(Actor& ally, int turns, Outcome& outcome) {
    chargeSkill(ally.skill, turns);
    outcome.entries.emplace_back(Cue{CueKind::TurnCounterDown, &ally});
}

// A missing value means 0 turns. The clamp comes before the cast, so 5,000,000,000 becomes 999
// instead of a number cut to fit an int.
int turnsOf(const PassiveEffect& effect) {
    return static_cast<int>(std::clamp<int64_t>(effect.value.value_or(0), -999, 999));
}

}  // namespace

void chargeByDamage(Battle& battle, Outcome& outcome) {
    // Taking the flag clears it, so a second call does nothing until it is set again.
    if (!std::exchange(battle.field.status.shortenSkillTurnByTakenDamage, false)) {
        return;
    }
    const auto chargeAll = [&](SkillKind kind) {
        return [&, kind](const PassiveSkill& skill, const PassiveEffect& effect) {
            battle.field.allies.each([&](Actor& ally) {
                // For captains' skills it has to be charging, or to have stages.
                const bool mayCharge = kind == SkillKind::Member || ally.skill.remainingTurns > 0 ||
                                       ally.skill.sub1Interval > 0;
                // Tested anew for each effect, so an ally reached by two effects may be charged
                // twice, and one whom a captain has just charged fully may fail the next captain's
                // test.
                if (ally.hasSkill && mayCharge && ally.isOnField() &&
                    reaches(battle, skill, effect, ally)) {
                    charge(ally, turnsOf(effect), outcome);
                    noteActed(&outcome, skill.owner.get(), kind);
                }
            });
        };
    };
    // Captains go first, as their test reads the remaining turns, which members' skills would
    // already have changed.
    eachActing(battle, CaptainEffect::SkillTurnsDownByDamage, chargeAll(SkillKind::Captain));
    eachActing(battle, MemberEffect::SkillTurnsDownByDamage, chargeAll(SkillKind::Member));
}

void rebootSkills(Battle& battle, Outcome& outcome) {
    // Leaves before any attempt is counted, so reboots blocked by this state aren't used up.
    if (battle.field.status.state(StateKind::NoPotentialSkills).turn > 0) {
        return;
    }
    battle.field.allies.each([&](Actor& ally) {
        CharacterStatus& own = ally.status;
        if (!ally.hasSkill || !own.skillFinished || own.rebooted || own.reboots >= own.rebootMax) {
            return;
        }
        // Marked before anybody is asked, so the attempt is spent even if no skill reaches the
        // ally or luck fails. With a rebootMax of 2, the third finished use gets none.
        own.rebooted = true;
        ++own.reboots;
        // Nobody is asked after the one that has charged it fully.
        bool isFull = false;
        const auto reboot = [&](const PassiveSkill& skill, const PassiveEffect& effect) {
            // Luck is asked last, and so only for skills that can still help this ally.
            if (!isFull && reaches(battle, skill, effect, ally) && isLucky(battle, skill, effect)) {
                charge(ally, turnsOf(effect), outcome);
                isFull = ally.skill.remainingTurns <= 0;
                noteActed(&outcome, skill.owner.get(), SkillKind::Potential);
            }
        };
        // Both kinds share isFull: if Reboot has charged the skill fully, RebootToo does nothing.
        eachActing(battle, PotentialEffect::Reboot, reboot);
        eachActing(battle, PotentialEffect::RebootToo, reboot);
    });
}

void delayEnemies(Battle& battle, Outcome& outcome) {
    // The turns are tested first, so a call later in a wave returns without setting the flag.
    if (battle.progress.waveTurns > 0 || std::exchange(battle.memory.hasDelayedEnemies, true)) {
        return;
    }
    constexpr int kMost = 99;
    // Walks whole skills, not effects, because only one effect of each may count; hence the lambda
    // has to ask isActing itself.
    eachSkill(battle, CaptainEffect::EnemyTurnsUp, [&](const PassiveSkill& skill) {
        battle.field.enemies.each([&](Actor& enemy) {
            // Of one skill the last effect counts.
            int turns = 0;
            for (const PassiveEffect& effect : skill.effects) {
                if (effect.type == static_cast<int>(CaptainEffect::EnemyTurnsUp) &&
                    isActing(battle, skill, effect, CaptainEffect::EnemyTurnsUp) &&
                    reaches(battle.field, effect.whom, enemy, skill.owner.get())) {
                    // An effect without turns keeps what an earlier one gave. Effects of 1 and 3
                    // turns delay by 3, not 4, while two skills of 1 and 3 add up to 4.
                    turns = effect.turns.value_or(turns);
                }
            }
            if (turns != 0 && enemy.isOnField() && enemy.isAlive()) {
                int& left = enemy.enemyAI.attackTurns;
                // Whatever falls below 0 becomes -1, and 99 is the top: 2 left and -3 turns give
                // -1, 98 left and 3 turns give 99.
                left = left + turns < 0 ? -1 : std::min(kMost, left + turns);
                outcome.entries.emplace_back(Cue{CueKind::TurnCounterUp, &enemy});
                noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
            }
        });
    });
}

void useStoredTaps(Battle& battle, Outcome& outcome) {
    // Stored last taps wait for a turn in which the party has room for more good states.
    if (!battle.isLastWave() || hasAllAdvantages(battle)) {
        return;
    }
    eachAnswering(battle, CaptainEffect::StoreLastTap,
                  [&](const PassiveSkill& skill, const PassiveEffect&) {
                      Actor* const captain = skill.owner.get();
                      // Storing comes last in the test because it changes things; the skill is
                      // noted only if it succeeds.
                      if (captain && captain->leaderSkill.storedLastTapEnhanceCoefficient > 0 &&
                          storeLastTap(battle, *captain, outcome)) {
                          noteActed(&outcome, captain, SkillKind::Captain);
                      }
                  });
}

void noteKillTurns(const Battle& battle, Outcome& outcome) {
    int most = 0;
    battle.field.allies.each([&most](const Actor& ally) {
        most = ally.isOnField() ? std::max(most, ally.abnormalState.killTurnMax) : most;
    });
    const int turns = battle.field.status.killTurnCount;
    // Only turns from 1 to the highest maximum among allies on the field are noted: with maxima of
    // 3 and 5, turn 5 is and turn 6 is not.
    if (turns < 1 || turns > most) {
        return;
    }
    eachActing(battle, CaptainEffect::AttackByKillTurns,
               [&outcome](const PassiveSkill& skill, const PassiveEffect&) {
                   if (skill.owner) {
                       noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
                   }
               });
}

void answerSkill(Battle& battle, Actor& user, SkillKind kind, Outcome& outcome) {
    // Cleared for every user and kind, before the early returns.
    battle.memory.enhanceAppendSkills.clear();
    if (user.team == Team::Enemies) {
        noteEnemySkill(battle);
        // Enemies' skills can also come in the party's turn, and only then are their states
        // answered here.
        if (battle.turn == Team::Allies) {
            answerEnemiesStates(battle, outcome);
        }
        return;
    }
    if (kind != SkillKind::Skill) {
        return;
    }
    // Lets rebootSkills try again once this use is finished.
    user.status.rebooted = false;
    noteSkillOfSupported(battle, user);
    noteSkillUse(battle, user);
}

// Some of these skills act only so often.
void chargeBySkill(Battle& battle, Actor& user, Outcome& outcome) {
    const auto isMeant = [&](const PassiveEffect& effect) {
        if (leavesOut(battle.field, effect.counted, user)) {
            return false;
        }
        // His own skill may just have made a captain of him, or of somebody else.
        const CharacterParameter& own = user.parameter;
        const bool wasCaptain = own.wasCaptainAtSkill;
        const bool isCaptain =
            wasCaptain || own.isCoopFirstLeader || own.isFriendLeader || own.isGuestLeader;
        const bool fits = reaches(battle.field, effect.counted, user, nullptr);
        // The user fits if the effect counts him. 0 asks for that alone, 2 and 4 also for a
        // captain, 4 only for one who was it at the skill. 3 and the other values accept either,
        // so there a captain passes even if he doesn't fit.
        switch (effect.source.args.integer("invoker_leader")) {
        case 0: return fits;
        case 2: return fits && isCaptain;
        case 3: return fits || wasCaptain;
        case 4: return fits && wasCaptain;
        default: return fits || isCaptain;
        }
    };
    eachActing(battle, MemberEffect::SkillTurnsDownBySkill,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   // Held by reference, so uses spent below are kept for later skills.
                   MemberSkillUses& uses =
                       skill.owner->memberSkills[skill.slot].memberSkillSaveData[effect.place];
                   if (skill.owner.get() == &user || !isMeant(effect)) {
                       return;
                   }
                   battle.field.allies.each([&](Actor& ally) {
                       // Asked for each ally, as uses may run out midway: with 2 left and three
                       // allies still charging, the third gets nothing. A number below 0 never
                       // goes down and so sets no limit.
                       if (&ally == &user || !ally.hasSkill || uses.left == 0 ||
                           !reaches(battle, skill, effect, ally)) {
                           return;
                       }
                       // No use is lost on somebody who is charged.
                       uses.left -= uses.left > 0 && ally.skill.remainingTurns > 0;
                       charge(ally, turnsOf(effect), outcome);
                       noteActed(&outcome, skill.owner.get(), SkillKind::Member);
                   });
               });
}

void answerPartysDamage(Battle& battle, const Blow& blow) {
    const Actor* const attacker = blow.attacker.get();
    // Captains answer attacks, not skills.
    if (attacker && attacker->team == Team::Enemies && !blow.isSkill) {
        std::vector<int>& strikers = battle.memory.strikers;
        // Column and row go in as two entries, so the list has to be read in pairs.
        strikers.insert(strikers.end(), {attacker->transform.column, attacker->transform.row});
    }
    const bool isOwnDoing = attacker && attacker->team == Team::Allies;
    // Damage by the party itself leaves untoldLoss where it is, for a later call to take. A blow
    // without an attacker is not the party's own and does take it.
    const int64_t damage = isOwnDoing ? 0 : std::exchange(battle.memory.untoldLoss, 0);
    if (damage > 0) {
        addToStock(battle, Stock::DamageTaken, damage);
        addToStock(battle, Stock::AllDamageTaken, damage);
        stockHealing(battle, damage);
        noteDamageTaken(battle, damage);
    }
    constexpr std::array kFilling{DamageKind::Attack, DamageKind::Skill, DamageKind::PiercingSkill,
                                  DamageKind::OverTime, DamageKind::AfterAttack};
    // Gauges fill also when a fortress bears the blow, or somebody evades it.
    if (!isOwnDoing && contains(kFilling, blow.kind)) {
        fillByDamage(battle);
    }
    // Comes last and for every blow, also one without damage.
    healthChanged(battle);
}

void answerFallen(Battle& battle, Actor& enemy, const Actor* killer, bool isBySkill) {
    if (killer && killer->team == Team::Allies) {
        // Only ever adds the mark: a kill by skill sets none, but doesn't remove one either.
        enemy.status.hasLooseSoul |= !isBySkill;
        fillByKill(battle, *killer);
    }
}

void letSoulOut(Battle& battle, Actor& enemy, Outcome& outcome) {
    // The mark is not cleared here, so a second call for the same enemy would count another soul.
    if (enemy.status.hasLooseSoul && absorbsSouls(battle)) {
        ++battle.memory.souls;
        outcome.entries.push_back(Cue{CueKind::SoulLeft, &enemy});
    }
    movePersistRandoms(battle);
}

void passCaptainsTurns(Battle& battle, Outcome& outcome) {
    bool hasEnded = false;
    battle.field.allies.each([&hasEnded](Actor& ally) {
        for (int* const turns :
             {&ally.leaderSkill.awakenCount, &ally.abnormalState.leaderSkillEnableTurns}) {
            // Only the step from 1 to 0 is an end; counts at 0 or below stay. Joining with |= lets
            // both counts go down even after an end was found, which a short-circuiting "or" would
            // prevent.
            hasEnded |= *turns > 0 && --*turns == 0;
        }
    });
    // Refreshed once, after all counts have gone down, because conditions such as Awakened and
    // CaptainEnhanced read them.
    if (hasEnded) {
        refreshBonuses(battle, outcome);
    }
}

}  // namespace Quest
