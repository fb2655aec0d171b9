/*
 * Works out the ways by which sheltered allies leave the fortress and return to it. Seat and
 * landing are offsets in the status of each ally, added to where the fortress stands at that
 * moment.
 */
#include "battle/characters/FortressWays.h"

#include <algorithm>

#include "battle/actors/Battle.h"

namespace Quest {
namespace {

// The field of this actor must have a fortress, since its actor is dereferenced unchecked. Callers
// can ask isSheltered first.
engine::Point fromFortress(const Battle& battle, const Actor& actor, float x, float y) {
    const CharacterPlace& place = battle.fieldOf(actor).fortressActor()->transform;
    return {place.currentX + x, place.currentY + y};
}

}  // namespace

bool isFortress(const Battle& battle, const Actor& actor) {
    return battle.fieldOf(actor).fortressActor() == &actor;
}

bool isSheltered(const Battle& battle, const Actor& actor) {
    return actor.team == Team::Allies && battle.fieldOf(actor).fortressActor() &&
           !isFortress(battle, actor);
}

// Moves the actor to the door and shrinks him at once, before the way is made, so the run starts
// there and not at his old position.
Way wayOut(const Battle& battle, Actor& actor) {
    constexpr float kSmall = 0.2f;
    constexpr float kSpeed = 0.7f;
    const CharacterStatus& own = actor.status;
    const engine::Point door = fromFortress(battle, actor, own.fortressSeatX, own.fortressSeatY);
    actor.transform.currentX = door.x;
    actor.transform.currentY = door.y;
    actor.transform.currentScale = kSmall;
    Way way = wayTo(actor, fromFortress(battle, actor, own.fortressLandingX, own.fortressLandingY),
                    kSpeed);
    way.growsSmoothly = true;
    return way;
}

Way wayIn(const Battle& battle, const Actor& actor) {
    const CharacterStatus& own = actor.status;
    Way way = wayTo(actor, fromFortress(battle, actor, own.fortressSeatX, own.fortressSeatY));
    way.scale = 0;
    return hurried(way);
}

Way hurried(Way way) {
    constexpr int kMostTicks = 8;
    // A way of 20 ticks is cut to 8, while one of 5 stays as it is.
    way.ticks = std::min(way.ticks, kMostTicks);
    return way;
}

}  // namespace Quest
