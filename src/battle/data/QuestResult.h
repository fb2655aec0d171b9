#pragma once

#include <cstdint>
#include <vector>

#include "battle/data/FieldLists.h"

namespace Quest {

// What a battle counts for the screens after it.
struct QuestResult {
    // One for each ally, by originalSlotIndex, as it was when an enemy fell last.
    std::vector<int> maxValuePerSlot = std::vector<int>(6, 0);
    std::vector<float> mapGameAttackBuffPerSlot = std::vector<float>(6, 0);
    std::vector<float> mapGameAttackDebuffPerSlot = std::vector<float>(6, 0);
    std::vector<float> intrusionAttackBuffPerSlot = std::vector<float>(6, 0);
    std::vector<int> defeatsPerWave;
    std::vector<int> turnsPerWave;
    std::vector<int64_t> damagePerWave;
    // Wave x 10,000,000 + skill.
    std::vector<int> skillUses;
    int defeatCount = 0;

    // By wave, from 0. Waves in which nothing happened are filled in.
    void addDamage(int wave, int64_t damage);
    void addDefeat(int wave);
    void setTurns(int wave, int turns);
    void addSkillUse(int wave, int skillId);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.maxValuePerSlot, self.mapGameAttackBuffPerSlot,
                   self.mapGameAttackDebuffPerSlot, self.intrusionAttackBuffPerSlot,
                   self.defeatsPerWave, self.turnsPerWave, self.damagePerWave, self.skillUses,
                   self.defeatCount);
    }
};

// A ranking among friends that the quest counts for, and the player's score in it.
struct FellowRank {
    enum class Type {
        None = 0,
        Composite = 1,
        StrongAttacks = 2,
        AllyDamage = 3,
        BattleDamage = 4,
        TurnDamage = 5,
        ListedEnemies = 7,
    };

    int rankingId = 0;
    int scoreCategory = 0;
    Type rankingType = Type::None;
    Arguments args;
    int64_t score = 0;
    int64_t allyDamageTotal = 0;
    int64_t totalDamageInBattle = 0;
    int64_t maxTurnTotalDamage = 0;
    int overDamageAttackCount = 0;
    int64_t listedEnemyDamage = 0;
    std::vector<uint64_t> enemyIds;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.rankingId);
        field(self.scoreCategory);
        field(self.rankingType, "type");
        field(self.args);
        field(self.score);
        field(self.allyDamageTotal);
        field(self.totalDamageInBattle);
        field(self.maxTurnTotalDamage);
        field(self.overDamageAttackCount);
        field(self.listedEnemyDamage);
        field(self.enemyIds, "enemy_ids");
    }
};

}  // namespace Quest
