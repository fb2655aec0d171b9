#pragma once

#include "data/island/IslandCollector.h"
#include "ui/scene/RZNormalScene.h"

class LTScrollView;
class RZLabelTTF;
struct FacilityData;

// The player's island, whose facilities work for him.
class MiningIslandScene : public RZNormalScene {
public:
    void initAppearance() override;
    void callbackFromPopScene() override { showGifts(); }

protected:
    void backButtonPressed() override;

private:
    void fetch(std::function<void()> then);
    void showIsland();
    void addFacilities(engine::Node& ground);
    void addButton(const char* picture, const engine::Point& place, std::function<void()> action);
    // All marks anew.
    void refresh();
    void showGifts();

    void open(int64_t facilityId);
    void showList();
    void showLevels(const FacilityData& facility);

    // ---- collecting ----
    void collect(IslandCollector::Aim aim, int64_t facilityId, std::function<void()> then = {});
    void warn(std::vector<IslandCollector::Warning> warnings, const std::function<void()>& goOn);
    void send(const IslandCollector::Plan& plan, const std::function<void()>& then);
    void showResult(const Collection& collection, const std::function<void()>& then);

    // ---- raising ----
    void askToRaise(int64_t facilityId);
    void raise(int64_t facilityId);

    // Children.
    LTScrollView* m_view = nullptr;
    RZLabelTTF* m_tickets = nullptr;
};
