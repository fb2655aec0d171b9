#pragma once

#include <functional>
#include <memory>

#include "battle/elements/Effect.h"
#include "battle/presentations/SkillHits.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"

namespace Quest {

// Held by whoever waits, and by all that he waits for: once his is the only one, they are done.
using Report = std::shared_ptr<const int>;

// The animation of a skill's hit. At its marks those whom it strikes recoil; with the last one, or
// at its end, it has hit.
class HitEffect : public Effect, public Hears<AnimationSkip> {
public:
    struct Look {
        std::string animation;
        // Nobody: it plays in the middle.
        engine::Ref<Actor> at;
        SkillHit::Actors struck;
        RZSSTextureChangeData pictures;
        int delay = 0;
        // It is over when whoever it plays on has fallen.
        bool endsWithVictim = false;
        // It puts somebody into a state.
        bool isState = false;
        // It throws them back even if it can't be seen.
        bool isBlow = false;
        engine::Point offset = {};
        // Deals the next blow at a mark. False: the animation fades, and nobody waits for it now.
        std::function<bool()> strikeBlow = {};
    };

    HitEffect(BattleRun& run, const engine::Ref<Actor>& user, Look look, Report report);

    void tick() override;
    void hear(const AnimationSkip& event) override;

private:
    // It is seen from now on.
    void begin();
    void strike();
    void strikeBlow();

    engine::Ref<Actor> m_user;
    Look m_look;
    Report m_report;
    // -1: it doesn't fade.
    int m_ticksFaded = -1;
};

// Shows a hit on all whom it strikes, or as far beside each of them as is said.
void showHit(BattleRun& run, Actor& user, const SkillHit& hit, const Report& report,
             const std::function<engine::Point(const Actor&)>& offsetAt = {});
// Shows an effect that has come about without a skill. Answers how many ticks it takes.
int showEffect(BattleRun& run, const Came& came, int delay = 0);

// Those struck recoil, and the screen shakes.
void recoil(BattleRun& run, const engine::Ref<Actor>& user, const SkillHit::Actors& struck);

}  // namespace Quest
