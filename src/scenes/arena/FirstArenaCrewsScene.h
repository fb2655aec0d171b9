#pragma once

#include "scenes/deck/CrewEditor.h"

struct LessonStep;

// Teaches how crews of the arena are put together. A player without any gets his first ones here.
class FirstArenaCrewsScene : public CrewEditor {
public:
    FirstArenaCrewsScene();

    void initAppearance() override;

private:
    void teach();
    void teachBuilding();
    void chooseWish();
    void leadBack(std::vector<LessonStep> steps);
    void save(const std::function<void(bool)>& done);
};
