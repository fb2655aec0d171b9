#pragma once

#include <optional>
#include <vector>

#include "battle/bars/ShipBind.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/HeldPress.h"
#include "ui/animation/RZSSPlayer.h"

class RZLabelAtlas;

namespace engine {
class ProgressTimer;
class Sprite;
}  // namespace engine

namespace Quest {

struct TeamStatus;

// The party's ship: a swipe up uses its skill, once that is charged.
class ShipChip : public BaseScreenElement {
public:
    // The partner's can only be looked at.
    explicit ShipChip(BattleRun& run, bool isPartners = false);
    ~ShipChip() override;

    void tick() override;
    bool message(const Message& message) override;
    // Null for the partner's.
    ShipBind* bind() { return m_isPartners || !m_bind ? nullptr : &*m_bind; }

private:
    const TeamStatus& party() const;
    bool isReady() const;
    bool mayBeUsed() const;
    void flash(const TeamStatus& party);
    void dim(bool isBound);

    bool m_isPartners;
    engine::Ref<engine::Sprite> m_ship;
    // All but the number of turns, which a bind darkens once more.
    std::vector<engine::Tintable*> m_parts;
    engine::Ref<engine::Sprite> m_full;
    engine::Ref<engine::Sprite> m_turnsFrame;
    engine::Ref<engine::Sprite> m_ground;
    engine::Ref<engine::ProgressTimer> m_gauge;
    // While the skill is bound.
    engine::Ref<engine::Sprite> m_boundGround;
    engine::Ref<engine::ProgressTimer> m_boundGauge;
    engine::Ref<engine::Sprite> m_boundFull;
    std::optional<ShipBind> m_bind;
    int m_shownTurns = 0;
    // Null while their files are missing.
    engine::Ref<RZLabelAtlas> m_turns;
    engine::Ref<RZSSPlayer> m_glow;
    engine::Ref<RZSSPlayer> m_guide;
    HeldPress m_hold;
    // The one that rests on it, or has left it for a swipe.
    std::optional<int> m_finger;
};

}  // namespace Quest
