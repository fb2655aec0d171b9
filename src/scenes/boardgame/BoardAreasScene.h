#pragma once

#include <vector>

#include "data/boardgame/BoardAreas.h"
#include "framework/core/AsyncResult.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

class BoardCarousel;
class BoardEventMenu;

// Where a voyage of the board game begins: the player's league, the areas, and the way to all that
// belongs to the event.
class BoardAreasScene : public RZNormalScene {
public:
    enum class Entrance {
        Plain,
        AfterOpening,  // of the event, or of room for more characters
        AfterLesson,   // on the leagues; the one on the areas follows
        AfterClear,
        AfterGivingUp,
    };
    explicit BoardAreasScene(Entrance entrance = Entrance::Plain) : m_entrance(entrance) {}

    void initAppearance() override;
    void keyBackClickedForScene() override;
    void update(float dt) override;

private:
    // ---- the way in ----
    void load();
    void hold();
    void arrive(ASYNC_RESULT result);
    void begin();
    void build();
    void renew() { enterAgain(Entrance::Plain); }
    void enterAgain(Entrance entrance);

    // ---- the areas ----
    void addLeagues();
    void addAreas();
    void unlock(size_t index);
    void showArea(size_t index);
    void chooseArea(size_t index);
    void setSail(const BoardArea& area);
    void leaveHarbour();
    // Which area stands in front at first, by what the player has just done. Also notes whether an
    // area opens or a lap has changed, which is shown then.
    size_t findFirst();
    size_t indexOf(int area) const;

    const Entrance m_entrance;
    std::vector<BoardArea> m_areas;
    int m_playedArea = 0;
    bool m_hasLapChanged = false;
    int m_unlocking = 0;  // the area whose film is still to come
    bool m_isLesson = false;
    bool m_isBuilt = false;
    bool m_isActive = false;
    bool m_areShipsAway = false;  // on an expedition
    bool m_isLeaving = false;
    HeldResources m_resources;
    // Children.
    BoardEventMenu* m_menu = nullptr;
    engine::Node* m_middle = nullptr;
    engine::Node* m_plate = nullptr;
    BoardCarousel* m_carousel = nullptr;
};
