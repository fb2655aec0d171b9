/*
 * Turns one ally into a fortress that the others sit in, and undoes it again. raiseFortress marks
 * the party's status, sets everyone's place and then changes the form; the later steps find the
 * ally through fortressActor. fallFortress clears the status, sends the allies home and gives the
 * fortress its form back. endBrokenFortress leads there once the health is used up, so the health
 * must be above 0 for the fortress to stand.
 */
#include "battle/special/Fortress.h"

#include "battle/actors/Battle.h"
#include "battle/actors/FillActor.h"
#include "battle/rules/Forms.h"
#include "battle/rules/Outcome.h"
#include "battle/special/Readiness.h"
#include "engine/Geometry.h"

namespace Quest {
namespace {

// It stays one until it falls.
constexpr int kForGood = 999;

engine::Point pointOf(const Arguments& arguments, const char* x, const char* y) {
    return {static_cast<float>(arguments.number(x)), static_cast<float>(arguments.number(y))};
}

}  // namespace

void raiseFortress(Battle& battle, Actor& fortress, const Arguments& places, Outcome& outcome) {
    const engine::Point place = pointOf(places, "fortress_position_x", "fortress_position_y");
    const engine::Point door = pointOf(places, "door_position_x", "door_position_y");
    const engine::Point landing = pointOf(places, "landing_position_x", "landing_position_y");
    const engine::Point rear = pointOf(places, "rear_position_x", "rear_position_y");
    FortressStatus& status = battle.field.status;
    status.fortressActive = true;
    status.fortressSlot = fortress.slotIndex;
    battle.field.allies.each([&](Actor& ally) {
        const bool isFortress = &ally == &fortress;
        // The door is an offset from the fortress: a place of (100, 50) and a door of (10, -5) put
        // the others at (110, 45).
        const engine::Point stand = isFortress ? place : place + door;
        CharacterPlace& own = ally.transform;
        own.x = own.currentX = stand.x;
        own.y = own.currentY = stand.y;
        if (isFortress) {
            ally.status.fortressRearX = rear.x;
            ally.status.fortressRearY = rear.y;
        } else {
            // Nobody sees them inside.
            own.scale = own.currentScale = 0;
            // The seat keeps the bare offset, not the sum that the ally was placed at.
            ally.status.fortressSeatX = door.x;
            ally.status.fortressSeatY = door.y;
            ally.status.fortressLandingX = landing.x;
            ally.status.fortressLandingY = landing.y;
        }
    });
    // Has to be set before takeForm, which isn't told a form and gets only the actor to go by.
    fortress.uniqueAbnormalState.transformTurns = kForGood;
    takeForm(battle, fortress, outcome);
    // Taps for a cooperation made before the change are dropped, and the partners are worked out
    // for the new places.
    replanCooperation(battle);
}

void bringFortressForward(Battle& battle, Outcome& outcome) {
    if (Actor* const fortress = battle.field.fortressActor()) {
        outcome.entries.push_back(Order{fortress, orders::FortressMove{}});
    }
}

void fallFortress(Battle& battle, Outcome& outcome) {
    // Fetched before the status is cleared, because the form has to be undone further down.
    // Without a fortress the status is cleared all the same, but nobody is moved.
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
        // A slot beyond the deck has no record to go home by; a negative one becomes a huge size_t
        // and fails too. Such an ally still gets the order to leave.
        if (place < records.size()) {
            sendHome(ally, records[place]);
            // Those inside were given a scale of 0, so it comes back from the record.
            ally.transform.scale = static_cast<float>(records[place].scale);
        }
        outcome.entries.push_back(Order{&ally, orders::LeaveFortress{}});
    });
    fortress->uniqueAbnormalState.transformTurns = 0;
    takeForm(battle, *fortress, outcome, orders::ChangeSign::None);
    replanCooperation(battle);
}

void endBrokenFortress(Battle& battle, Outcome& outcome) {
    const FortressStatus& status = battle.field.status;
    // A fallen fortress also has a health of 0, so without fortressActive it would fall again at
    // every call.
    if (status.fortressActive && status.fortressHealth <= 0) {
        fallFortress(battle, outcome);
    }
}

}  // namespace Quest
