/*
 * Finds a newcomer's place in one pass from the last place down to 0, so the empty place it
 * remembers ends up the lowest, while a match returns at once.
 */
#include "battle/actors/Party.h"

namespace Quest {

int Party::placeFor(int column, int row) const {
    int empty = -1;
    for (int place = PLACES - 1; place >= 0; --place) {
        const Actor* const actor = at(place);
        if (!actor) {
            empty = place;
        } else if (!actor->isLeft() &&
                   (actor->drop.kind == DropKind::None || actor->status.deathProcessed) &&
                   actor->transform.column == column && actor->transform.row == row) {
            return place;
        }
    }
    return empty;
}

}  // namespace Quest
