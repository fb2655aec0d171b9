#include "battle/special/CaptainActions.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/rules/Forms.h"
#include "battle/special/Crew.h"

namespace Quest {
namespace {

using K = CaptainEffect;
constexpr std::array kActions{K::Jump, K::Stealth, K::Gear, K::Renko};

const Arguments* argumentsOf(const Actor& captain, K action) {
    const auto& effects = captain.leaderSkill.effects;
    const auto effect = std::ranges::find(effects, static_cast<int>(action), &SkillEffect::type);
    return effect == effects.end() ? nullptr : &effect->args;
}

int numberOf(const Actor& captain, K action, const char* key, int least = 0) {
    const Arguments* const arguments = argumentsOf(captain, action);
    constexpr int64_t kMost = 99;
    return arguments ? static_cast<int>(std::clamp<int64_t>(arguments->integer(key), least, kMost))
                     : least;
}

bool isAtHome(const Actor& captain) {
    return captain.slotIndex == captain.originalSlotIndex;
}

// Somebody has to stay for the enemies.
bool hasCompany(const BattleField& field, const Actor& captain) {
    return field.allies.find([&captain](const Actor& ally) {
        return &ally != &captain && !ally.isBlownAway() && !ally.isBound() &&
               !ally.abnormalState.fainted && ally.uniqueAbnormalState.jumpTurns <= 0;
    });
}

// The gear that comes next, of three; the same when there is not enough power.
int nextGear(const Actor& captain, int power, int most) {
    const int gear = captain.uniqueAbnormalState.transformLevel;
    switch (gear) {
    case -1: return std::min(power, most) < most / 2 ? gear : 0;
    case 0: return power >= most ? 1 : -1;
    default: return -1;
    }
}

int& powerOf(Actor& captain, K action) {
    return action == K::Renko ? captain.uniqueParameter.renkoCount
                              : captain.uniqueParameter.gearCount;
}

int mostPowerOf(const Actor& captain, K action) {
    return numberOf(captain, action, action == K::Renko ? "max_renko_count" : "max_gear_count", 1);
}

bool isPossible(const Battle& battle, const Actor& captain, K action) {
    const CharacterUniqueParameter& own = captain.uniqueParameter;
    switch (action) {
    case K::Jump:
        return captain.uniqueAbnormalState.jumpTurns <= 0 && hasCompany(battle.field, captain);
    case K::Stealth: return own.stealthTurns <= 0 && own.stealthCoolingTurns <= 0;
    case K::Gear:
        return nextGear(captain, own.gearCount, mostPowerOf(captain, action)) !=
               captain.uniqueAbnormalState.transformLevel;
    default: return true;
    }
}

}  // namespace

CaptainEffect captainActionOf(const Battle& battle, const Actor& captain) {
    const bool isAble = captain.hasCaptainMark() && isFree(captain) && isAtHome(captain) &&
                        captain.abnormalState.leaderSkillBindTurns <= 0 &&
                        !battle.field.isCombined() && !battle.field.status.fortressActive;
    const auto action = std::ranges::find_if(kActions, [&](K each) {
        return isAble && argumentsOf(captain, each) && isPossible(battle, captain, each);
    });
    return action == kActions.end() ? K::None : *action;
}

void takeCaptainAction(Battle& battle, Actor& captain, CaptainEffect action, Outcome& outcome) {
    // The turn in which it jumps, and the next.
    constexpr int kJumpTurns = 2;
    switch (action) {
    case K::Jump:
        captain.uniqueAbnormalState.jumpTurns = kJumpTurns;
        outcome.entries.push_back(Order{&captain, orders::Jump{}});
        break;
    case K::Stealth:
        captain.uniqueParameter.stealthTurns = numberOf(captain, action, "stealth_turn");
        break;
    case K::Gear:
    case K::Renko: {
        // Renko's first change is free.
        const int most = mostPowerOf(captain, action);
        const bool isFree = action == K::Renko && captain.uniqueAbnormalState.transformLevel < 0;
        captain.uniqueAbnormalState.transformLevel =
            isFree ? 0 : nextGear(captain, powerOf(captain, action), most);
        takeForm(battle, captain, outcome);
        break;
    }
    default: return;
    }
    outcome.entries.push_back(Acted{&captain, SkillKind::Captain});
}

void gainPower(Actor& captain) {
    for (const K action : {K::Gear, K::Renko}) {
        if (argumentsOf(captain, action)) {
            int& power = powerOf(captain, action);
            power = std::min(power + 1, mostPowerOf(captain, action));
        }
    }
}

void countDownCaptainActions(Battle& battle, Outcome& outcome) {
    constexpr int kLastGear = 1;
    battle.field.allies.each([&](Actor& ally) {
        int& jump = ally.uniqueAbnormalState.jumpTurns;
        if (jump > 0 && --jump == 0) {
            outcome.entries.push_back(Order{&ally, orders::JumpReturn{}});
        }
        CharacterUniqueParameter& own = ally.uniqueParameter;
        if (own.stealthTurns > 0 && --own.stealthTurns == 0) {
            own.stealthCoolingTurns = numberOf(ally, K::Stealth, "cooling_turn");
        } else if (own.stealthCoolingTurns > 0) {
            --own.stealthCoolingTurns;
        }
        const K action = argumentsOf(ally, K::Renko) ? K::Renko : K::Gear;
        if (argumentsOf(ally, action) && ally.uniqueAbnormalState.transformLevel == kLastGear) {
            int& power = powerOf(ally, action);
            power -= numberOf(ally, action,
                              action == K::Renko ? "decrement_renko_count" : "decrement_gear_count");
            if (power <= 0) {
                power = 0;
                ally.uniqueAbnormalState.transformLevel = -1;
                takeForm(battle, ally, outcome);
            }
        }
    });
}

}  // namespace Quest
