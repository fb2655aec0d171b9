#pragma once

#include <utility>

#include "battle/actors/Battle.h"

namespace Quest {

// The greatest boss of a raid, which comes once the others are beaten.
inline bool isGreatestBoss(const Battle& battle, const Actor& enemy) {
    const RaidQuest& raid = battle.raid;
    return raid.questType == RaidQuest::Type::SuperBoss &&
           std::cmp_equal(enemy.parameter.userCharacterId, raid.bossQuestEnemyId);
}

}  // namespace Quest
