#pragma once

#include <cstdint>

#include "engine/Layer.h"

namespace engine {
class ProgressTimer;
}
class RZSSPlayer;

// How a raid's blow ends: the hero strikes, the boss's health goes down, and the boss stands or is
// gone. The blow's animation leads; without it all has ended.
class VinclaBattlePopupAnimation : public engine::Layer {
public:
    struct Health {
        int64_t maximum = 1;
        int64_t before = 1;
        int64_t after = 0;
    };

    static VinclaBattlePopupAnimation* create(int64_t bossId, const Health& health,
                                              bool isDefeated);
    bool init(int64_t bossId, const Health& health, bool isDefeated);
    using Layer::init;

    bool isAnimationFinished() const;

    void update(float dt) override;

private:
    RZSSPlayer* add(const std::string& file, const engine::Point& place);
    void showHealth();

    double m_maximum = 1;
    double m_after = 0;
    double m_shown = 0;
    double m_step = 0;
    bool m_isHit = false;
    // Children, null where the animation is missing.
    RZSSPlayer* m_blow = nullptr;
    RZSSPlayer* m_ready = nullptr;
    RZSSPlayer* m_damage = nullptr;
    RZSSPlayer* m_caption = nullptr;
    engine::ProgressTimer* m_gauge = nullptr;
};
