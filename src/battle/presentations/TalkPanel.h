#pragma once

#include "battle/elements/BaseScreenElement.h"
#include "battle/flow/Waits.h"

class RZSSPlayer;

namespace Quest {

struct EnemyAct;

// What an enemy tells at length: a face with a text, or a picture. Everybody waits until it has
// been read; it stays after that, until the next one with its number takes its place.
class TalkPanel : public BaseScreenElement {
public:
    TalkPanel(BattleRun& run, const EnemyAct& act, int ticks, bool waitsForTap);

    int number() const { return m_number; }
    void tick() override;
    bool message(const Message& message) override;

private:
    void addSpeaker(const EnemyAct& act, const engine::Point& point);

    int m_number;
    int m_ticksLeft;
    bool m_waitsForTap;
    RZSSPlayer* m_balloon = nullptr;
    Waits::Hold m_wait;
};

// Shows the act's panel, or closes the one that has its number.
void talk(BattleRun& run, const EnemyAct& act, int ticks, bool waitsForTap);

}  // namespace Quest
