#pragma once

#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

// The home of the arena's event, in which the members of an alliance fight one boss for a score.
class ArenaEventScene : public RZNormalScene {
public:
    void initAppearance() override;
    void callbackFromPopScene() override;

private:
    void settle();
    void fetch();
    void fetchCrews();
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
    void letGo();

    void press(std::function<void()> then);
    void goToBattle();
    void offerChallenges();
    void buyChallenges();
    void countChallenges();
    void goHome();

    HeldResources m_pictures;
    engine::Node* m_content = nullptr;  // a child
    engine::Node* m_marks = nullptr;
    bool m_isFree = false;
};
