#pragma once

#include "resources/HeldResources.h"
#include "ui/scene/EventHome.h"

// The home of the arena's event, in which the members of an alliance fight one boss for a score.
class ArenaEventScene : public EventHome {
public:
    void initAppearance() override;

private:
    void fetchAll();
    void makeFirstCrews(bool isLeast);
    void loadPictures();
    void show();
    void addBackground();
    void addScores();
    void addLevel();
    void addBoss();
    void addFigure(int characterId);
    void addButtons();
    void addRank(engine::Node* button);
    void addUnlockBalloon();
    void addBattleButton();
    void tellInvalidFight(const Then& then);
    void letGo() override;
    void backButtonPressed() override;

    void goToBattle();
    void offerChallenges();
    void buyChallenges();
    void countChallenges();

    HeldResources m_pictures;
    engine::Node* m_content = nullptr;  // a child
    engine::Node* m_marks = nullptr;
};
