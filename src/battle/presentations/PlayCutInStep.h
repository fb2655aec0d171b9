#pragma once

#include <functional>
#include <vector>

#include "battle/actors/Actor.h"
#include "battle/characters/Step.h"
#include "battle/presentations/CutIns.h"

namespace Quest {

class CutIn;
class Presentation;

// Shows one cut-in after the other, and then lets happen what they announce.
class PlayCutInStep : public Step {
public:
    PlayCutInStep(BattleRun& run, std::vector<CutInLook> looks, std::function<void()> then)
        : m_run(run), m_looks(std::move(looks)), m_then(std::move(then)) {}

    bool tick() override;

private:
    BattleRun& m_run;
    std::vector<CutInLook> m_looks;
    size_t m_next = 0;
    WeakPointer<CutIn> m_cutIn;
    std::function<void()> m_then;
};

// The characters stand still meanwhile. The answered pointer is empty once all is over and so many
// ticks have passed.
WeakPointer<Presentation> playCutIns(BattleRun& run, std::vector<CutInLook> looks,
                                     std::function<void()> then = {}, int ticksAfter = 2);
WeakPointer<Presentation> playCutIn(BattleRun& run, const Actor& actor, CutInKind kind,
                                    std::function<void()> then = {});

}  // namespace Quest
