#pragma once

#include "data/arena/FightOutcome.h"
#include "resources/HeldResources.h"
#include "scenes/arena/MatchResultScene.h"

class ResultPlate;
class ScorePanel;

// What came of a fight. It reports the fight first, until the server has taken or refused that;
// then it shows both sides, and what the player has won.
class FightResultScene : public MatchResultScene {
public:
    // Whether the report has gone out before.
    explicit FightResultScene(ArenaFightRecord fight, bool isRepeated = false)
        : m_fight(std::move(fight)), m_isRepeated(isRepeated) {}

    void initAppearance() override;
    void update(float dt) override;

private:
    void report();
    void leaveUnreported(const FightOutcome& outcome);
    void show();
    void addLogo();
    float logoHeight() const;
    void addScore();
    void addWinsInARow();
    void foldWinsInARow();

    // ---- steps ----
    using Count = bool (ResultPlate::*)(int frame);
    void count(Count what);
    void countWins();
    void awaitScore();
    void celebrate();
    void teach();
    void tellRewards();
    void goOn();

    bool isAgainst(FightType kind) const { return m_outcome.kind == kind; }
    bool hasRow() const;

    const ArenaFightRecord m_fight;
    const bool m_isRepeated;
    FightOutcome m_outcome;
    HeldResources m_pictures;
    int m_rankFrame = 0;
    bool m_countsRanks = false;  // beside the steps
    // Children.
    ResultPlate* m_own = nullptr;
    ResultPlate* m_other = nullptr;
    engine::Node* m_bonus = nullptr;
    ScorePanel* m_score = nullptr;  // in the event
};
