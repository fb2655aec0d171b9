#pragma once

#include <optional>
#include <tuple>

#include "battle/bars/Gauge.h"
#include "battle/bars/HealthBands.h"
#include "battle/bars/ShieldSign.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/OfCharacter.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"
#include "battle/signs/HelpSign.h"
#include "battle/signs/Pulse.h"

class RZLabelAtlas;
class RZSSPlayer;

namespace engine {
class AtlasLabel;
class Sprite;
}  // namespace engine

namespace Quest {

// The health of an enemy and its barrier, above it, and the numbers of the blows against both.
class EnemyBar : public BaseScreenElement,
                 public OfCharacter,
                 public Hears<CommitDamage>,
                 public Hears<BarrierDamage>,
                 public Hears<Healing> {
public:
    EnemyBar(BattleRun& run, engine::Ref<Actor> enemy);
    ~EnemyBar() override;

    // Puts the bars of enemies who stand close together above each other. Later they stay where
    // they are, whoever falls.
    static void arrange(const BattleRun& run, bool arePartners);
    // Null when he has none.
    static EnemyBar* of(const BattleRun& run, const Actor& enemy);
    engine::Node* node() const { return m_node.get(); }
    // Its right end, where the turns until the enemy acts are shown.
    static engine::Point endOf(const BattleRun& run, const Actor& enemy);

    void tick() override;
    bool message(const Message& message) override;
    const Actor& bearer() const override { return *m_enemy; }
    void hear(const CommitDamage& event) override;
    void hear(const BarrierDamage& event) override;
    void hear(const Healing& event) override;

private:
    engine::Point middle() const;
    bool isShown() const;
    void showAttribute();
    float healthShare() const;
    void showHealth();
    void showSigns();
    // Where its sign stands on the bar, and from there its gauge.
    engine::Point placeOfBarrier() const;
    engine::Point gaugeOfBarrier() const;
    void showBarrier();
    void removeBarrier();
    // A skill has taken turns off the barrier, or all of it.
    void showBarrierLoss(const engine::Point& place);
    void fade();
    std::vector<engine::Tintable*> parts() const;

    engine::Ref<Actor> m_enemy;
    // What the names of its pictures begin with.
    std::string m_picture;
    float m_width;
    // Kept free behind the bar for the number of turns.
    const float m_room;
    float m_height = 0;
    engine::Ref<engine::ProgressTimer> m_bar;
    engine::Ref<engine::ProgressTimer> m_trail;
    Gauge m_gauge;
    engine::Ref<engine::Sprite> m_base;
    engine::Ref<engine::Sprite> m_head;
    engine::Ref<engine::Sprite> m_rightEnd;
    // Only for an enemy whose attribute goes by its health.
    std::optional<HealthBands> m_bands;
    // Its attribute is exceeded, or some type hurts it more. Null without that.
    RZSSPlayer* m_exceedMark = nullptr;
    RZSSPlayer* m_weakType = nullptr;
    Attribute m_attribute;
    // A skill or a state has changed the attribute.
    bool m_isChanged = false;
    // It hides for a moment when the attribute changes.
    int m_ticksHidden = 0;
    int m_opacity = 255;

    // What the barrier's look goes by: its kind, the timing and slot that break it, the attribute.
    using BarrierTraits = std::tuple<Barrier::Kind, int, int, Attribute>;
    BarrierTraits m_barrierTraits;
    std::optional<ShieldSign> m_barrier;
    std::optional<HelpSign> m_barrierHelp;
    int m_turnsOfBarrier = 0;
    int64_t m_strengthOfBarrier = 0;
    Pulse m_blowToBarrier{0, 5, 0.1f};
    engine::Ref<RZLabelAtlas> m_barrierTurns;
    engine::Ref<engine::AtlasLabel> m_barrierCount;
};

}  // namespace Quest
