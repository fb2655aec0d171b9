/*
 * Gives each ally a position in one shared, shuffled list, so that draws repeat as long as list
 * and positions are kept.
 */
#include "battle/actors/PersistRandoms.h"

#include <numeric>

#include "battle/actors/Battle.h"

namespace Quest {

namespace {

constexpr int kCount = 100;

void moveOn(Actor& actor) {
    int& place = actor.abnormalState.persistRandom;
    // The list is a ring: after place 99 comes 0.
    place = (place + 1) % kCount;
}

}  // namespace

void shufflePersistRandoms(Battle& battle) {
    std::vector<int>& numbers = battle.quest.persistRandoms;
    numbers.resize(kCount);
    std::iota(numbers.begin(), numbers.end(), 0);
    for (int last = kCount - 1; last > 0; --last) {
        std::swap(numbers[last], numbers[battle.random.below(last + 1)]);
    }
    battle.field.allies.each(
        [&battle](Actor& ally) { ally.abnormalState.persistRandom = battle.random.below(kCount); });
}

int drawPersistRandom(Battle& battle, Actor& actor) {
    const std::vector<int>& numbers = battle.quest.persistRandoms;
    const int place = actor.abnormalState.persistRandom;
    // This also catches a list that hasn't been filled yet; the ally's place then stays as it is.
    if (place < 0 || place >= static_cast<int>(numbers.size())) {
        return battle.random.below(kCount);
    }
    moveOn(actor);
    // The number comes from the place held before moving on.
    return numbers[place];
}

void movePersistRandoms(Battle& battle) {
    battle.field.allies.each(moveOn);
}

}  // namespace Quest
