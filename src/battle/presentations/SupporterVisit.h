#pragma once

#include <functional>
#include <memory>
#include <string>

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

class Actor;
class CutIn;
class SupporterFigure;
struct CutInLook;

// Supporters are announced, and a single one walks in. Then they take effect; the director waits.
class SupporterVisit : public BaseScreenElement {
public:
    // For the supporter of one member, or for a cut-in that several have in common.
    SupporterVisit(BattleRun& run, Actor& member, std::function<void()> then);
    SupporterVisit(BattleRun& run, const CutInLook& look, std::function<void()> then);

    void tick() override;

private:
    // Kept by whatever the figure has to wait for.
    using Pause = std::shared_ptr<const int>;
    void whiten(const Actor& member, const std::string& motion, const Pause& pause);

    WeakPointer<CutIn> m_cutIn;
    WeakPointer<SupporterFigure> m_figure;
    // The player has skipped the announcement: the supporter's skill isn't shown either.
    bool m_wasSkipped = false;
    std::function<void()> m_then;
    Waits::Hold m_wait;
};

}  // namespace Quest
