#pragma once

#include <memory>
#include <vector>

#include "data/world/Helm.h"
#include "data/world/WorldMapData.h"
#include "resources/HeldResources.h"
#include "scenes/world/SeaSound.h"
#include "scenes/world/SeaStories.h"
#include "scenes/world/VoyagePanels.h"
#include "ui/frame/StaminaEventListener.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/SeaArrival.h"

class RZSSPlayer;
class NoticeCreature;
class SeaCompass;
class SeaLayer;
class SeaModeButton;

// The sea over which the player sails from island to island, through the story or on voyages.
class WorldMapScene : public RZNormalScene, public StaminaEventListener {
public:
    explicit WorldMapScene(const SeaArrival& arrival = {});
    ~WorldMapScene() override;

    void initAppearance() override;
    void update(float dt) override;
    void termScene() override;
    void keyBackClickedForScene() override;
    bool beforeRecoveryCallback() override;
    // Also while the ship comes in or leaves the map, and while a scene plays.
    bool isBusy() const override { return m_state != State::Open || RZNormalScene::isBusy(); }
    bool isUnderWay() const override { return !m_helm.isAtRest(); }

private:
    using Scenes = std::vector<MstScenarioModel>;
    enum class State {
        Loading,
        Arriving,
        Open,     // the player sails, and may go anywhere
        Story,    // a scene plays
        NextSea,  // the ship leaves the map
        Leaving,
    };

    void findPlace();
    void showSea();
    void arrive();
    void afterGreetings();
    bool mayTouch() const;
    int takeSteps(float dt);

    // ---- sailing ----
    void sail(int steps);
    void came(Helm::Event event);
    void play(Scenes scenes, const std::function<void()>& then);
    void addClouds(const std::string& file);
    void leaveSea();
    void enterNextSea();

    // ---- the islands ----
    // Shows a campaign's creature where the ship rests, once a visit.
    void lookForCreature();
    // Shows the summary of a voyage's island where the ship rests.
    void showIsland();
    void askForArea(int areaId, int mapId, int island);
    void startVoyage(const Quest::QuestChoice& choice);
    void enterArea(int areaId, int mapId, int island);
    void leaveFor(int areaId, int mapId, int island);

    // Buttons over the sea.
    void addEventSigns();
    void addCompass();
    void addModeButton();
    void changeMode();

    SeaArrival m_arrival;
    const WorldMap::WorldMapMode m_mode;
    const int64_t m_openedAt;
    int m_mapId;
    WorldMapData m_data;
    Helm m_helm;
    std::unique_ptr<SeaSound> m_sound;
    SeaStories m_stories;
    VoyagePanels m_voyage;
    HeldResources m_resources;
    State m_state = State::Loading;
    float m_time = 0;  // that no step has taken yet
    bool m_isSeaLeft = false;
    // Children.
    SeaLayer* m_sea = nullptr;
    SeaModeButton* m_modeButton = nullptr;
    RZSSPlayer* m_clouds = nullptr;  // between two seas
    SeaCompass* m_compass = nullptr;
    engine::Node* m_summary = nullptr;
    NoticeCreature* m_creature = nullptr;
};
