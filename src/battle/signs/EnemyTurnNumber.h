#pragma once

#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/OfCharacter.h"
#include "battle/signs/CharmSign.h"
#include "battle/signs/HelpSign.h"
#include "battle/signs/Pulse.h"

namespace engine {
class AtlasLabel;
}

namespace Quest {

// Beside an enemy's bar: in how many turns it acts.
class EnemyTurnNumber : public BaseScreenElement, public OfCharacter {
public:
    EnemyTurnNumber(BattleRun& run, engine::Ref<Actor> enemy);

    const Actor& enemy() const { return *m_enemy; }
    void tick() override;
    bool message(const Message& message) override;
    const Actor& bearer() const override { return *m_enemy; }
    // Its turns have changed: the number grows for a moment. That they are more is heard, too, and
    // what captains have added shows a little later.
    void pulse(bool isLater, int added = 0);

private:
    void showNumber();

    engine::Ref<Actor> m_enemy;
    // A child; null without its picture.
    engine::AtlasLabel* m_number;
    int m_shown = -1;
    Pulse m_pulse{20, 11, 0.05f};
    int m_ticksUntilSound = 0;
    int m_added = 0;
    // To notice a new one: the number hides while the bar changes its colour.
    Attribute m_attribute;
    int m_hiddenTicks = 0;
    CharmSign m_charm;
    HelpSign m_charmHelp;
};

}  // namespace Quest
