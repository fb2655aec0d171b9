#pragma once

#include "battle/elements/Effect.h"
#include "engine/ColorLayer.h"

namespace Quest {

// Half darkens the field, behind all who stand in it, as long as it lives.
class FieldShade {
public:
    explicit FieldShade(BattleRun& run);
    ~FieldShade() { m_layer->removeFromParent(); }
    FieldShade(const FieldShade&) = delete;
    FieldShade& operator=(const FieldShade&) = delete;

    // From 0 to 1.
    void setShare(float share);

private:
    engine::Ref<engine::ColorLayer> m_layer;
};

// Allies who strike together rush on, out of the dark.
class AfterSpeed : public Effect {
public:
    explicit AfterSpeed(BattleRun& run);

    void tick() override;

private:
    FieldShade m_shade;
};

// Lines of speed and another sea, as long as somebody rushes.
class RushBackdrop : public BaseScreenElement {
public:
    explicit RushBackdrop(BattleRun& run);
    ~RushBackdrop() override;

    void tick() override;

private:
    FieldShade m_shade;
    engine::Ref<RZSSPlayer> m_speed;
    // In the field, behind the characters.
    engine::Ref<engine::Node> m_behind;
    RZSSPlayer* m_effect = nullptr;
    RZSSPlayer* m_sea = nullptr;
    int m_opacity = 0;
};

}  // namespace Quest
