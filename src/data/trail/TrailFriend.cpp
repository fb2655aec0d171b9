/*
 * Joins the master data of the trail's characters with what a run holds of them. loadAll makes one
 * TrailFriend for each row of the grid events and takes food and friendship from the run, and
 * takeLevel turns the friendship into a level, the progress within it and the boosts. The result
 * is a copy and does not follow later changes of the run.
 */
#include "data/trail/TrailFriend.h"

#include "db/master/MstTrailCharacterEvent.h"
#include "db/master/MstTrailCharacterLevel.h"
#include "db/models/MasterTable.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/trail/MstTrailGridEventModel.h"

namespace {

void takeLevel(TrailFriend& character, int experience) {
    const masterdb8::MstTrailCharacterLevel* reached = nullptr;
    for (const auto& row : masterTable<masterdb8::MstTrailCharacterLevel>().all()) {
        // The highest level whose lower bound is reached wins, whatever the order of the rows.
        if (row.trailGridEventId == character.eventId && row.minExp <= experience &&
            (!reached || row.level.value() > reached->level.value())) {
            reached = &row;
        }
    }
    if (!reached) {
        return;
    }
    // Equal bounds mark the top level, where span and experience are both 1, which makes isAtBest
    // true. Below it, a level from 100 to 199 with 150 points gives a span of 100 and an
    // experience of 50.
    const bool isHighest = reached->minExp == reached->maxExp;
    character.level = reached->level;
    character.span = isHighest ? 1 : reached->maxExp - reached->minExp + 1;
    character.experience = isHighest ? 1 : experience - reached->minExp;
    character.boosts = {reached->trademarkBuffStr, reached->trademarkBuffDex,
                        reached->trademarkBuffQck, reached->trademarkBuffPsy,
                        reached->trademarkBuffInt};
}

}  // namespace

std::vector<TrailFriend> TrailFriend::loadAll(const TrailRun& run) {
    std::vector<TrailFriend> friends;
    for (const auto& row : masterTable<masterdb8::MstTrailGridEvent>().allByKey()) {
        const int event = static_cast<int>(row.serverId);
        const int character = static_cast<int>(row.characterId);
        TrailFriend known{.eventId = event,
                          .characterId = character,
                          .name = MstCharacterModel::getCharacterName(character),
                          .description = row.description,
                          .food = run.getFood(event)};
        takeLevel(known, run.getFriendship(event));
        for (const auto& offered : masterTable<masterdb8::MstTrailCharacterEvent>().allByKey()) {
            if (offered.trailGridEventId == event) {
                known.events.push_back(*TrailEffect::load(offered.serverId));
            }
        }
        for (const TrailEffect& effect : run.getEffects()) {
            // The first effect that is not used up wins, as 0 means that none was found yet.
            if (effect.characterEventId == event && !effect.isUsedUp && known.eventInForce == 0) {
                known.eventInForce = effect.id;
            }
        }
        friends.push_back(std::move(known));
    }
    return friends;
}
