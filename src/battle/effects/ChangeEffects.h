#pragma once

#include "battle/actors/Orders.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/OfCharacter.h"
#include "engine/Geometry.h"

class RZSSPlayer;

namespace Quest {

class Actor;
class CharacterScElm;

// Whether the character is in no other form.
bool isItself(const Actor& actor);
// The light in which the character takes another form.
void showNewForm(BattleRun& run, const Actor& actor, orders::ChangeSign sign);

// Another character takes its place, out of a flash, and runs into dust. Tells how many ticks that
// lasts.
void showReplacing(BattleRun& run, const Actor& actor);
int showDust(BattleRun& run, CharacterScElm& character);
// Marks the slots that it leaves as they are, if its skill keeps some. Tells how long that lasts.
int showKeptSlots(BattleRun& run, const Actor& changed);
// The character that a skill has brought leaves again.
void showReplacedBack(BattleRun& run, CharacterScElm& character);
// The character runs on as it looks now, whatever becomes of it; ever fainter if it fades. Of a
// combined party nobody is seen to leave.
struct LastRun {
    engine::Point to;
    int ticks = 0;
    bool fades = false;
    // At its goal it fades for so long.
    int ticksThere = 0;
};
void letRunOn(BattleRun& run, CharacterScElm& character, const LastRun& way);

// A captain goes to where the other one stood.
void showExchange(BattleRun& run, const Actor& actor, const Actor& other);
// They had changed places when the battle was saved.
void showExchanged(BattleRun& run);

// Circles from one captain to the other before they change places, and stays with him.
class ExchangeCursor : public BaseScreenElement, public OfCharacter {
public:
    ExchangeCursor(BattleRun& run, const Actor& actor, const Actor& other);
    void tick() override;
    const Actor& bearer() const override { return m_actor; }
    // For so many ticks it announces the exchange.
    int ticksAhead() const { return m_start + 2 * m_length; }
    // The exchange is over: from now on it only marks its captain.
    void rest();

private:
    engine::Point pointAt(float share) const;

    const Actor& m_actor;
    engine::Point m_from;
    engine::Point m_to;
    RZSSPlayer* m_player;
    // The tick in which it sets out.
    int m_start = 0;
    // It is in a hurry where no skill is shown.
    bool m_isFast;
    int m_length;
    int m_ticks = 0;
};

}  // namespace Quest
