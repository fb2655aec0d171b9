#pragma once

#include "data/arena/OpenFight.h"
#include "ui/scene/RZNormalScene.h"

// The way into a fight of the arena: asks the server to open it, or goes on with one that is kept.
// Whatever happens meanwhile, it counts once.
class FightStartScene : public RZNormalScene {
public:
    // Resumed ones begin anew, but without the captain's skill. Of one that was only being opened
    // the player has seen nothing yet.
    explicit FightStartScene(FightUnderWay underWay, bool isResumed = false)
        : m_underWay(std::move(underWay)),
          m_isResumed(isResumed && !m_underWay.fight.description.empty()) {}

    void initAppearance() override;

private:
    void open();
    void show(FightOpening result);
    void learnLesson(const std::function<void()>& then);
    void reportLesson();
    void fight();

    FightUnderWay m_underWay;
    const bool m_isResumed;
};

// Where the start of the game leads a player who goes on with a kept fight.
struct ResumedFightScene : FightStartScene {
    ResumedFightScene();
};

// Only one fight outside of the grand party can be kept. One that the server still knows goes on
// first; else "then" follows.
void whenNoFightWaits(RZNormalScene& screen, std::function<void()> then);
// The same before another fight, for whose sake the player may give up the kept one: a trail that
// is closed for the moment keeps nobody out of the arena.
void beforeNewFight(RZNormalScene& screen, std::function<void()> then);
// The same for a match.
void whenNoMatchWaits(RZNormalScene& screen, std::function<void()> then);
