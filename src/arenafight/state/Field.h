#pragma once

#include "arenafight/data/FightDescription.h"
#include "arenafight/state/Motion.h"

// The decks on which fights take place: where cells lie, and how far things are from each other.
namespace arenafight {

constexpr Facing homeFacing(Team team) {
    return team == Team::Own ? Facing::Right : Facing::Left;
}

// Columns run to the right and slightly up, rows to the right and down.
Place placeOf(const Cell& cell);
// The existing cell nearest to a place.
Cell cellAt(const StageDescription& stage, const Place& place);
bool exists(const StageDescription& stage, const Cell& cell);

double pointsBetween(const Place& a, const Place& b);
// In cells, as ranges are told.
double distance(const Place& a, const Place& b);

// How far a target lies outside a range that is stretched by a factor; 0 within it.
double beyondRange(const Range& range, float stretch, const Place& origin, Facing facing,
                   const Place& target);

}  // namespace arenafight
