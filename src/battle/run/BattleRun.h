#pragma once

#include <memory>
#include <vector>

namespace Quest {

struct Battle;
struct BattleSave;
class EventManager;
class PartnerHub;
class QuestAutoTap;
class QuestEnemyAI;
class QuestLogic;
class ScreenElementManager;
class TapRequests;
class Waits;

// One battle that runs, without the screen that it runs in. Whoever takes part in it gets this as
// his first argument.
class BattleRun {
public:
    BattleRun();
    ~BattleRun();

    // The battle has 45 ticks a second, whatever the frame rate.
    static constexpr int TICKS_PER_SECOND = 45;
    void tick();

    const std::unique_ptr<Battle> battle;
    const std::unique_ptr<EventManager> events;
    const std::unique_ptr<Waits> waits;
    const std::unique_ptr<QuestLogic> logic;
    const std::unique_ptr<QuestEnemyAI> enemyAI;
    const std::unique_ptr<TapRequests> taps;
    const std::unique_ptr<QuestAutoTap> autoTap;
    // Somebody plays it, who is asked.
    bool hasPlayer = false;
    // He learns in it: there is no menu, and nothing plays by itself.
    bool isLesson = false;
    // In a lesson: places of members whose chips don't answer now.
    std::vector<int> restingChips;
    // It is saved for when the player leaves the game.
    bool isKept = false;
    // The battle that goes on here, until its first turn has begun.
    std::unique_ptr<BattleSave> resumed;
    // Of a battle for two.
    std::unique_ptr<PartnerHub> partner;

    // The last, since elements give back waits and pauses when they go.
    const std::unique_ptr<ScreenElementManager> elements;
};

}  // namespace Quest
