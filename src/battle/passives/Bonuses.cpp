#include "battle/passives/Bonuses.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/actors/SkillCharge.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/HealthAnswers.h"
#include "battle/passives/MemberSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/passives/SlotSkills.h"
#include "battle/rules/Forms.h"
#include "battle/rules/Health.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/QuestEffects.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"

// What passive skills give the party as the battle begins, and what is worked out anew whenever
// somebody has left, has come or has changed.
namespace Quest {
namespace {

int64_t drawn(const std::vector<int64_t>& range, int number) {
    return range.size() == 2 ? range[0] + std::max<int64_t>(0, range[1] - range[0]) * number / 100
                             : 0;
}

void drawBonuses(const Battle& battle, PassiveSkill& skill) {
    for (PassiveEffect& effect : skill.effects) {
        effect.bonus = drawnBonus(battle, skill, effect);
    }
}

// Health that there is no room for any more stays on top where healing may go beyond the most. Else
// it is lost, as if the enemies had struck.
void loseExcess(Battle& battle, int64_t excess, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    if (mayOverHeal(battle)) {
        party.teamHpBefore = party.teamHp;
        party.hpExtra = std::min(party.hpExtra + excess, party.totalMaxHp);
        party.teamHp = party.totalMaxHp + party.hpExtra;
    } else if (Actor* const captain = battle.field.captain()) {
        const Blow blow{
            .target = captain, .amount = excess, .kind = DamageKind::Exempt, .hasAttribute = false};
        // What lies on top already isn't touched.
        const int64_t extra = std::exchange(party.hpExtra, 0);
        hurt(battle, blow);
        party.hpExtra = extra;
        showBlow(battle, blow, outcome);
    }
}

void shortenShipTurns(Battle& battle) {
    eachActing(battle, CaptainEffect::ShipTurnsDown,
               [&battle](const PassiveSkill& skill, const PassiveEffect& effect) {
                   const int64_t turns = std::max<int64_t>(0, effect.value.value_or(0));
                   int& left = battle.field.status.shipTurnsLeft;
                   left = skill.owner ? static_cast<int>(std::max<int64_t>(0, left - turns)) : left;
               });
}

// A share of a whole charge counts for one turn at least.
int turnsOfShare(const PassiveEffect& effect, const Skill& skill) {
    const double turns = std::clamp(effect.coefficient.value_or(0), 0.0, 1.0) * skill.interval;
    return turns > 0 && turns < 1 ? 1 : static_cast<int>(turns);
}

void chargeSkills(Battle& battle) {
    const auto charge = [&battle](const auto& turnsOf) {
        return [&battle, turnsOf](const PassiveSkill& skill, const PassiveEffect& effect) {
            battle.field.allies.each([&](Actor& ally) {
                if (ally.hasSkill && !ally.isBlownAway() && reaches(battle, skill, effect, ally)) {
                    chargeSkill(ally.skill, turnsOf(effect, ally.skill));
                }
            });
        };
    };
    const auto byValue = [](const PassiveEffect& effect, const Skill&) {
        return static_cast<int>(effect.value.value_or(0));
    };
    eachActing(battle, CaptainEffect::SkillTurnsDownByRate, charge(turnsOfShare));
    eachActing(battle, CaptainEffect::SkillTurnsDown, charge(byValue));
    eachActing(battle, MemberEffect::SkillTurnsDownAtStart, charge(byValue));
    const auto common = static_cast<int>(crewSkill(battle, TEAM_SKILL_SHORTER_TURNS));
    battle.field.allies.each([common](Actor& ally) {
        if (common != 0 && ally.hasSkill) {
            chargeSkill(ally.skill, common);
        }
    });
    // None of these is asked after the one that has charged a skill fully.
    std::array<bool, Party::PLACES> areFull{};
    eachActing(battle, PotentialEffect::SkillTurnsDown,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   const bool acts = isLucky(battle, skill, effect);
                   battle.field.allies.each([&](Actor& ally) {
                       bool& isFull = areFull[static_cast<size_t>(ally.originalSlotIndex)];
                       if (acts && !isFull && ally.hasSkill && !ally.isBlownAway() &&
                           reaches(battle, skill, effect, ally)) {
                           chargeSkill(ally.skill, byValue(effect, ally.skill));
                           isFull = ally.skill.remainingTurns <= 0;
                       }
                   });
               });
}

// Who can change into another character counts as that one, too.
void noteForms(Battle& battle) {
    battle.field.allies.each([&battle](Actor& ally) {
        ally.formGroupIds.clear();
        for (const CharacterRecord* const other : otherPersonsOf(battle, ally)) {
            ally.formGroupIds.push_back(other->characterGroupId);
        }
    });
}

// A ship may let the party begin with another share of its health.
void changeFirstHealth(Battle& battle) {
    TeamStatus& party = battle.field.status;
    eachActing(
        battle, CaptainEffect::StartHp, [&party](const PassiveSkill&, const PassiveEffect& effect) {
            if (effect.coefficient) {
                // Up to twice its most: what is beyond that lies on top of it.
                party.teamHp = std::clamp<int64_t>(scaled(party.teamHp, *effect.coefficient), 1,
                                                   std::max<int64_t>(1, 2 * party.totalMaxHp));
                party.isUnharmed &= *effect.coefficient >= 1;
            }
        });
    party.hpExtra = std::max<int64_t>(0, party.teamHp - party.totalMaxHp);
    party.settleHealth();
}

// How much health each of the party has at most, and all of them.
void workOutMostHealth(Battle& battle) {
    workOutSlotResults(battle);
    TeamStatus& party = battle.field.status;
    int64_t most = 0;
    battle.field.allies.each([&](Actor& ally) {
        ally.setMaxHealth(mostHealthOf(battle, ally));
        ally.setHealth(ally.parameter.maxHealth);
        most += ally.isBlownAway() ? 0 : ally.parameter.maxHealth;
    });
    party.totalMaxHpBefore = party.totalMaxHp;
    party.totalMaxHp =
        most == 0 ? 0 : std::max<int64_t>(0, most + party.addedMaxHp - party.decreasedMaxHp);
}

}  // namespace

int64_t drawnBonus(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
                   int turn) {
    const std::vector<int>& numbers = battle.quest.persistRandoms;
    constexpr int kStep = 13;
    const int owner = skill.owner ? skill.owner->originalSlotIndex + 1 : 0;
    const size_t place = kStep * owner + skill.slot * kStep / 2 + effect.place + turn;
    return drawn(effect.range, numbers.empty() ? 0 : numbers[place % numbers.size()]);
}

void setUpPassives(Battle& battle) {
    noteForms(battle);
    setUpCaptains(battle);
    setUpMembers(battle);
    setUpCrewSkills(battle);
    readQuestEffects(battle);
    Evaluators& evaluators = battle.evaluators;
    for (PassiveSkill& skill : evaluators.captains) {
        drawBonuses(battle, skill);
    }
    drawBonuses(battle, evaluators.ship);
    for (auto* const skills : {&evaluators.members, &evaluators.supporters}) {
        for (PassiveSkill& skill : *skills) {
            drawBonuses(battle, skill);
        }
    }
}

void refreshBonuses(Battle& battle, Outcome& outcome) {
    workOutMostHealth(battle);
    TeamStatus& party = battle.field.status;
    const int64_t excess = party.teamHp - party.hpExtra - party.totalMaxHp;
    if (excess > 0) {
        loseExcess(battle, excess, outcome);
    } else if (excess < 0 && party.teamHp > 0) {
        party.isUnharmed = false;
        party.hpExtra =
            std::min(party.hpExtra, std::max<int64_t>(0, party.teamHp - party.totalMaxHp));
    }
    party.settleHealth();
    // Before the first enemies stand there, no slot has been drawn that could become another one.
    if (battle.field.enemies.count([](const Actor&) { return true; }) > 0) {
        convertSlotsByCaptains(battle, outcome);
    }
    healthChanged(battle);
}

void beginWithBonuses(Battle& battle, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    // No slot has been drawn yet that captains could turn into another one.
    workOutMostHealth(battle);
    healthChanged(battle);
    party.teamHp = party.teamHpBefore = party.totalMaxHp;
    party.settleHealth();
    chargeSkills(battle);
    chargeByQuest(battle);
    shortenShipTurns(battle);
    changeFirstHealth(battle);
    party.initialHp = party.teamHp;
    healthChanged(battle);
    giveFirstSlots(battle, outcome);
}

}  // namespace Quest
