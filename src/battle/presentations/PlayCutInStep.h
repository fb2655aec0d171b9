#pragma once

#include <functional>

#include "battle/actors/Actor.h"
#include "battle/characters/Step.h"
#include "battle/presentations/CutIns.h"
#include "battle/presentations/HitEffect.h"

namespace Quest {

class Presentation;

// Shows who does something special, and then lets it happen.
class PlayCutInStep : public Step {
public:
    PlayCutInStep(BattleRun& run, engine::Ref<Actor> actor, CutInKind kind,
                  std::function<void()> then);

    void start() override;
    bool tick() override;

private:
    BattleRun& m_run;
    engine::Ref<Actor> m_actor;
    CutInKind m_kind;
    std::function<void()> m_then;
    Report m_report;
};

// The characters stand still meanwhile. What is answered is gone when it is over.
WeakPointer<Presentation> playCutIn(BattleRun& run, Actor& actor, CutInKind kind,
                                    std::function<void()> then);

}  // namespace Quest
