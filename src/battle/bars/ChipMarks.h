#pragma once

#include <vector>

#include "battle/bars/ChipCounter.h"

class RZSSPlayer;

namespace engine {
class AtlasLabel;
}

namespace Quest {

class Actor;
class BattleRun;
struct CharacterAbnormalState;

// What a member is under, shown on its chip with the turns that are left.
class ChipMarks {
public:
    explicit ChipMarks(engine::Node& chip);

    // Once a tick. The turns of a form count once it has been taken.
    void update(BattleRun& run, const Actor& actor, bool isTakingForm);
    void setColor(const engine::Color3& color);
    // The player chooses whose bind ends.
    void letBindTremble(bool trembles);
    // So many of these turns were resisted; they show until that is seen. Answers in how many ticks
    // their number does.
    int keepShowing(const Actor& actor, int CharacterAbnormalState::*turns, int resisted);

private:
    struct Badge {
        RZSSPlayer* player = nullptr;
        engine::AtlasLabel* number = nullptr;
        int shown = 0;
        int resisted = 0;
        // The last turns were resisted: the usual ending isn't played.
        bool isResisted = false;
        // The number is seen from here on; below 0 at the end.
        int numberFrame = 0;
        // After the last turn.
        RZSSPlayer* ending = nullptr;
    };
    void showBadge(BattleRun& run, const Actor& actor, size_t kind);
    void openBadge(const Actor& actor, size_t kind, int turns);
    void paintBadge(size_t kind);
    void closeBadge(BattleRun& run, size_t kind);
    void showCounters(const BattleRun& run, const Actor& actor, bool isTakingForm);

    engine::Node& m_chip;
    // One for each kind that there is; see the tables.
    std::vector<Badge> m_badges;
    engine::Color3 m_color{255, 255, 255};
    bool m_doesTremble = false;
    std::vector<ChipCounter> m_counters;
    // Counters take turns in one corner.
    size_t m_counter = 0;
    int m_counterTicks = 0;
};

}  // namespace Quest
