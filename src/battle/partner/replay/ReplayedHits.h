#pragma once

#include <cstddef>

#include "battle/actors/Actor.h"
#include "battle/characters/Step.h"
#include "battle/partner/LogEntry.h"
#include "battle/presentations/HitEffect.h"

namespace Quest {

class BattleRun;

// What a skill of the partner's turn has done: one animation after another for each kind of hit.
// With the first one comes all that the entry tells.
class ReplayedHits : public Step {
public:
    ReplayedHits(BattleRun& run, engine::Ref<Actor> user, const LogEntry& entry)
        : m_run(run), m_user(std::move(user)), m_entry(entry) {}

    void start() override;
    bool tick() override;

private:
    void showNext();
    // The icons of its states fly up at whoever is under them now.
    void showStates();

    BattleRun& m_run;
    engine::Ref<Actor> m_user;
    LogEntry m_entry;
    size_t m_next = 0;
    bool m_hasActed = false;
    Report m_report = std::make_shared<const int>(0);
};

}  // namespace Quest
