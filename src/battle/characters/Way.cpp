/*
 * Works out where a character goes to strike and how long it walks there. placeToStrike finds a
 * point beside the target and keeps it within the width of the screen, placeToJoin shifts that
 * point for those who strike along, and wayTo turns a destination into a Way with its number of
 * ticks.
 */
#include "battle/characters/Way.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Actor.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

constexpr float kOffsetStep = 20;

// From the middle of the target, by how near the attacker goes.
float distanceOf(const Actor& attacker, const Actor& target) {
    const float screen = UtilityForKorvel::getWinSize().width;
    const float own = attacker.parameter.unitWidth();
    const float its = target.parameter.unitWidth();
    // Half of both widths is the distance at which the two just touch: 100 and 200 wide give 150.
    const float touching = (own + its) / 2;
    switch (attacker.parameter.attackDestination) {
    case 0: return touching * 0.7f;
    case 1: return touching;
    case 2: return std::min(touching * 1.8f, (screen - own) / 2);
    case 3: return std::min(touching * 2.1f, screen / 2 + own * 0.2f);
    default: return 0;
    }
}

}  // namespace

Way wayTo(const Actor& actor, const engine::Point& to, float speed) {
    const auto& place = actor.transform;
    const float length = std::hypot(to.x - place.currentX, to.y - place.currentY);
    const float perTick = std::max(1, actor.parameter.movementSpeed) * speed;
    // At least one tick, even if it is there already. 300 points at 4 a tick take 75.
    return {to, 1, std::max(1, static_cast<int>(std::lround(length / perTick)))};
}

engine::Point placeToStrike(const Actor& attacker, const Actor& target) {
    // Never nearer than half the target's width, which is also what an unlisted attackDestination
    // comes to.
    const float distance =
        std::max(distanceOf(attacker, target), target.parameter.unitWidth() / 2.0f);
    const float side = attacker.transform.reverse ? 1 : -1;
    const float offset = attacker.parameter.attackDestinationOffset * kOffsetStep *
                         (attacker.team == Team::Allies ? 1 : -1);
    const float x = target.transform.currentX + side * distance + offset;
    return {std::clamp(x, 0.0f, UtilityForKorvel::getWinSize().width), target.transform.currentY};
}

engine::Point placeToJoin(const Actor& attacker, const Actor& target) {
    const int place = attacker.status.tapOrder % 3;
    const auto step = static_cast<float>(place + 1);
    const float up = 20 + 10 * step;
    // Places 0, 1 and 2 shift by (-8, 30), (-16, -40) and (-24, 50), so three in a row don't
    // overlap.
    return placeToStrike(attacker, target) + engine::Point{-8 * step, place == 1 ? -up : up};
}

}  // namespace Quest
