#pragma once

#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"

namespace Quest {

// The camera: while an ally strikes, the field comes nearer around his target.
class FieldZoom : public BaseScreenElement {
public:
    explicit FieldZoom(BattleRun& run) : BaseScreenElement(run) {}
    ~FieldZoom() override;

    void tick() override;

private:
    // Whom it is to show now; nobody: the whole field.
    Actor* focus() const;
    void moveTo(const engine::Point& center, float scale, int ticks);

    WeakPointer<Actor> m_focus;
    engine::Point m_from;
    engine::Point m_to;
    float m_fromScale = 1;
    float m_toScale = 1;
    int m_ticks = 0;
    int m_length = 0;
};

}  // namespace Quest
