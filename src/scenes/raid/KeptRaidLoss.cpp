/*
 * Keeps a lost raid in storage and hands it back at most once, as a loaded record is cleared
 * before it is judged.
 */
#include "scenes/raid/KeptRaidLoss.h"

#include <algorithm>

#include "battle/data/Packing.h"
#include "data/InterruptedWork.h"
#include "data/raid/VinclaBattleEventDataManager.h"

static constexpr InterruptedWork<Quest::RaidQuest> kLoss(RecoverModel::VINCLA_BATTLE);

void keepRaidLoss(const Quest::RaidQuest& raid) {
    Quest::RaidQuest kept = raid;
    // Changed in a copy, so the caller's raid keeps its damage.
    kept.bossDamageAtLose = 0;
    kLoss.keep(kept);
}

std::optional<Quest::RaidQuest> takeRaidLoss() {
    using Type = Quest::RaidQuest::Type;
    // Asked before clear() removes the record.
    const bool isOfThisVersion = kLoss.exists();
    const auto raid = kLoss.load();
    if (!raid) {
        return std::nullopt;
    }
    // Before it is used: a damaged one must not come again.
    kLoss.clear();
    const auto& ids = VinclaBattleEventDataManager::getInstance().displayableEvents.getIds();
    const bool isShown = std::ranges::find(ids, raid->eventId) != ids.end();
    const bool isOwn = raid->questType == Type::Boss || raid->questType == Type::SuperBoss;
    // One failed condition is enough to drop the raid for good.
    return isOfThisVersion && isShown && isOwn ? raid : std::nullopt;
}
