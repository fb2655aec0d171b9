#pragma once

#include <memory>
#include <utility>

#include "battle/elements/BaseScreenElement.h"

namespace Quest {

class Actor;

// The camera: while an ally strikes, the field comes nearer around his target.
class FieldZoom : public BaseScreenElement {
public:
    explicit FieldZoom(BattleRun& run) : BaseScreenElement(run) {}
    ~FieldZoom() override;

    // It comes nearer around that point as long as somebody keeps it.
    void lookAt(std::weak_ptr<const engine::Point> point) { m_stage = std::move(point); }

    void tick() override;

private:
    // Whom it is to show now, and who strikes; nobody: the whole field.
    std::pair<const Actor*, const Actor*> focus() const;
    void moveTo(const engine::Point& center, float scale, int ticks);

    std::weak_ptr<const engine::Point> m_stage;
    // The character or the point that it shows, and in whose attack; only compared.
    std::pair<const void*, const void*> m_focus;
    engine::Point m_from;
    engine::Point m_to;
    float m_fromScale = 1;
    float m_toScale = 1;
    int m_ticks = 0;
    int m_length = 0;
};

}  // namespace Quest
