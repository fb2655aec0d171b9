#pragma once

#include <cstdint>

#include "battle/elements/BaseScreenElement.h"
#include "battle/flow/BattleEvents.h"
#include "battle/flow/EventManager.h"
#include "battle/flow/Waits.h"

class RZLabelAtlas;

namespace engine {
class Sprite;
}

namespace Quest {

// The party's health in numbers, and over its bar what it loses and gains.
class PartyNumbers : public BaseScreenElement,
                     public Hears<CommitDamage>,
                     public Hears<Healing>,
                     public Hears<TurnEnd> {
public:
    explicit PartyNumbers(BattleRun& run);
    ~PartyNumbers() override;

    void tick() override;
    void hear(const CommitDamage& event) override;
    void hear(const Healing& event) override;
    void hear(const TurnEnd& event) override { m_lost = 0; }

private:
    RZLabelAtlas* addNumber(engine::Node& parent, const engine::Point& place, float anchor);
    void showGain(int64_t amount);
    // What members' skills have added to it, beside it and a little later.
    void showExtraGain(int64_t amount);

    // Null while their picture is missing.
    engine::Ref<RZLabelAtlas> m_health;
    engine::Ref<RZLabelAtlas> m_whole;
    engine::Ref<RZLabelAtlas> m_change;
    engine::Ref<RZLabelAtlas> m_extra;
    engine::Ref<engine::Sprite> m_extraIcon;
    int64_t m_wholeAtStart;
    int64_t m_shownHealth = -1;
    int64_t m_shownWhole = -1;
    // In this turn.
    int64_t m_lost = 0;
    // A gain is read before the turn goes on.
    Waits::Hold m_wait;
    int m_ticksToRead = 0;
};

}  // namespace Quest
