#pragma once

#include "arenafight/state/FightEvent.h"
#include "scenes/arenafight/FightElement.h"

namespace arenafight {

// What a passive skill does, from the moment when one can see it: after the film that announces it,
// or when its owner has come to his place. Those of newcomers are shown one after the other.
class PassiveSign : public FightElement {
public:
    PassiveSign(FightView& view, const FightEvent& event) : FightElement(view), m_event(event) {}
    bool goesOnDuringSkills() const override { return true; }

    // A raise that nobody has seen yet.
    bool hides(FighterId id) const;
    const FightEvent& event() const { return m_event; }

private:
    void move() override;
    bool isHealing() const { return m_event.kind == EventKind::Healed; }
    bool isDue();
    void show();
    void dimOthers(bool isDimmed);

    const FightEvent m_event;
    bool m_isNewcomers = false;
    int m_ticksLeft = 0;
};

// Over whoever has a figure to carry one.
void showPassiveBalloon(FightView& view, FighterId id, const char* word);

}  // namespace arenafight
