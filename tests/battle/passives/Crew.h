/*
 * Builds the small battle that the passive tests share: two allies, a supporter behind the second
 * and one enemy, with round numbers that make a plain blow 1000. A test hands out skills with
 * give, which stores them with their owner and sets the passives up again, and then asks blow for
 * the damage. The actors are linked to each other and to the battle once, in the constructor.
 */
#pragma once

#include <utility>
#include <vector>

#include "battle/actors/Battle.h"
#include "battle/passives/Bonuses.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/Slots.h"
#include "tests/battle/SkillEntries.h"

// Skills that work by themselves, and whom they work for.
namespace Quest {

using Texts = Arguments::Texts;

// Places fill columns of three: place 4 stands in column 2, row 2. No defence and an attack of
// 1000 leave later factors easy to read from the damage.
inline engine::Ref<Actor> fighter(Team team, int place) {
    auto actor = engine::Ref<Actor>::adopt(new Actor());
    CharacterParameter& parameter = actor->parameter;
    parameter.characterId = place + 1;
    parameter.attack = parameter.baseAttack = 1000;
    parameter.defense = 0;
    parameter.health = parameter.maxHealth = parameter.baseMaxHealth = 10'000;
    actor->team = team;
    actor->originalSlotIndex = actor->slotIndex = place;
    actor->transform.column = place / 3 + 1;
    actor->transform.row = place % 3 + 1;
    actor->memberSkillEnabled = actor->leaderSkillEnabled = actor->potentialSkillEnabled = true;
    return actor;
}

// The member can be a friend's captain.
enum class Whose { Captain, Friend, Member, Potential, Supporter, Ship };

// A captain, a member with a supporter, and an enemy.
struct Crew {
    Crew() {
        captain->parameter.isLeader = true;
        supporter->supportedActor = member.get();
        member->supportActor = supporter.get();
        battle.field.allies.set(0, captain);
        battle.field.allies.set(1, member);
        battle.field.supports.set(1, supporter);
        battle.field.enemies.set(0, enemy);
        TeamStatus& party = battle.field.status;
        // Two allies of 10'000 each; the supporter adds nothing.
        party.teamHp = party.conditionHp = party.totalMaxHp = 20'000;
        // High enough that ordinary blows don't fell him and end a test early.
        enemy->parameter.health = enemy->parameter.maxHealth = 1'000'000'000;
        battle.taps.targetActor = enemy.get();
    }
    // Replaces what the same owner had, conditions included, and leaves the others' skills alone.
    // The friend's mark stays on the member once it was set. Supporters end up Shown, so a test
    // that needs them Armed must say so afterwards.
    void give(Whose whose, std::vector<SkillEffect> effects,
              std::vector<SkillCondition> conditions = {}) {
        if (whose == Whose::Ship) {
            battle.quest.shipSkill.effects = std::move(effects);
            battle.quest.shipSkill.conditions = std::move(conditions);
        } else {
            member->parameter.isFriendLeader |= whose == Whose::Friend;
            PassiveSkillState& skill = whose == Whose::Captain     ? captain->leaderSkill
                                       : whose == Whose::Friend    ? member->leaderSkill
                                       : whose == Whose::Member    ? member->memberSkills[0]
                                       : whose == Whose::Potential ? member->potentialSkills[0]
                                                                   : supporter->supportSkill;
            skill.setEffects(std::move(effects));
            skill.conditions = std::move(conditions);
            supporter->hasSupportSkill = !supporter->supportSkill.effects.empty();
            supporter->supportSkill.supportState = SupportState::Shown;
        }
        setUpPassives(battle);
    }
    // Slot results are worked out afresh first, so changes made since the last blow count. Health
    // isn't taken off, and repeated blows meet the same party.
    int64_t blow(bool isOfEnemy = false) {
        workOutSlotResults(battle);
        Outcome outcome;
        Actor& attacker = isOfEnemy ? *enemy : *member;
        Actor& target = isOfEnemy ? *member : *enemy;
        return dealtBy(battle, {.attacker = attacker, .target = target, .tap = tap}, outcome)
            .damage;
    }

    Battle battle;
    engine::Ref<Actor> captain = fighter(Team::Allies, 0);
    engine::Ref<Actor> member = fighter(Team::Allies, 1);
    engine::Ref<Actor> supporter = fighter(Team::Allies, 1);
    engine::Ref<Actor> enemy = fighter(Team::Enemies, 0);
    Tap tap;
};

}  // namespace Quest
