#pragma once

#include "battle/actors/Actor.h"
#include "battle/elements/Effect.h"

namespace Quest {

// Over whoever is struck: the hits themselves and, for an ally's attack, a ring that closes when
// the next tap should come. That tap stops it.
class TimingRing : public BaseScreenElement {
public:
    TimingRing(BattleRun& run, engine::Ref<Actor> attacker, engine::Ref<Actor> target);

    const Actor& attacker() const { return *m_attacker; }
    void tick() override;
    void stop();

private:
    RZSSPlayer* add(const std::string& file, const RZSSTextureChangeData& changes, int depth);
    engine::Point place(int step) const;

    engine::Ref<Actor> m_attacker;
    engine::Ref<Actor> m_target;
    RZSSPlayer* m_ring = nullptr;
    RZSSPlayer* m_hits = nullptr;
    // The next ally was tapped before: no tap is wanted any more.
    bool m_isAnswered;
    int m_start;
    int m_ticks = 0;
    // Since it was stopped.
    int m_stopped = -1;
};

}  // namespace Quest
