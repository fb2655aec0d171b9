/*
 * Groups the characters of an event's score rows by the numeric value of their coefficient, so
 * that "1.5" and "1.50" make one boost, and lets the map's order put the smallest first.
 */
#include "data/arena/ScoreBoosts.h"

#include <cstdlib>
#include <map>

#include "db/master/MstAssaultRumbleEventCharacterScore.h"
#include "db/models/Rows.h"
#include "framework/core/UtilityForDateTime.h"

std::vector<ScoreBoost> getScoreBoosts(int64_t eventId, int64_t now) {
    using Row = masterdb10::MstAssaultRumbleEventCharacterScore;
    std::map<double, ScoreBoost> boosts;
    const auto rows = findRows<Row>(Row::AssaultRumbleEventId == eventId).orderBy(Row::CharacterId);
    for (const Row& row : rows.all()) {
        // A row whose start is still ahead is left out; the unset time counts as begun.
        if (row.startAt > now && row.startAt != UtilityForDateTime::getUnsetTime()) {
            continue;
        }
        ScoreBoost& boost = boosts[std::strtod(row.coefficient.value().c_str(), nullptr)];
        // The first row gives the group its text.
        if (boost.characterIds.empty()) {
            boost.coefficient = row.coefficient;
        }
        boost.characterIds.push_back(row.characterId);
    }
    std::vector<ScoreBoost> result;
    for (auto& [factor, boost] : boosts) {
        result.push_back(std::move(boost));
    }
    return result;
}
