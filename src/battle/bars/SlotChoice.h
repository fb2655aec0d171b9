#pragma once

#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/flow/Waits.h"

class RZLabelAtlas;

namespace Quest {

class StatusChip;

// The player drags slots from chip to chip, so many times; the two members swap theirs.
class SlotChoice : public BaseScreenElement {
public:
    SlotChoice(BattleRun& run, const SkillEffect& effect);

    bool mayMove(const Actor& ally) const;

    void tick() override;
    bool message(const Message& message) override;

private:
    Actor* memberAt(const engine::Point& position) const;
    void swap(Actor& one, Actor& other);
    void letGo();
    void buildPanel();

    int m_left;
    bool m_isOver = false;
    WeakPointer<Actor> m_dragged;
    int m_finger = 0;
    // Follows the finger.
    engine::Ref<engine::Node> m_orb;
    RZLabelAtlas* m_count = nullptr;
    Waits::Hold m_wait;
};

}  // namespace Quest
