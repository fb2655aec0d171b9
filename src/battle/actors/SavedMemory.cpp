/*
 * Gathers what a battle must remember beyond its single actors, and puts it back into a field. The
 * constructor reads the team's status, the allies and the enemies; copyToAllies and copyToEnemies
 * restore their own side separately. Actors are noted by the number of their place, never by
 * pointer, so the field must already hold its actors when the values return.
 */
#include "battle/actors/SavedMemory.h"

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"

namespace Quest {

namespace {

constexpr int kSkills = std::tuple_size_v<decltype(Actor::memberSkills)>;

}  // namespace

// The lists for allies have their full size from the start, because they are written by index: an
// ally's originalSlotIndex must lie within 0 to 5. Empty places keep default values.
SavedMemory::SavedMemory(const LastingMemory& memory, const BattleField& field)
    : lasting(memory),
      superCoopBoostLevels(field.status.superCoopBoostLevels),
      usesOfOtherSkills(kSkills * Party::PLACES),
      partners(Party::PLACES),
      skillConditionLimit(field.status.skillConditionLimit),
      skillConditionUses(field.status.skillConditionUses),
      renkoAdded(Party::PLACES),
      keepsAilmentDamageUp(
          field.status.state(StateKind::SecondAilmentDamageUp).keptByAilmentDamageUp),
      multiBattleSkillEffects(field.status.multiBattleSkillEffects),
      conditionHp(field.status.conditionHp) {
    field.allies.each([this](const Actor& ally) {
        renkoAdded[ally.originalSlotIndex] = ally.uniqueParameter.renkoAddedThisTurn;
        for (int skill = 0; skill < kSkills; ++skill) {
            // One row of six places for each skill: skill 2 of the ally at place 3 goes to 2 * 6 +
            // 3 = 15.
            usesOfOtherSkills[skill * Party::PLACES + ally.originalSlotIndex] =
                ally.memberSkills[skill].usesOfOtherSkills;
        }
        for (const WeakPointer<Actor>& partner : ally.status.superCooperationMembers) {
            // A partner who no longer exists is left out.
            if (partner) {
                partners[ally.originalSlotIndex].push_back(partner->originalSlotIndex);
            }
        }
    });
    field.enemies.each([this](const Actor& enemy) {
        if (enemy.abnormalState.formidableFlag) {
            formidableEnemies.push_back(enemy.originalSlotIndex);
        }
    });
}

void SavedMemory::copyToAllies(BattleField& field) const {
    TeamStatus& party = field.status;
    party.superCoopBoostLevels = superCoopBoostLevels;
    party.skillConditionLimit = skillConditionLimit;
    party.skillConditionUses = skillConditionUses;
    party.state(StateKind::SecondAilmentDamageUp).keptByAilmentDamageUp = keepsAilmentDamageUp;
    party.multiBattleSkillEffects = multiBattleSkillEffects;
    // A negative value means that none was saved, and the party keeps its own.
    party.conditionHp = conditionHp < 0 ? party.conditionHp : conditionHp;
    for (size_t i = 0; i < renkoAdded.size() && i < Party::PLACES; ++i) {
        if (Actor* const ally = field.allies.at(static_cast<int>(i))) {
            ally->uniqueParameter.renkoAddedThisTurn = renkoAdded[i];
        }
    }
    int place = 0;
    for (const auto& uses : usesOfOtherSkills) {
        // Undoes the index of the constructor: 15 % 6 is place 3, and 15 / 6 is skill 2. Entries
        // beyond the last skill are passed over.
        Actor* const ally = field.allies.at(place % Party::PLACES);
        if (ally && place / Party::PLACES < kSkills) {
            ally->memberSkills[place / Party::PLACES].usesOfOtherSkills = uses;
        }
        ++place;
    }
    for (size_t i = 0; i < partners.size() && i < Party::PLACES; ++i) {
        Actor* const owner = field.allies.at(static_cast<int>(i));
        for (const int partner : partners[i]) {
            // A number outside the places finds nobody and is skipped.
            Actor* const ally = field.allies.at(partner);
            if (owner && ally) {
                // Adds to the partners that the owner already has, so his list should be empty
                // before.
                owner->status.superCooperationMembers.emplace_back(ally);
            }
        }
    }
}

void SavedMemory::copyToEnemies(BattleField& field) const {
    field.enemies.each([this](Actor& enemy) {
        // Sets the flag both ways: an enemy that isn't in the list loses it.
        enemy.abnormalState.formidableFlag = contains(formidableEnemies, enemy.originalSlotIndex);
    });
}

}  // namespace Quest
