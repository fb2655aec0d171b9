#pragma once

#include "data/arena/FightOutcome.h"
#include "resources/HeldResources.h"
#include "ui/elements/ShakeNode.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/StepQueue.h"

class ResultPlate;
class ScorePanel;

// What came of a fight. It reports the fight first, until the server has taken or refused that;
// then it shows both sides, and what the player has won.
class FightResultScene : public RZNormalScene {
public:
    // Whether the report has gone out before.
    explicit FightResultScene(ArenaFightRecord fight, bool isRepeated = false)
        : m_fight(std::move(fight)), m_isRepeated(isRepeated) {}

    void initAppearance() override;
    void update(float dt) override;
    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch*) override { m_isTapped = true; }

private:
    void report();
    void leaveUnreported(const FightOutcome& outcome);
    void show();
    void addLogo();
    float logoHeight() const;
    void playMusic();
    void addScore();
    void addWinsInARow();
    void foldWinsInARow();
    void addPrompt();

    // ---- steps ----
    using Count = bool (ResultPlate::*)(int frame);
    void count(Count what);
    void countWins();
    void awaitScore();
    void celebrate();
    void waitFrames(int frames);
    void teach();
    void tellRewards();
    void goOn();

    bool isAgainst(FightType kind) const { return m_outcome.kind == kind; }
    bool hasRow() const;

    const ArenaFightRecord m_fight;
    const bool m_isRepeated;
    FightOutcome m_outcome;
    HeldResources m_pictures;
    StepQueue m_steps;
    ShakeNode m_shake;
    int m_frame = 0;
    bool m_isTapped = false;
    // Children.
    ResultPlate* m_own = nullptr;
    ResultPlate* m_other = nullptr;
    engine::Node* m_bonus = nullptr;
    ScorePanel* m_score = nullptr;  // in the event
};
