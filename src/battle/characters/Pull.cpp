/*
 * Lets a puller strike without running: pull() puts him on a fixed stand at once and orders the
 * target to him, and letGo() ends that with a second order.
 */
#include "battle/characters/Pull.h"

#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "battle/taps/Timing.h"

namespace Quest {

bool isPuller(const Actor& actor) {
    return actor.team == Team::Allies && actor.parameter.attackType == 1;
}

void pull(const BattleRun& run, Actor& puller, const Actor& target) {
    constexpr engine::Point kStand{150, 280};
    puller.transform.currentX = kStand.x;
    puller.transform.currentY = kStand.y;
    CharacterScElm* const character = run.elements->character(target);
    if (character && !isParalysed(puller)) {
        character->order(orders::Pull{&puller});
    }
}

void letGo(const BattleRun& run, const Actor* target) {
    // The null check comes first, so a caller without a target may pass nullptr.
    CharacterScElm* const character =
        target && target->status.pulled ? run.elements->character(*target) : nullptr;
    if (character) {
        character->order(orders::LetGo());
    }
}

}  // namespace Quest
