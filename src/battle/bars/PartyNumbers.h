#pragma once

#include <cstdint>

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"
#include "battle/run/Waits.h"

class RZLabelAtlas;

namespace engine {
class Sprite;
}

namespace Quest {

// How much health a party has and how much it can have, tilted like its bar.
class HealthNumbers {
public:
    HealthNumbers();
    ~HealthNumbers();

    engine::Node* node() const { return m_node.get(); }
    // Raised: how much more it can have than usual; below 0 less.
    void show(int64_t health, int64_t whole, bool isOverhealed, int64_t raised);

private:
    engine::Ref<engine::Node> m_node;
    // Null while their picture is missing.
    engine::Ref<RZLabelAtlas> m_health;
    engine::Ref<RZLabelAtlas> m_whole;
};

// The party's health in numbers, and over its bar what it loses and gains.
class PartyNumbers : public BaseScreenElement,
                     public Hears<CommitDamage>,
                     public Hears<FinishSkill>,
                     public Hears<Healing>,
                     public Hears<TurnEnd> {
public:
    explicit PartyNumbers(BattleRun& run);
    ~PartyNumbers() override;

    void tick() override;
    void hear(const CommitDamage& event) override;
    void hear(const Healing& event) override;
    void hear(const FinishSkill& event) override { m_isSumOfSkill = false; }
    void hear(const TurnEnd& event) override {
        m_isSumOfSkill = false;
        m_lost = 0;
    }

private:
    void showGain(int64_t amount);
    // Shows what members' skills have added to a gain, beside it and a little later.
    void showExtraGain(int64_t amount);

    HealthNumbers m_numbers;
    // Null while their picture is missing.
    engine::Ref<RZLabelAtlas> m_change;
    engine::Ref<RZLabelAtlas> m_extra;
    engine::Ref<engine::Sprite> m_extraIcon;
    int64_t m_shownHealth = -1;
    int64_t m_shownWhole = -1;
    // The skill that strikes now has begun a sum of its own.
    bool m_isSumOfSkill = false;
    // The tick of the latest harm that nobody has done, as by poison.
    int m_tickOfHarm = -1;
    int64_t m_addedWhole = 0;
    int64_t m_lostWhole = 0;
    // Health lost in this turn, since the party was last healed.
    int64_t m_lost = 0;
    // The turn waits until the player has read a gain.
    Waits::Hold m_wait;
    int m_ticksToRead = 0;
};

}  // namespace Quest
