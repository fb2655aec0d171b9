#pragma once

#include <vector>

#include "data/boardgame/BoardAreas.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

class BoardCarousel;
namespace rzlayout {
class Layout;
}

// Where a voyage of the board game begins: the player's league, the areas, and the way to all that
// belongs to the event.
class BoardAreasScene : public RZNormalScene {
public:
    enum class Entrance { Plain, AfterOpening, AfterClear, AfterGivingUp };
    explicit BoardAreasScene(Entrance entrance = Entrance::Plain) : m_entrance(entrance) {}

    void initAppearance() override;
    void callbackFromPopScene() override;
    void keyBackClickedForScene() override;

private:
    void load();
    void build();
    void renew();

    // ---- the parts of the screen ----
    void addFrame(bool isActive);
    void addButton(const rzlayout::Layout& layout, const std::function<void()>& action,
                   bool isGrey = false);
    void addExpedition();
    void addLeagues();
    void addAreas();
    void addResult();
    void addCursor();

    void openRanking();
    void openReward();
    void chooseLeague(size_t index);
    void confirmLeague(int league);
    void showArea(size_t index);
    void chooseArea(size_t index);
    void setSail(const BoardArea& area);

    size_t findFirst(const BoardArea*& unlocked, int& oldLap) const;

    const Entrance m_entrance;
    std::vector<BoardArea> m_areas;
    std::vector<int> m_leagues;
    int m_oldLap = 0;
    int m_playedArea = 0;
    bool m_isBuilt = false;
    bool m_isLeaving = false;
    HeldResources m_resources;
    // Children.
    BoardCarousel* m_carousel = nullptr;
    engine::Node* m_plate = nullptr;
};
