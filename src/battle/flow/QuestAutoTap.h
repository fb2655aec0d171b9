#pragma once

#include <optional>
#include <vector>

#include "battle/data/Codes.h"

namespace Quest {

class BattleRun;
class StatusChip;

// Taps for the player, through the same calls as a finger.
class QuestAutoTap {
public:
    explicit QuestAutoTap(BattleRun& run) : m_run(run) {}

    void tick();

    void setAutoPlay(bool isOn);
    bool isAutoPlay() const { return m_isOn; }
    // The server is told whether the player won by himself.
    bool wasUsed() const { return m_wasUsed; }
    // Not while the attacks of a turn run.
    bool mayBeSwitched() const { return m_mayBeSwitched; }

private:
    struct PlannedTap {
        int chip;
        // Which moment of the character's attack the next tap waits for.
        Timing next;
    };

    // False while nobody can be tapped.
    bool planTurn();
    bool isPlanOver() const;
    void tapNext();
    // The chip to be tapped, or null while it has to wait.
    const StatusChip* nextChip() const;
    // Whose attack decides when the next tap comes; none for the first.
    const PlannedTap* previousTap() const;

    BattleRun& m_run;
    std::vector<PlannedTap> m_taps;
    // Past the last one comes the final tap on the field.
    size_t m_next = 0;
    std::optional<int> m_plannedTurn;
    int m_ticksInTurn = 0;
    bool m_isOn = false;
    bool m_wasUsed = false;
    bool m_mayBeSwitched = true;
};

}  // namespace Quest
