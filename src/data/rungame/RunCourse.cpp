/*
 * Builds the rules and contents of a run. load starts from the defaults of the struct, overwrites
 * them with what the master data hold for the event, and puts in the built-in set when no pattern
 * was found. The lists hang together by ids: a pattern names groups, and a part of a group holds
 * either a Part value or the id of an enemy, which findEnemy looks up. The filter on enemies runs
 * last, so it works on read and built-in ones alike.
 */
#include "data/rungame/RunCourse.h"

#include <algorithm>

#include "db/master/MstRunGameComboRate.h"
#include "db/master/MstRunGameEnemy.h"
#include "db/master/MstRunGamePart.h"
#include "db/models/Rows.h"
#include "db/models/master/rungame/MstRunGameEventModel.h"
#include "db/models/master/rungame/MstRunGameModel.h"
#include "db/models/master/rungame/MstRunGamePlacementModel.h"

using masterdb9::MstRunGameComboRate;
using masterdb9::MstRunGameEnemy;
using masterdb9::MstRunGamePart;

namespace {

void takeValues(RunCourse& course, const MstRunGameModel& row) {
    // Casts to the type of the field that is filled, so a fraction is cut off where the field is
    // an int. decltype(value) is a reference here, hence the removal.
    const auto take = [](auto& value, const auto& column) {
        value = static_cast<std::remove_reference_t<decltype(value)>>(column.value());
    };
    take(course.jumpPower, row.playerJumpPower);
    take(course.fallPower, row.playerFallPower);
    take(course.doubleJumpSpeed, row.playerCanDoubleJumpYSpeed);
    take(course.attackDistance, row.attackDistance);
    take(course.collisionDistance, row.collisionDistance);
    take(course.baseSpeed, row.baseSpeed);
    take(course.mostSpeed, row.maxGameSpeed);
    take(course.speedUpScore, row.speedUpScore);
    take(course.perfectScore, row.tapScorePerfect);
    take(course.greatScore, row.tapScoreGreat);
    take(course.goodScore, row.tapScoreGood);
    take(course.perfectFrames, row.tapPerfectFrame);
    take(course.greatFrames, row.tapGreatFrame);
    take(course.coinScore, row.crellScore);
    take(course.treasureScore, row.treasureScore);
    take(course.time, row.maxGameTime);
    take(course.penalty, row.damagePenaltyTime);
    take(course.stop, row.damageStopTime);
    take(course.protection, row.damageNonCollisionTime);
    take(course.pause, row.spawnMinSpanTime);
    take(course.meatAfter, row.meatIntervalTimeMin);
    take(course.meatUntil, row.meatIntervalTimeMax);
    take(course.meatRecovery, row.meatRecoveryTime);
    take(course.mostMeat, row.meatMaxCount);
    // An empty list leaves the default backgrounds in place.
    if (auto backgrounds = row.getBackgroundPrefixes(); !backgrounds.empty()) {
        course.backgrounds = std::move(backgrounds);
    }
}

std::vector<RunCourse::Enemy> readEnemies() {
    std::vector<RunCourse::Enemy> enemies;
    for (const auto& row : findRows<MstRunGameEnemy>().all()) {
        // changesLane depends on whether the gimmick text is there at all; its content isn't
        // looked at.
        enemies.push_back({.id = static_cast<int>(row.serverId),
                           .characterId = static_cast<int>(row.characterId),
                           .nextDifficulty = row.nextDifficult,
                           .rate = static_cast<float>(row.scoreRate),
                           .changesLane = !row.gimmickJson->empty()});
    }
    return enemies;
}

std::vector<RunCourse::Group> readGroups() {
    std::vector<RunCourse::Group> groups;
    for (const auto& row : findRows<MstRunGamePart>().all()) {
        const int id = static_cast<int>(row.groupId);
        // Rows hold one part each and may come in any order of groups: the group ids 4, 7, 4 give
        // group 4 with two parts and group 7 with one.
        auto group = std::ranges::find(groups, id, &RunCourse::Group::id);
        if (group == groups.end()) {
            // insert may move the elements, so the iterator that it returns has to replace the old
            // one before the part is added below.
            group = groups.insert(group, {.id = id});
        }
        group->parts.push_back({row.positionX, row.positionY, static_cast<int>(row.objectType)});
    }
    return groups;
}

std::vector<RunCourse::Pattern> readPatterns(const MstRunGameEventModel& event) {
    std::vector<RunCourse::Pattern> patterns;
    // Patterns are limited to those that the event names, while enemies and groups are read whole.
    for (const auto& row : findRows<MstRunGamePlacementModel>(MstRunGamePlacementModel::ServerId.in(
                                                                  event.parsePlacementPatternIds()))
                               .all()) {
        patterns.push_back({.id = row.serverId,
                            .difficulties = row.parseDifficultyList(),
                            .category = row.category,
                            .neededDefeats = row.needDefeatNormalEnemyCount,
                            .length = row.nextSpawnLength,
                            .groups = row.parsePartGroupIds(),
                            .weight = row.weight});
    }
    return patterns;
}

}  // namespace

RunCourse RunCourse::load(int64_t eventId, const std::function<bool(int)>& isShown) {
    RunCourse course;
    // Without an event the defaults stay, and the empty patterns lead to the built-in set below.
    if (const auto event = MstRunGameEventModel::findRunGameEventModelByEventId(eventId)) {
        if (const auto row =
                findRows<MstRunGameModel>(MstRunGameModel::ServerId == event->runGameId).first()) {
            takeValues(course, *row);
        }
        course.enemies = readEnemies();
        course.groups = readGroups();
        course.patterns = readPatterns(*event);
        const auto rates = findRows<MstRunGameComboRate>(
                               MstRunGameComboRate::ServerId.in(event->parseComboRateIds()))
                               .all();
        // The default rate covers combos from 0 to 9999 and would win in findRate, which takes the
        // first match. If the event names no rates the list stays empty and findRate gives null.
        course.comboRates.clear();
        for (const auto& row : rates) {
            course.comboRates.push_back(
                {row.minComboCount, row.maxComboCount, static_cast<float>(row.scoreRate)});
        }
    }
    // This replaces enemies and groups too, because the built-in patterns refer to the built-in
    // ids. Values and combo rates that were read for the event stay.
    if (course.patterns.empty()) {
        course.buildIn();
    }
    // Groups keep the parts of enemies that are dropped here, so findEnemy can give null for an id
    // that a group still names.
    std::erase_if(course.enemies,
                  [&isShown](const Enemy& enemy) { return !isShown(enemy.characterId); });
    return course;
}

// The pointer leads into the vector: it holds as long as the course lives and its enemies aren't
// changed.
const RunCourse::Enemy* RunCourse::findEnemy(int id) const {
    const auto enemy = std::ranges::find(enemies, id, &Enemy::id);
    return enemy == enemies.end() ? nullptr : &*enemy;
}

const RunCourse::ComboRate* RunCourse::findRate(int combo) const {
    // Both ends belong to the range, and the first match wins if ranges overlap. With the default
    // rate 9999 still matches, but 10000 gives null.
    const auto rate = std::ranges::find_if(comboRates, [combo](const ComboRate& each) {
        return each.least <= combo && combo <= each.greatest;
    });
    return rate == comboRates.end() ? nullptr : &*rate;
}

void RunCourse::buildIn() {
    // In the order id, character, next difficulty, rate. 1001 has 0 as next difficulty and is no
    // boss; the other three are.
    enemies = {{1001, 187, 0, 1}, {1002, 1357, 2, 2}, {1003, 10496, 3, 3}, {1004, 13627, 3, 4}};
    // Each part is x, y and type. In group 1 a wide hole and a coin share x 1, and the type 1001
    // is the id of an enemy.
    groups = {{1, {{1, 0, WideHole}, {1, 2, Coin}, {4, 1, 1001}}},
              {2, {{0, 1, Coin}, {1, 1, Coin}, {2, 1, Coin}, {3, 1, Coin}, {4, 1, Meat}}},
              {3, {{4, 2, 1002}}},
              {4, {{4, 1, 1003}}},
              {5, {{4, 1, 1004}}}};
    // boss(0) is category 11, boss(1) 12 and boss(2) 13.
    const auto boss = [](int number) { return Pattern::FirstBoss + number; };
    // In the order id, difficulties, category, needed defeats, length, groups; the weight stays 1.
    // Pattern 5 belongs to difficulty 1, asks for 2 defeats and brings group 3 with enemy 1002,
    // whose next difficulty is 2.
    patterns = {{1, {1}, Pattern::Normal, 0, 10, {1}},
                {2, {2}, Pattern::Normal, 0, 10, {1, 1}},
                {3, {3}, Pattern::Normal, 0, 10, {1, 1}},
                {4, {0}, Pattern::MeatComes, 0, 10, {2}},
                {5, {1}, boss(0), 2, 10, {3}},
                {6, {2}, boss(1), 2, 10, {4}},
                {7, {3}, boss(2), 3, 10, {5}}};
}
