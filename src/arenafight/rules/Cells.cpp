/*
 * Finds cells for standing, striking, retreating and entering, and ways between them. The simple
 * searches try fixed lists of offsets or scan columns and rows, and take the first cell that fits,
 * so the order of the lists is part of the rules. WaySearch goes outwards from the start in rounds
 * and remembers what each cell has cost. Some searches ask who stands on a cell, others use a set
 * of taken cells, in which the fallen can count too.
 */
#include "arenafight/rules/Cells.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <span>

#include "arenafight/state/Field.h"

namespace arenafight {
namespace {

using Offsets = std::span<const Cell>;
using CellSet = std::bitset<COLUMNS * ROWS>;

// The two strike lists mirror both columns and rows: {-1, 1} here is {1, -1} there. In the lists
// of neighbours below, only the columns are mirrored.
constexpr Cell kStrikeFromLeft[]{{-1, 0}, {-1, 1}, {-1, -1}, {0, -1}};
constexpr Cell kStrikeFromRight[]{{1, 0}, {1, -1}, {1, 1}, {0, 1}};
constexpr Cell kNextLeftFirst[]{{-1, 0}, {-1, 1}, {-1, -1}, {0, 1},
                                {0, -1}, {1, -1}, {1, 1},   {1, 0}};
constexpr Cell kNextRightFirst[]{{1, 0},  {1, 1},   {1, -1}, {0, 1},
                                 {0, -1}, {-1, -1}, {-1, 1}, {-1, 0}};
// Two columns back, then one, then three; the other team tries three before one.
constexpr Cell kBackLeft[]{{-2, 0},  {-2, -1}, {-2, 1},  {-1, 0}, {-1, 1},
                           {-1, -1}, {-3, 0},  {-3, -1}, {-3, 1}};
constexpr Cell kBackRight[]{{2, 0}, {2, -1}, {2, 1},  {3, 0}, {3, -1},
                            {3, 1}, {1, 0},  {1, -1}, {1, 1}};
// This order settles which of two equally near cells a way tries first.
constexpr Cell kWays[]{{1, 0}, {-1, 0}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}, {0, 1}, {0, -1}};

Cell operator+(const Cell& a, const Cell& b) {
    return {a.column + b.column, a.row + b.row};
}

// The fallen keep their cells until somebody takes their place.
CellSet takenCells(const FightState& fight) {
    CellSet taken;
    for (const Team team : kTeams) {
        for (const FighterId id : fight.field[team]) {
            if (!fight[id].isOut()) {
                taken.set(indexOf(fight[id].cell));
            }
        }
    }
    return taken;
}

bool isFree(const FightState& fight, const CellSet& taken, const Cell& cell) {
    // exists comes first, so that indexOf is asked only for cells of the stage.
    return exists(fight.stage(), cell) && !taken[indexOf(cell)];
}

int backwards(Team team) {
    return team == Team::Own ? -1 : 1;
}

// Widens step by step, one frontier after the other, until a free neighbour is the goal.
class WaySearch {
public:
    // The front and the taken cells are read once, so a search is good for one state of the field.
    // A cost of -1 marks a cell not reached yet.
    WaySearch(const FightState& fight, Team team, const Cell& goal)
        : m_fight(fight),
          m_team(team),
          m_goal(goal),
          m_front(frontColumn(fight, opponentOf(team))),
          m_taken(takenCells(fight)) {
        m_costs.fill(-1);
    }

    // The first round that comes upon the goal as a free neighbour ends the search, even if a
    // later one could be cheaper. The way returned begins with the start and ends with the goal.
    std::vector<Cell> from(const Cell& start) {
        std::vector<Node> frontier{{start, {}, 0}};
        while (!frontier.empty()) {
            m_next.clear();
            for (const Node& node : frontier) {
                if (widen(node.cell, node.cost, node.way)) {
                    return m_way;
                }
            }
            frontier.swap(m_next);
        }
        return {};
    }

private:
    struct Node {
        Cell cell;
        std::vector<Cell> way;
        int cost = 0;
    };

    // Free neighbours come first, each kind by how near it is to the goal.
    bool widen(const Cell& cell, int cost, std::vector<Cell> way) {
        // A step costs 1, onto a taken cell 101. A cell reached through somebody for 102 is
        // therefore entered again when a free way gets there later for 5.
        constexpr int kThroughOthers = 100;
        // The cell one step before this one; at the start there is none, and {-1, -1} stands for
        // it.
        const Cell before = way.empty() ? Cell{-1, -1} : way.back();
        way.push_back(cell);
        for (const Cell& next : neighbours(cell, false)) {
            if (tryCell(next, cost, way, before)) {
                return true;
            }
        }
        for (const Cell& next : neighbours(cell, true)) {
            tryCell(next, cost + kThroughOthers, way, before);
        }
        return false;
    }

    std::vector<Cell> neighbours(const Cell& cell, bool isTaken) const {
        std::vector<Cell> found;
        for (const Cell& way : kWays) {
            const Cell next = cell + way;
            if (exists(m_fight.stage(), next) && m_taken[indexOf(next)] == isTaken) {
                found.push_back(next);
            }
        }
        // Squared distance orders as well as the true one. The sort must be stable: with the goal
        // at {5, 2}, {4, 3} and {4, 1} both have 2, and kWays puts {4, 3} first.
        std::ranges::stable_sort(found, {}, [this](const Cell& next) {
            const int columns = next.column - m_goal.column;
            const int rows = next.row - m_goal.row;
            return columns * columns + rows * rows;
        });
        return found;
    }

    // A goal on which somebody stands doesn't end the search, but stays part of the ways that are
    // tried after it.
    bool tryCell(const Cell& cell, int cost, std::vector<Cell>& way, const Cell& before) {
        if (cell == m_goal) {
            way.push_back(cell);
            m_way = way;
            return true;
        }
        // No stepping straight back. A cell beyond the opponents' front is refused too, unless it
        // lies in the column of the cell before the current one. With their front at column 6, own
        // fighters are refused 7 but not 6.
        if (cell == before || (cell.column != before.column && isBehindFront(cell))) {
            return false;
        }
        // Enters a known cell again only for a lower cost; without this the rounds would go on for
        // ever.
        int& known = m_costs[indexOf(cell)];
        if (known >= 0 && known <= cost + 1) {
            return false;
        }
        known = cost + 1;
        m_next.push_back({cell, way, known});
        return false;
    }

    bool isBehindFront(const Cell& cell) const {
        return m_team == Team::Own ? cell.column > m_front : cell.column < m_front;
    }

    const FightState& m_fight;
    Team m_team;
    Cell m_goal;
    int m_front;
    CellSet m_taken;
    std::array<int, COLUMNS * ROWS> m_costs;
    std::vector<Node> m_next;
    std::vector<Cell> m_way;
};

}  // namespace

FighterId standingOn(const FightState& fight, const Cell& cell, Team team) {
    for (const FighterId id : fight.field[team]) {
        if (fight[id].stands() && fight[id].cell == cell) {
            return id;
        }
    }
    return NOBODY;
}

FighterId standingOn(const FightState& fight, const Cell& cell) {
    const FighterId own = standingOn(fight, cell, Team::Own);
    return own != NOBODY ? own : standingOn(fight, cell, Team::Other);
}

int frontColumn(const FightState& fight, Team team) {
    // If nobody of the team stands, the start value is returned: 0 for the own team, 100 for the
    // other.
    constexpr int kNobodyThere = 100;
    int front = team == Team::Own ? 0 : kNobodyThere;
    for (const FighterId id : fight.field[team]) {
        if (fight[id].stands()) {
            const int column = fight[id].cell.column;
            front = team == Team::Own ? std::max(front, column) : std::min(front, column);
        }
    }
    return front;
}

std::optional<Cell> cellToStrikeFrom(const FightState& fight, const Fighter& fighter,
                                     const Cell& target, Facing facing, bool mustBeFree) {
    const Offsets offsets = facing == Facing::Left ? Offsets(kStrikeFromRight) : kStrikeFromLeft;
    for (const Cell& offset : offsets) {
        // The stride stretches columns but not rows: with a stride of 2, {-1, 1} becomes two
        // columns to the left and one row on.
        const Cell cell = target + Cell{offset.column * fighter.stride(), offset.row};
        if (exists(fight.stage(), cell) && !(mustBeFree && standingOn(fight, cell) != NOBODY)) {
            return cell;
        }
    }
    return std::nullopt;
}

std::optional<Cell> freeNeighbour(const FightState& fight, const Fighter& fighter, const Cell& cell,
                                  Facing facing) {
    const Offsets offsets = facing == Facing::Left ? Offsets(kNextRightFirst) : kNextLeftFirst;
    for (const Cell& offset : offsets) {
        const Cell next = cell + offset;
        const FighterId there = standingOn(fight, next);
        // His own cell counts as free, so he can stay where he is.
        if (exists(fight.stage(), next) && (there == NOBODY || there == fighter.id)) {
            return next;
        }
    }
    return std::nullopt;
}

Cell freeCellBehind(const FightState& fight, Team team, const Cell& cell) {
    const CellSet taken = takenCells(fight);
    // Scans a whole column from the middle outwards before going one back. For the own team at {4,
    // 2} the order is row 2, 1, 3, 0 and so on in column 4, then the same in column 3. Rows off
    // the stage are refused by isFree.
    for (int back = 0; back < COLUMNS; ++back) {
        for (int aside = 0; aside < ROWS; ++aside) {
            for (const int row : {cell.row - aside, cell.row + aside}) {
                const Cell tried{cell.column + back * backwards(team), row};
                if (isFree(fight, taken, tried)) {
                    return tried;
                }
            }
        }
    }
    return cell;
}

Cell cellToRetreatTo(const FightState& fight, Team team, const Cell& cell) {
    const CellSet taken = takenCells(fight);
    // The own team at {5, 1} tries {3, 1}, {3, 0} and {3, 2} first. If none of the nine offsets is
    // free, the wider scan begins at the cell itself.
    for (const Cell& offset : team == Team::Own ? Offsets(kBackLeft) : Offsets(kBackRight)) {
        if (isFree(fight, taken, cell + offset)) {
            return cell + offset;
        }
    }
    return freeCellBehind(fight, team, cell);
}

std::optional<Cell> cellToEnter(const FightState& fight, const Fighter& fighter) {
    // Unlike takenCells, this counts everybody else on the field, even those who are out, and
    // leaves out the one who enters.
    CellSet taken;
    for (const Team team : kTeams) {
        for (const FighterId id : fight.field[team]) {
            if (id != fighter.id) {
                taken.set(indexOf(fight[id].cell));
            }
        }
    }
    // Looks from his column towards his own side first, then towards the opponents.
    for (const int direction : {backwards(fighter.team), -backwards(fighter.team)}) {
        for (int away = 0; away < COLUMNS; ++away) {
            const int column = fighter.cell.column + away * direction;
            for (int aside = 0; aside < ROWS; ++aside) {
                for (const int row : {fighter.cell.row - aside, fighter.cell.row + aside}) {
                    if (isFree(fight, taken, {column, row})) {
                        return Cell{column, row};
                    }
                }
            }
        }
    }
    return std::nullopt;
}

std::vector<Cell> findWay(const FightState& fight, Team team, const Cell& from, const Cell& to) {
    // An empty way can also mean that he is there already.
    return from == to ? std::vector<Cell>() : WaySearch(fight, team, to).from(from);
}

}  // namespace arenafight
