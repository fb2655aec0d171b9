#pragma once

#include "ui/island/IslandHarvest.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"
#include "ui/tutorial/LessonStep.h"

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
    void arrive();
    void fetch(std::function<void()> then);
    bool showNews(const FastDelegate0& read);
    void goHome();
    void showIsland();
    void addFacilities(engine::Node& ground);
    void addButton(const char* picture, const engine::Point& place, std::function<void()> action);
    // All marks anew.
    void refresh();
    void showGifts();

    void open(int64_t facilityId);
    void showList();
    void showLevels(const FacilityData& facility);

    // ---- the first visits ----
    void teach();
    void teachCollecting();
    void teachRaising(std::vector<LessonStep> steps);
    void askToRaiseInLesson();
    void tellOfHelp(std::vector<LessonStep> steps);
    void showHelp(std::function<void()> closed = {});

    // ---- raising ----
    void askToRaise(int64_t facilityId);
    void raise(int64_t facilityId);

    IslandHarvest m_harvest{*this, [] { return WaysOut::entry(WayOut::MiningIsland).create(); },
                            [this] { refresh(); }};
    // Children.
    LTScrollView* m_view = nullptr;
    RZLabelTTF* m_tickets = nullptr;
    // Of the popup that is open.
    engine::Ref<engine::Node> m_raiseButton;
    engine::Ref<engine::Node> m_takeButton;
    std::function<void()> m_afterRise;  // of a lesson
};
