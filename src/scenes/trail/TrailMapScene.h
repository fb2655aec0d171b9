#pragma once

#include <memory>
#include <optional>

#include "data/trail/TrailRequests.h"
#include "data/trail/TrailWalk.h"
#include "resources/HeldResources.h"
#include "scenes/trail/TrailGainsShow.h"
#include "scenes/trail/TrailHelpers.h"
#include "scenes/trail/TrailScenery.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/scene/RZNormalScene.h"

class TrailCards;
class TrailMapLayer;

// A run on a trail. It does the steps of its TrailWalk: shows what is to be seen, and asks what
// only the server knows.
class TrailMapScene : public RZNormalScene {
public:
    // A new run is paid for first; else the crew goes on from where it stands.
    explicit TrailMapScene(bool isNew = false) : m_isNew(isNew) {}

    void initAppearance() override;
    void update(float dt) override;
    void callbackFromPopScene() override;

    // Null until the map is there.
    const TrailWalk* getWalk() const { return m_walk ? &*m_walk : nullptr; }
    engine::Point getPlaceOf(int grid) const;

protected:
    void backButtonPressed() override;

private:
    using Fault = TrailRequests::Fault;

    // ---- the map ----
    void goToKeptFight();
    void fetch();
    void show();
    void addHeader();
    void addField();
    void updateIcons();

    // ---- the steps ----
    void perform();
    void next();
    void ask();
    void answered(const TrailRequests::Answer& answer);
    void lostAnswer();
    void choose();
    void explain(int grid);
    void showGuide();
    void offerRewards();
    void offerLevels();
    void tellBonus();
    void tellGains();
    void tellLoss();
    void goToArena(const TrailGrid& grid, bool mustFight);
    void goToCrews();
    void clear();
    void playFilm(const char* file, const engine::Point& place, std::function<void()> then);

    void fail(Fault fault);
    void goToTop();
    // When the player may use the buttons of the screen.
    TapAction whenFree(std::function<void()> act);
    const TrailGrid& crewsGrid() const { return *m_map->find(m_map->getCrewsGrid()); }
    void closeCards();

    const bool m_isNew;
    HeldResources m_resources;
    std::shared_ptr<TrailMap> m_map;
    std::optional<TrailWalk> m_walk;
    std::optional<TrailGainsShow> m_gains;
    int m_adventurer = 1;
    int m_bossLevel = 0;  // the one shown
    int64_t m_openedAt = 0;
    std::optional<TrailStep> m_lostStep;  // whose answer was lost last
    bool m_isLeaving = false;
    TrailHelpers m_helpers;
    std::optional<TrailScenery> m_scenery;
    // Children.
    engine::Node* m_content = nullptr;
    TrailMapLayer* m_field = nullptr;
    TrailCards* m_cards = nullptr;
    engine::Node* m_icons = nullptr;
    engine::Node* m_question = nullptr;
};
