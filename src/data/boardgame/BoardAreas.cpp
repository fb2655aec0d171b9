/*
 * Builds the areas of the board game from the master data, tells and counts the player's progress
 * in them, and computes the numbers that grow with laps. An area is put together from its own row,
 * its boss rows, an intruder and the points of their quests, so find() and ofLeague() run several
 * queries for each. Progress belongs to the event that MapGameEventDataManager names at the time
 * of the call. BoardNumbers needs no data and works on its arguments alone.
 */
#include "data/boardgame/BoardAreas.h"

#include <algorithm>
#include <cmath>

#include "data/boardgame/BoardMap.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/quest/QuestBonuses.h"
#include "db/master/MstMapGameBoss.h"
#include "db/master/MstMapGameEventMapGame.h"
#include "db/master/MstMapGameIntrusionEnemy.h"
#include "db/models/PhoneNote.h"
#include "db/models/Rows.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/user/UserMapGameLibraryModel.h"

using masterdb5::MstMapGame;
using masterdb5::MstMapGameBoss;
using masterdb5::MstMapGameEventMapGame;
using masterdb5::MstMapGameIntrusionEnemy;

namespace {

// A boss whose quest is unknown gives 0 points and stays in the area.
int pointsOf(int64_t questId) {
    const auto quest = MstQuestModel::getQuestModel(static_cast<int>(questId));
    return quest ? quest->availableTreasurePoint.value() : 0;
}

BoardArea build(const MstMapGame& row) {
    BoardArea area{.row = row};
    for (const auto& boss : findRows<MstMapGameBoss>(MstMapGameBoss::MapGameId == area.id())
                                .orderBy(MstMapGameBoss::Sequence)
                                .all()) {
        area.bosses.push_back({.id = boss.serverId,
                               .characterId = boss.characterId,
                               .questId = boss.questId,
                               .trademarkId = boss.overwriteTrademarkId,
                               .isLast = boss.lastBoss,
                               .points = pointsOf(boss.questId)});
    }
    using Intruder = MstMapGameIntrusionEnemy;
    // An area has at most one intruder, the first row found. Without a row both messages stay
    // empty as well.
    if (const auto intruder = findRows<Intruder>(Intruder::MapGameId == area.id()).first()) {
        constexpr int kSomebody = 8;  // for one without a character
        area.intruder = BoardBoss{
            .id = intruder->serverId,
            .characterId = intruder->characterId < 1 ? kSomebody : intruder->characterId.value(),
            .questId = intruder->questId,
            .trademarkId = intruder->overwriteTrademarkId,
            .isIntruder = true,
            .points = pointsOf(intruder->questId)};
        area.obstacleMessage = intruder->obstacleMessage;
        area.birdMessage = intruder->treasurebirdMessage;
    }
    return area;
}

int currentEvent() {
    return MapGameEventDataManager::getInstance().getEventId();
}

// Entries are kept by event and area, so the same area starts a new count in another event.
std::optional<korveldb::UserMapGameLibrary> libraryOf(int mapGameId) {
    using Library = korveldb::UserMapGameLibrary;
    return findRows<Library>(Library::MapGameEventId == currentEvent() &&
                             Library::MapGameId == mapGameId)
        .first();
}

// Adds the base times the coefficient for each lap after the first, then keeps the result between
// least and most. A base of 100000 on lap 3 with 0.7 gives 100000 + 2 * 100000 * 0.7 = 240000.
int64_t grow(int64_t base, int lapLevel, double coefficient, int64_t least, int64_t most) {
    double value = static_cast<double>(base);
    if (lapLevel >= 1) {
        // A float's 0.7 is a little less than that.
        constexpr double kMillion = 1'000'000;
        // Six decimals restore the 0.7. With the float's 0.69999999 the example above would end at
        // 239999, as the cast cuts off the fraction.
        const double exact = std::round(coefficient * kMillion) / kMillion;
        // The small addition lifts a product that lands just under a whole number, again because
        // of the cast.
        value += (lapLevel - 1) * value * exact + 0.0001;
    }
    // The inner clamp comes before the cast, since a double beyond the range of int64_t has no
    // defined result there.
    return std::clamp(static_cast<int64_t>(std::clamp(value, -1e15, 1e15)), least, most);
}

}  // namespace

// The pointer leads into bosses, so it holds only as long as this area lives and the vector isn't
// changed.
const BoardBoss* BoardArea::lastBoss() const {
    const auto last = std::ranges::find(bosses, true, &BoardBoss::isLast);
    return last == bosses.end() ? nullptr : &*last;
}

int BoardArea::countBossesOnTheWay() const {
    return static_cast<int>(std::ranges::count(bosses, false, &BoardBoss::isLast));
}

int BoardArea::getRollStamina() const {
    constexpr int kHalfStamina = 2;
    const auto bonus = findBoardGameBonus(currentEvent());
    const int stamina = row.requiredMapGameStamina;
    // Half is rounded up: 5 becomes 3, and a cost of 1 stays 1 instead of turning free.
    return bonus && bonus->bonusId == kHalfStamina ? (stamina + 1) / 2 : stamina;
}

std::optional<BoardArea> BoardAreas::find(int mapGameId) {
    const auto row = findRows<MstMapGame>(MstMapGame::ServerId == mapGameId).first();
    return row ? std::optional(build(*row)) : std::nullopt;
}

// Reads just the area's row, without the bosses that find() would gather. 0 means that neither the
// map nor a row names an island.
int BoardAreas::getIsland(const BoardMap& map, int mapGameId) {
    if (map.islandId > 0) {
        return map.islandId;
    }
    const auto row = findRows<MstMapGame>(MstMapGame::ServerId == mapGameId).first();
    return row ? row->islandId.value() : 0;
}

std::vector<BoardArea> BoardAreas::ofLeague(int leagueId) {
    const auto ids = findRows<MstMapGameEventMapGame>(MstMapGameEventMapGame::LeagueId == leagueId)
                         .all(&MstMapGameEventMapGame::mapGameId);
    std::vector<BoardArea> areas;
    // The order comes from the areas' own sequence, not from that of the ids.
    for (const MstMapGame& row :
         findRows<MstMapGame>(MstMapGame::ServerId.in(ids)).orderBy(MstMapGame::Sequence).all()) {
        areas.push_back(build(row));
    }
    return areas;
}

bool BoardAreas::isNew(int mapGameId) {
    return UserMapGameLibraryModel::isNewMapGame(currentEvent(), mapGameId);
}

bool BoardAreas::isCleared(int mapGameId) {
    return UserMapGameLibraryModel::isClearMapGame(currentEvent(), mapGameId);
}

bool BoardAreas::isOpen(int mapGameId) {
    return UserMapGameLibraryModel::isOpenMapGame(currentEvent(), mapGameId);
}

// The first voyage to an area creates its entry; countClear() only raises one that exists, so a
// voyage has to be counted here first.
void BoardAreas::countTry(int mapGameId) {
    auto entry = libraryOf(mapGameId);
    if (!entry) {
        entry.emplace();
        entry->mapGameEventId = currentEvent();
        entry->mapGameId = mapGameId;
    }
    entry->counter = entry->counter + 1;
    keepNote([&entry] { entry->update(); });
}

void BoardAreas::countClear(int mapGameId) {
    if (auto entry = libraryOf(mapGameId)) {
        entry->clearCounter = entry->clearCounter + 1;
        keepNote([&entry] { entry->update(); });
    }
}

// Made from the quest rather than from a boss row, so the id stays 0 and isLast false.
BoardBoss BoardAreas::findBoss(int questId, int enemyCharacterId) {
    const auto quest = MstQuestModel::getQuestModel(questId);
    return {.characterId = quest ? quest->bossCharacterId.value() : enemyCharacterId,
            .questId = questId,
            .points = quest ? quest->availableTreasurePoint.value() : 0};
}

int64_t BoardNumbers::getAttack(int64_t base, int lapLevel, double coefficient) {
    return grow(base, lapLevel, coefficient, 1, 20'000'000);
}

int64_t BoardNumbers::getStamina(int64_t base, int lapLevel, double coefficient) {
    return grow(base, lapLevel, coefficient, 1, 999'999'999'999);
}

int64_t BoardNumbers::getPoints(int64_t base, int lapLevel, double coefficient) {
    return grow(base, lapLevel, coefficient, 0, 99'999'999);
}

float BoardNumbers::getSign(float trigger, float boost) {
    return std::ceil((std::max(trigger, 1.f) * std::max(boost, 1.f) - 0.000001f) * 100) / 100;
}

// A debuff is expected as a negative number; a positive one is ignored, as is a negative buff. A
// roll of 6 with 2 and -3 makes 5 steps, and at least one step remains.
int BoardNumbers::getSteps(int roll, int buff, int debuff) {
    return std::clamp(roll + std::max(buff, 0) + std::min(debuff, 0), 1, 99);
}
