#pragma once

#include <memory>

#include "resources/HeldResources.h"
#include "scenes/arena/ArenaAnnouncements.h"
#include "scenes/arena/ArenaHomeLayer.h"
#include "scenes/arena/ArenaHomeLessons.h"
#include "ui/scene/EventHome.h"

// The arena's home.
class ArenaHomeScene : public EventHome {
public:
    // Where the player is led on to at once.
    enum class Goal { None, Computers, Rivals };

    explicit ArenaHomeScene(Goal goal = Goal::None) : m_goal(goal) {}
    ~ArenaHomeScene() override;

    void initAppearance() override;
    void callbackFromPopScene() override;

private:
    using Button = ArenaHomeLayer::Button;

    void fetchAll();
    void loadPictures();
    void show();

    void letGo() override;
    void updateTickets();

    void press(Button button);
    void editCrews(bool isDefence);
    void goToFights(bool isAgainstRivals);
    void openFights(bool isAgainstRivals);
    void offerBattles();
    void buyBattles();
    void countBattles();
    void showCharacter();
    void showRewards();
    void showSite();
    void showHelp();

    const Goal m_goal;
    HeldResources m_pictures;
    std::unique_ptr<ArenaAnnouncements> m_news;
    std::unique_ptr<ArenaHomeLessons> m_lessons;
    ArenaHomeLayer* m_layer = nullptr;  // a child
    bool m_isEditing = false;
};

// The arena's home for a player who is on his way to a fight.
struct ArenaComputersScene : ArenaHomeScene {
    ArenaComputersScene() : ArenaHomeScene(Goal::Computers) {}
};
struct ArenaRivalsScene : ArenaHomeScene {
    ArenaRivalsScene() : ArenaHomeScene(Goal::Rivals) {}
};
