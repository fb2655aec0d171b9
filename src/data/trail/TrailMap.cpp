/*
 * Builds the map of a trail from the server's pages and tells how its places are joined. create
 * reads each grid, adds the master data for its kind, chooses the level that a quest shows, and
 * refuses a map with an empty column. Grids are kept by number, with 1 for the start and the
 * others in the order of the pages. Distances need the final width, so they are set after all
 * pages are read. isConnected rests on getLine, and that on countInColumn, so a change to the
 * column sizes moves the ways as well.
 */
#include "data/trail/TrailMap.h"

#include <algorithm>
#include <ranges>

#include "db/master/MstTrailGridBonus.h"
#include "db/master/MstTrailGridEvent.h"
#include "db/master/MstTrailGridFavorite.h"
#include "db/master/MstTrailGridQuest.h"
#include "db/master/MstTrailGridTreasure.h"
#include "db/master/MstTrailGridZurovezEraro.h"
#include "db/models/MasterTable.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

namespace {

// Bounds the positions that create accepts, and with them the size of its isFilled.
constexpr int kMostColumns = 100;

std::vector<int> readNumbers(yajl_val array) {
    std::vector<int> numbers;
    for (const yajl_val value : arrayItems(array)) {
        numbers.push_back(static_cast<int>(rizud::alt_json::ValueMediator::asInteger(value, -1)));
    }
    return numbers;
}

int rarityOf(const std::string& type) {
    // The colons keep "X::SuperRare" from matching "::Rare" as well. A type with none of these
    // endings counts as 1.
    return type.ends_with("::SuperRare")                            ? 3
           : type.ends_with("::Rare") || type.ends_with("::Strong") ? 2
                                                                    : 1;
}

// Each takes over what its table has, and is false without a row.

template <class Row, auto type>
bool takeRarity(TrailGrid& grid) {
    // The column is passed as a pointer to a member, because each of these tables has its own name
    // for it.
    const Row* const row = masterRow<Row>(grid.id);
    grid.rarity = row ? rarityOf(row->*type) : 1;
    return row;
}

template <class Row>
bool takeCharacter(TrailGrid& grid) {
    const Row* const row = masterRow<Row>(grid.id);
    grid.characterId = row ? static_cast<int>(row->characterId) : 0;
    return row;
}

bool takeQuest(TrailGrid& grid) {
    const auto* const row = masterRow<masterdb8::MstTrailGridQuest>(grid.id);
    const auto quest =
        row ? MstQuestModel::getQuestModel(static_cast<int>(row->questId)) : std::nullopt;
    // The row alone is not enough, the quest it names must exist too, and without it the grid
    // stays untouched. A quest is only looked up with a row, so row needs no test of its own in
    // here.
    if (quest) {
        grid.questId = static_cast<int>(row->questId);
        grid.difficultiesJson = row->difficultiesJson;
        grid.characterId = static_cast<int>(quest->bossCharacterId);
        grid.areaId = static_cast<int>(quest->areaId);
        grid.questName = quest->questName;
    }
    return quest.has_value();
}

struct KindRow {
    const char* name;
    TrailGrid::Kind kind;
    bool (*take)(TrailGrid& grid);
};

// A new kind of grid needs a line here. create passes over a type that has none, but refuses the
// whole map when take finds no master data.
constexpr KindRow kKindRows[] = {
    {"TrailGridTreasure", TrailGrid::Treasure,
     takeRarity<masterdb8::MstTrailGridTreasure,
                &masterdb8::MstTrailGridTreasure::trailGridTreasureType>},
    {"TrailGridFavorite", TrailGrid::Food,
     takeRarity<masterdb8::MstTrailGridFavorite,
                &masterdb8::MstTrailGridFavorite::trailGridFavoriteType>},
    {"TrailGridQuest", TrailGrid::Quest, takeQuest},
    {"TrailGridZurovezEraro", TrailGrid::Arena,
     takeRarity<masterdb8::MstTrailGridZurovezEraro,
                &masterdb8::MstTrailGridZurovezEraro::trailGridZurovezEraroType>},
    {"TrailGridEvent", TrailGrid::Character, takeCharacter<masterdb8::MstTrailGridEvent>},
    {"TrailGridBonus", TrailGrid::Bonus, takeCharacter<masterdb8::MstTrailGridBonus>}};

TrailGrid read(const ServerObject& json, int number) {
    const auto integer = [&json](const char* name) {
        return static_cast<int>(json.integer(name, -1));
    };
    // The kind, the distance and the fields of the master row are left to create. A missing
    // position becomes -1, which create then refuses.
    return {.number = number,
            .id = json.integer("trail_grid_id", -1),
            .column = integer("position_x"),
            .row = integer("position_y"),
            .isArrived = json.flag("arrived"),
            .isFinished = json.flag("finished"),
            .isReported = json.flag("battle_finished"),
            .result = integer("battle_result"),
            .levels = readNumbers(json.member("quest_levels")),
            .chosenLevel = integer("quest_level_index"),
            .rewards = readTrailRewards(json.member("rewards")),
            .rewardIndices = readNumbers(json.member("reward_indices")),
            .opponent = ArenaOpponents::readComputer(json.member("pirates_opponent"))};
}

// The next one above what was beaten, as long as the server offers it.
int chooseShownLevel(const TrailGrid& grid, int beaten) {
    using Levels = std::vector<int>;
    // The caller must have made sure that there are levels, since front needs at least one.
    const int first = grid.levels.front();
    // After the arrival with a chosen level, the level stored earlier is shown, so a win that
    // raises beaten does not change it on this grid. A stored value below 1 counts as none.
    if (grid.isArrived && grid.chosenLevel != -1) {
        const int stored = UserConditionModel::getTrailMapBeforeDefeatLevel(grid.id);
        return stored >= 1 ? stored : first;
    }
    if (grid.levels.size() != 3 || grid.levels == Levels{1, 30, 60}) {
        return first;
    }
    // Such a list shows its third level at once, whatever was beaten.
    if (first == 90 && grid.levels[1] == 150) {
        return grid.levels[2];
    }
    // With the levels 61, 62 and 63, a beaten 61 gives 62, and a beaten 63 stays at 63, as nothing
    // higher is offered. With nothing beaten it is 61.
    if (beaten >= 1 && grid.levels[2] == beaten) {
        return beaten;
    }
    return beaten >= 1 && std::ranges::count(grid.levels, beaten + 1) ? beaten + 1 : first;
}

}  // namespace

std::vector<TrailReward> readTrailRewards(yajl_val rewards) {
    std::vector<TrailReward> read;
    for (const yajl_val value : arrayItems(rewards)) {
        const ServerObject reward(value);
        read.push_back({reward.text("content_type"), reward.integer("content_id", -1),
                        static_cast<int>(reward.integer("quantity", -1))});
    }
    return read;
}

std::optional<TrailMap> TrailMap::create(const std::vector<JsonTree>& pages, const Levels& beaten) {
    TrailMap map;
    // The start gets no entry from the pages but the defaults of TrailGrid: column 1, row 1,
    // arrived and finished. The number is raised before its use, so the first grid of the pages is
    // 2.
    map.m_grids[1] = {};
    int number = 1;
    for (const JsonTree& page : pages) {
        for (const yajl_val value : ServerObject(page).items("user_trail_event_grids")) {
            const ServerObject json(value);
            TrailGrid grid = read(json, ++number);
            if (std::min(grid.column, grid.row) < 1 ||
                std::max(grid.column, grid.row) > kMostColumns) {
                return std::nullopt;
            }
            map.m_width = std::max(map.m_width, grid.column);
            map.m_height = std::max(map.m_height, grid.row);
            const auto* const kind =
                std::ranges::find(kKindRows, json.text("trail_grid_type"), &KindRow::name);
            if (kind == std::end(kKindRows)) {
                // An unknown type leaves a gap in the numbers, so the grids behind it keep theirs.
                // Its position has already counted for width and height, so the map is refused
                // below if nothing else stands in that column.
                continue;
            }
            grid.kind = kind->kind;
            if (!kind->take(grid)) {
                return std::nullopt;
            }
            if (grid.kind == TrailGrid::Quest && !grid.levels.empty()) {
                const auto level = beaten.find(grid.id);
                grid.shownLevel =
                    chooseShownLevel(grid, level == beaten.end() ? -1 : level->second);
                // Stored for the next time the map is built, when chooseShownLevel may read it
                // back. For a grid with a chosen level this mostly writes again what was just
                // read.
                UserConditionModel::setTrailMapBeforeDefeatLevel(grid.id, grid.shownLevel);
            }
            map.m_grids[number] = std::move(grid);
        }
    }
    // One longer than the width, so that a column is its own index. Index 0 belongs to no column
    // and is left out of the check.
    std::vector<bool> isFilled(static_cast<size_t>(map.m_width) + 1);
    for (TrailGrid& grid : map.m_grids | std::views::values) {
        grid.distance = map.m_width - grid.column;
        // Without a grid from the pages the width may lie below the start's column 1, and the min
        // keeps the index inside the vector. Such a map then fails the test of the width.
        isFilled[std::min(static_cast<size_t>(grid.column), isFilled.size() - 1)] = true;
    }
    // Nobody would get past an empty column.
    const bool isWhole = std::ranges::all_of(isFilled.begin() + 1, isFilled.end(), std::identity());
    return map.m_width > 1 && isWhole ? std::optional(std::move(map)) : std::nullopt;
}

const TrailGrid* TrailMap::find(int number) const {
    const auto grid = m_grids.find(number);
    return grid == m_grids.end() ? nullptr : &grid->second;
}

TrailGrid* TrailMap::find(int number) {
    // The cast is allowed because the map is not const in this overload. It saves a second copy of
    // the search.
    return const_cast<TrailGrid*>(std::as_const(*this).find(number));
}

// A fixed pattern, not a count of the grids that are there. With a height of 4 and a width of 7
// the columns hold 1, 2, 3, 4, 3, 2 and 1. A height outside 2 to 4 gives 0 for the inner columns.
int TrailMap::countInColumn(int column) const {
    if (column == 1 || column == m_width) {
        return 1;
    }
    if (column == 2 || column == m_width - 1) {
        return 2;
    }
    const bool isOdd = column % 2 != 0;
    switch (m_height) {
    case 2: return isOdd ? 1 : 2;
    case 3: return isOdd ? 3 : 2;
    case 4: return isOdd ? 3 : 4;
    default: return 0;
    }
}

int TrailMap::getCrewsGrid() const {
    // Goes from the highest number down, so the last grid reached is found first, not the start,
    // which is marked as arrived from the beginning.
    for (const auto& [number, grid] : m_grids | std::views::reverse) {
        if (grid.isArrived) {
            return number;
        }
    }
    return 1;
}

const TrailGrid* TrailMap::getGoal() const {
    for (const TrailGrid& grid : m_grids | std::views::values | std::views::reverse) {
        if (grid.isGoal()) {
            return &grid;
        }
    }
    return nullptr;
}

int TrailMap::getLine(const TrailGrid& grid) const {
    // Moves a shorter column towards the middle. The division drops a half: at height 4 a column
    // of 2 moves by 1, but a column of 3 by 0. isNextByLines makes up for that half by choosing
    // the side of the second way.
    return grid.row + (m_height - countInColumn(grid.column)) / 2;
}

bool TrailMap::isNextByLines(const TrailGrid& from, const TrailGrid& to) const {
    const bool isHeightOdd = m_height % 2 != 0;
    const bool isColumnOdd = from.column % 2 != 0;
    const int line = getLine(from);
    return getLine(to) == line || getLine(to) == line + (isHeightOdd != isColumnOdd ? 1 : -1);
}

bool TrailMap::isConnected(int from, int to) const {
    const TrailGrid* const start = find(from);
    const TrailGrid* const end = find(to);
    // Ways lead only into the column that follows, so the order of the arguments matters: a
    // connected pair gives false when it is swapped.
    if (!start || !end || end->column != start->column + 1) {
        return false;
    }
    // With an even number of columns some grids have no way by the lines; from there each will do.
    const bool hasWay = std::ranges::any_of(m_grids | std::views::values, [&](const auto& grid) {
        return grid.column == end->column && isNextByLines(*start, grid);
    });
    return !hasWay || isNextByLines(*start, *end);
}
