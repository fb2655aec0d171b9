#include "battle/actors/SavedMemory.h"

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"

namespace Quest {

namespace {

constexpr int kSkills = std::tuple_size_v<decltype(Actor::memberSkills)>;

}  // namespace

SavedMemory::SavedMemory(const LastingMemory& memory, const BattleField& field)
    : lasting(memory),
      superCoopBoostLevels(field.status.superCoopBoostLevels),
      usesOfOtherSkills(kSkills * Party::PLACES) {
    field.allies.each([this](const Actor& ally) {
        for (int skill = 0; skill < kSkills; ++skill) {
            usesOfOtherSkills[skill * Party::PLACES + ally.originalSlotIndex] =
                ally.memberSkills[skill].usesOfOtherSkills;
        }
    });
    field.enemies.each([this](const Actor& enemy) {
        if (enemy.abnormalState.formidableFlag) {
            formidableEnemies.push_back(enemy.originalSlotIndex);
        }
    });
}

void SavedMemory::copyToAllies(BattleField& field) const {
    field.status.superCoopBoostLevels = superCoopBoostLevels;
    int place = 0;
    for (const auto& uses : usesOfOtherSkills) {
        Actor* const ally = field.allies.at(place % Party::PLACES);
        if (ally && place / Party::PLACES < kSkills) {
            ally->memberSkills[place / Party::PLACES].usesOfOtherSkills = uses;
        }
        ++place;
    }
}

void SavedMemory::copyToEnemies(BattleField& field) const {
    field.enemies.each([this](Actor& enemy) {
        enemy.abnormalState.formidableFlag = contains(formidableEnemies, enemy.originalSlotIndex);
    });
}

}  // namespace Quest
