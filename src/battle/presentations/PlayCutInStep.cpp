#include "battle/presentations/PlayCutInStep.h"

#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/presentations/Presentation.h"

namespace Quest {

PlayCutInStep::PlayCutInStep(BattleRun& run, engine::Ref<Actor> actor, CutInKind kind,
                             std::function<void()> then)
    : m_run(run),
      m_actor(std::move(actor)),
      m_kind(kind),
      m_then(std::move(then)),
      m_report(std::make_shared<const int>(0)) {}

void PlayCutInStep::start() {
    // Kept by the cut-in as long as it is there.
    m_run.elements->add<CutIn>(cutInOf(m_run, *m_actor, m_kind).look)->onEnd([report = m_report] {});
}

bool PlayCutInStep::tick() {
    if (m_report.use_count() > 1) {
        return true;
    }
    if (m_then) {
        m_then();
    }
    return false;
}

WeakPointer<Presentation> playCutIn(BattleRun& run, Actor& actor, CutInKind kind,
                                    std::function<void()> then) {
    return run.elements->add<Presentation>(std::make_unique<PlayCutInStep>(
        run, engine::Ref<Actor>(&actor), kind, std::move(then)));
}

}  // namespace Quest
