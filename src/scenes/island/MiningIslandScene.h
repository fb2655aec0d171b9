#pragma once

#include "ui/island/IslandHarvest.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"
#include "ui/tutorial/LessonStep.h"

namespace rzlayout {
class Layout;
}
class IslandGround;
class RZLabelTTF;
class RZMenuItemSprite;

// The player's island, whose facilities work for him.
class MiningIslandScene : public RZNormalScene {
public:
    void initAppearance() override;
    void update(float dt) override;
    // The player comes back from important news, which may have interrupted a lesson.
    void callbackFromPopScene() override;

protected:
    void backButtonPressed() override;

private:
    void arrive();
    void welcome();
    void fetch(std::function<void()> then);
    void showIsland();
    RZMenuItemSprite* addButton(const rzlayout::Layout& look, std::function<void()> action);
    void celebrate();
    void collected(const Collection& collection);
    void showGifts();

    void open(int64_t facilityId, bool isLesson = false);
    void showList();
    void showLevels(int64_t facilityId, std::function<void()> back);

    // ---- the first visits ----
    void teach();
    void teachCollecting();
    void teachRaising(std::vector<LessonStep> steps);
    void askToRaiseInLesson();
    engine::Node* findButton(int tag) const;
    void tellOfHelp(std::vector<LessonStep> steps);
    void showHelp(std::function<void()> closed = {});

    // ---- raising ----
    // "back" opens the popup from which the player came; empty in a lesson.
    void askToRaise(int64_t facilityId, const std::function<void()>& back);
    void collectAndRaise(int64_t facilityId, const std::function<void()>& back);
    void raise(int64_t facilityId);

    IslandHarvest m_harvest{*this, [] { return WaysOut::entry(WayOut::MiningIsland).create(); },
                            [this](const Collection& collection) { collected(collection); }};
    // Children.
    IslandGround* m_ground = nullptr;
    RZMenuItemSprite* m_takeAll = nullptr;
    RZMenuItemSprite* m_toArena = nullptr;
    RZLabelTTF* m_tickets = nullptr;
    // Buttons of the popup that is open.
    engine::Ref<engine::Node> m_raiseButton;
    engine::Ref<engine::Node> m_takeButton;
    std::function<void()> m_afterRise;  // goes on with the lesson
    bool m_isCollectingInLesson = false;
    struct Figures {
        int64_t jewels = 0;
        int stamina = 0;  // the limit
    } m_shown;
};
