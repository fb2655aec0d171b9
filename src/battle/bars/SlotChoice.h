#pragma once

#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"

namespace Quest {

class CountPanel;

// The player drags slots from chip to chip, so many times; the two members swap theirs.
class SlotChoice : public BaseScreenElement {
public:
    SlotChoice(BattleRun& run, const SkillEffect& effect);
    ~SlotChoice() override;

    // His slot hangs at the finger.
    bool isMoving(const Actor& ally) const { return m_dragged.get() == &ally; }

    void tick() override;
    bool message(const Message& message) override;

private:
    Actor* memberAt(const engine::Point& position, bool (*isMeant)(const Actor& ally)) const;
    void swap(Actor& one, Actor& other);
    void letGo();

    int m_left;
    WeakPointer<Actor> m_dragged;
    int m_finger = 0;
    // Follows the finger.
    engine::Ref<engine::Node> m_orb;
    // Null when nobody plays.
    WeakPointer<CountPanel> m_panel;
    Waits::Hold m_wait;
};

}  // namespace Quest
