#pragma once

#include "battle/elements/Effect.h"
#include "ui/elements/ShakeNode.h"

class RZSSPlayer;

namespace Quest {

// What a map does all the time, such as a storm: it lies over the field, and shakes it while nobody
// strikes.
class MapWeather : public BaseScreenElement {
public:
    explicit MapWeather(BattleRun& run);

    void tick() override;

private:
    RZSSPlayer* m_player = nullptr;
    ShakeNode m_shake;
};

// What lies over the battle besides: the stage's own air, and a state that makes the map hurt.
void addAmbience(BattleRun& run);
void showMapState(BattleRun& run);
// Before the map strikes or heals at a turn's end: row after row is thrown back.
void showMapStrike(BattleRun& run);

}  // namespace Quest
