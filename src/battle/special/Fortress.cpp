#include "battle/special/Fortress.h"

#include "battle/actors/Battle.h"
#include "battle/rules/Forms.h"
#include "battle/rules/Outcome.h"
#include "battle/special/Readiness.h"
#include "engine/Geometry.h"

namespace Quest {
namespace {

// It stays one until it falls.
constexpr int FOR_GOOD = 999;

void sendHome(Actor& ally, const engine::Point& place, float scale, Outcome& outcome) {
    ally.transform.x = place.x;
    ally.transform.y = place.y;
    ally.transform.scale = scale;
    outcome.entries.push_back(Order{&ally, orders::ComeBack{}});
}

engine::Point pointOf(const Arguments& arguments, const char* x, const char* y) {
    return {static_cast<float>(arguments.number(x)), static_cast<float>(arguments.number(y))};
}

}  // namespace

void raiseFortress(Battle& battle, Actor& fortress, const Arguments& places, Outcome& outcome) {
    const engine::Point place = pointOf(places, "fortress_position_x", "fortress_position_y");
    const engine::Point door = place + pointOf(places, "door_position_x", "door_position_y");
    FortressStatus& status = battle.field.status;
    status.fortressActive = true;
    status.fortressSlot = fortress.slotIndex;
    battle.field.allies.each([&](Actor& ally) {
        const bool isFortress = &ally == &fortress;
        sendHome(ally, isFortress ? place : door, isFortress ? ally.transform.scale : 0, outcome);
    });
    fortress.uniqueAbnormalState.transformTurns = FOR_GOOD;
    takeForm(battle, fortress, outcome);
    replanCooperation(battle);
}

void fallFortress(Battle& battle, Outcome& outcome) {
    Actor* const fortress = battle.field.fortressActor();
    FortressStatus& status = battle.field.status;
    status.fortressActive = false;
    status.fortressHealth = status.fortressMaxHealth = 0;
    if (!fortress) {
        return;
    }
    const std::vector<CharacterRecord>& records = battle.quest.allyDeck.members;
    battle.field.allies.each([&](Actor& ally) {
        const auto place = static_cast<size_t>(ally.slotIndex);
        if (place < records.size()) {
            const CharacterRecord& record = records[place];
            sendHome(ally, {static_cast<float>(record.x), static_cast<float>(record.y)},
                     static_cast<float>(record.scale), outcome);
        }
    });
    fortress->uniqueAbnormalState.transformTurns = 0;
    takeForm(battle, *fortress, outcome);
    replanCooperation(battle);
}

void endBrokenFortress(Battle& battle, Outcome& outcome) {
    const FortressStatus& status = battle.field.status;
    if (status.fortressActive && status.fortressHealth <= 0) {
        fallFortress(battle, outcome);
    }
}

}  // namespace Quest
