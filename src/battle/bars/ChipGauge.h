#pragma once

#include <vector>

#include "battle/bars/ChipCounter.h"

class RZSSPlayer;

namespace Quest {

class Actor;
class BattleRun;
class SkillCharge;

// How far a member's skill is charged: a bar with a lap for each stage, and the turns that are
// left. It glows when the skill can be used.
class ChipGauge {
public:
    ChipGauge(engine::Node& chip, const Actor& actor);

    // Once a tick. The member can use its skill now, or be chosen for somebody else's.
    void update(BattleRun& run, const Actor& actor, bool mayBeUsed, bool isOffered);
    void setColor(const engine::Color3& color);
    // An effect has set the turns forward or back; the battle waits until it is seen.
    void showTurning(BattleRun& run, bool isForward);
    // So many turns that it was set back were resisted; they show until that is seen.
    void keepShowing(int resisted) { m_resisted = resisted; }

private:
    // A skill with stages has a lap for each of them, and tells of the next one.
    void setStages(size_t count);
    void remove(engine::Sprite*& sprite);
    engine::Sprite* add(const std::string& file, const engine::Point& place, int depth);
    void showLaps(const SkillCharge& charge, bool isBound);
    void showStage(int stage);
    void glow(bool isBack, bool isFront);

    engine::Node& m_chip;
    bool m_hasStages = false;
    std::vector<engine::Sprite*> m_sprites;
    // From the first stage on.
    std::vector<engine::Sprite*> m_laps;
    engine::Sprite* m_full;
    ChipCounter m_turns;
    // Of a skill with stages: the turns to the next one.
    ChipCounter m_nextStage;
    engine::Sprite* m_nextStageFrame = nullptr;
    engine::Sprite* m_stageReached = nullptr;
    engine::Sprite* m_stageAhead = nullptr;
    RZSSPlayer* m_stageNumber = nullptr;
    int m_stage = -1;
    // While the skill is bound.
    engine::Sprite* m_boundBack;
    engine::Sprite* m_bound;
    engine::Sprite* m_boundFull;
    bool m_wasBound = false;
    // Behind and around it while the skill is ready; the players may be missing.
    struct Glow {
        RZSSPlayer* player = nullptr;
        bool isShown = false;
    };
    Glow m_back;
    Glow m_front;
    // What is shown stays until the turns have been seen to change.
    int m_heldTicks = 0;
    int m_resisted = 0;
    RZSSPlayer* m_ring = nullptr;
    engine::Color3 m_color{255, 255, 255};
    // Its turns don't count down.
    bool m_isFixed = false;
};

}  // namespace Quest
