/*
 * Answers each question with the value that stands for no boost: 1 as a factor, -1 as a cost, 0 as
 * a rate. So isBoosted and isBoostedInArena come out false.
 */
#include "data/event/EventCharacterBoosts.h"

#include "framework/core/Log.h"

double EventCharacterBoosts::getCoefficient(int) {
    notBuilt("characters that events make stronger");
    return 1;
}

double EventCharacterBoosts::getRaidCoefficient(int) {
    notBuilt("characters that raids make stronger");
    return 1;
}

int EventCharacterBoosts::getArenaCost(int) {
    notBuilt("characters that the arena's events make cheaper");
    return -1;
}

double EventCharacterBoosts::getTrailDropRate(int) {
    notBuilt("characters that find more on trails");
    return 0;
}
