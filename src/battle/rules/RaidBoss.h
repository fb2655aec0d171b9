#pragma once

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"

namespace Quest {

// The greatest boss of a raid, which comes once the others are beaten.
inline bool isGreatestBoss(const Battle& battle, const Actor& enemy) {
    const RaidQuest& raid = battle.quest.raid;
    return raid.questType == RaidQuest::Type::SuperBoss &&
           std::cmp_equal(enemy.parameter.userCharacterId, raid.bossQuestEnemyId);
}

// Others may have wounded him since the player chose him.
inline void takeGreatestBoss(QuestData& quest) {
    RaidQuest& raid = quest.raid;
    if (raid.questType != RaidQuest::Type::SuperBoss) {
        return;
    }
    for (const Wave& wave : quest.waves) {
        for (const CharacterRecord& enemy : wave.characters) {
            if (std::cmp_equal(enemy.userCharacterId, raid.bossQuestEnemyId)) {
                raid.bossMaxHp = enemy.health;
                raid.bossHp = enemy.ai.initHealth > 0 ? enemy.ai.initHealth : enemy.health;
            }
        }
    }
}

// What the party has taken off a raid's boss, as the server counts it for a battle that isn't won.
inline int64_t damageToBoss(const Battle& battle) {
    const Actor* boss = battle.field.enemies.find([&battle](const Actor& enemy) {
        return std::cmp_equal(enemy.parameter.userCharacterId, battle.quest.raid.bossQuestEnemyId);
    });
    if (!boss) {
        return 0;
    }
    // The greatest one comes into each battle with what the last has left him.
    const auto& [full, left] = std::pair(
        isGreatestBoss(battle, *boss) ? boss->parameter.initialHealth : boss->parameter.maxHealth,
        std::max<int64_t>(boss->parameter.health, 1));
    return std::max<int64_t>(full - left, 0);
}

}  // namespace Quest
