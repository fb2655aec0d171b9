#pragma once

#include <optional>
#include <vector>

#include "arenafight/state/FightState.h"

// Where fighters can stand and walk. The searches differ in the order of their cells; that order
// decides fights.
namespace arenafight {

// Who stands on a cell, of either team or of one; nobody else counts.
FighterId standingOn(const FightState& fight, const Cell& cell);
FighterId standingOn(const FightState& fight, const Cell& cell, Team team);

// The furthest column that a team has taken towards the other one.
int frontColumn(const FightState& fight, Team team);

// A cell from which the fighter can strike at another cell.
std::optional<Cell> cellToStrikeFrom(const FightState& fight, const Fighter& fighter,
                                     const Cell& target, Facing facing, bool mustBeFree);
// A neighbour on which nobody else stands.
std::optional<Cell> freeNeighbour(const FightState& fight, const Fighter& fighter, const Cell& cell,
                                  Facing facing);
// Further and further back; the cell itself if all are taken.
Cell freeCellBehind(const FightState& fight, Team team, const Cell& cell);
// Where a team steps back to after an act.
Cell cellToRetreatTo(const FightState& fight, Team team, const Cell& cell);
// Where somebody comes onto the field.
std::optional<Cell> cellToEnter(const FightState& fight, const Fighter& fighter);

// The cells of a way, both ends among them; empty if there is none.
std::vector<Cell> findWay(const FightState& fight, Team team, const Cell& from, const Cell& to);

}  // namespace arenafight
