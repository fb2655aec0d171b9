#pragma once

#include <vector>

#include "data/colosseum/ColosseumTimetable.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

// When the colosseum opens, and who fights there then. It lies over the screen that led here.
class ColosseumScheduleScene : public RZNormalScene {
public:
    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void ask();
    void loadChampions();
    void showList();
    void showDetails(const ColosseumTimetable::Group& group);

    std::vector<ColosseumTimetable::Event> m_events;
    HeldResources m_resources;
};
