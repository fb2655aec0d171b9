#pragma once

#include <vector>

#include "battle/elements/BaseScreenElement.h"
#include "battle/special/Cooperations.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

class Effect;

// Shows over the chips whom to tap, one after the other, for a cooperation that the quest names.
class CooperationGuide : public BaseScreenElement {
public:
    explicit CooperationGuide(BattleRun& run) : BaseScreenElement(run) {}

    void tick() override;

private:
    // Those with the same number light up together.
    void showNext();
    // The chips of the cooperation whose lights play.
    void markChips();
    template <class Test>
    void guideChips(const Test& isGuided);
    void clear();

    std::vector<GuidedTap> m_taps;
    std::vector<WeakPointer<Effect>> m_lights;
    size_t m_next = 0;
    int m_ticksLeft = 0;
};

}  // namespace Quest
