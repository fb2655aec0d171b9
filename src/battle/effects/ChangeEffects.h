#pragma once

#include "battle/elements/BaseScreenElement.h"

class RZSSPlayer;

namespace Quest {

class Actor;
class CharacterScElm;

// The light in which the character takes another form.
void showNewForm(BattleRun& run, const Actor& actor);

// Another character takes its place: first a flash, then dust, while the old one leaves. They tell
// how many ticks they take.
int showSwapBegin(BattleRun& run, const Actor& actor);
int showSwap(BattleRun& run, CharacterScElm& character);

// A captain goes to where the other one stood.
void showExchange(BattleRun& run, const Actor& actor, const Actor& other);

// Circles from one captain to the other while they change places, and stays with him.
class ExchangeCursor : public BaseScreenElement {
public:
    ExchangeCursor(BattleRun& run, const Actor& actor, const Actor& other);
    void tick() override;

private:
    engine::Point pointAt(float share) const;

    const Actor& m_actor;
    engine::Point m_from;
    engine::Point m_to;
    RZSSPlayer* m_player;
    // When it sets out.
    int m_start = 0;
    int m_ticks = 0;
};

}  // namespace Quest
