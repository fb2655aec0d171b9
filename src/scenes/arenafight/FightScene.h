#pragma once

#include <functional>
#include <memory>
#include <string>

#include "arenafight/Fight.h"
#include "resources/HeldResources.h"
#include "scenes/arenafight/PauseMenu.h"
#include "ui/elements/BattleClock.h"
#include "ui/scene/RZNormalScene.h"

namespace arenafight {

class FightLesson;
class FightShow;
class FightView;

// A fight that is to be seen, and where the player goes from it.
struct FightOrder {
    // As the server tells it.
    std::string description;
    FightMode mode;
    PerTeam<int> powers;
    // Goes on after it was broken off. The player can't call his captain then.
    bool isResumed = false;
    // The player's first one is explained to him. Nothing stops, hurries or skips it.
    bool isLesson = false;
    // Called as soon as the fight has ended, while its end is still being shown.
    std::function<void(const FightResult& result, bool wasSkipped)> decided;
    std::function<RZSceneBase*()> next;
    // For who retires, and for a description that can't be fought.
    std::function<RZSceneBase*()> back;
};

// Shows a fight of the arena, the grand party, a trail or the arena event.
class FightScene : public RZNormalScene {
public:
    explicit FightScene(FightOrder order);
    ~FightScene() override;

    void initScene() override;
    void termScene() override;
    void update(float dt) override;
    void keyBackClickedForScene() override;

    // ---- what the player can ask for ----
    void setPaused(bool isPaused) { m_isPaused = isPaused; }
    void setFast(bool isFast) { m_isFast = isFast; }
    // To the end of the fight, unseen.
    void skip() { m_isSkipping = true; }
    void retire() { m_hasRetired = true; }
    void reserveCaptainSkill();

    // Null until all is loaded.
    const Fight* fight() const { return m_fight.get(); }

private:
    void refuse();
    void begin();
    void runTicks(float dt);
    void runTick();
    void runSkippedTicks();
    void fadeMusic();
    void pause();
    void askToSkip();
    PauseMenu::Answers answers();
    bool leaveIfOver();

    FightOrder m_order;
    std::optional<FightDescription> m_description;
    HeldResources m_resources;
    std::unique_ptr<Fight> m_fight;
    std::unique_ptr<FightView> m_view;
    std::unique_ptr<FightShow> m_show;
    std::unique_ptr<FightLesson> m_lesson;
    BattleClock m_clock{TICKS_PER_SECOND};
    float m_effectVolume = 1;
    int m_ticksAfterVerdict = 0;
    int m_ticksAfterEnd = 0;
    bool m_isPaused = false;
    bool m_isFast = false;
    bool m_isSkipping = false;
    bool m_wasSkipped = false;
    bool m_hasRetired = false;
};

}  // namespace arenafight
