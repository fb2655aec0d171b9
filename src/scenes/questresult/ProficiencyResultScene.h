#pragma once

#include <vector>

#include "resources/HeldResources.h"
#include "scenes/questresult/StepScene.h"

namespace engine {
class Sprite;
}
class RZLabelAtlas;

// How far a battle of the board game has brought the crew on the way to its next limit breaks.
class ProficiencyResultScene : public StepScene {
public:
    explicit ProficiencyResultScene(std::function<RZSceneBase*()> next) : m_next(std::move(next)) {}

    // Whether the last quest was one, and somebody had something to gain.
    static bool isNeeded();

protected:
    void initLogic() override;

private:
    struct Member {
        int shown = 0;
        int last = 0;
        int step = 1;                 // a frame
        std::vector<int> thresholds;  // of limit breaks that have begun
        engine::Sprite* gauge = nullptr;
        RZLabelAtlas* rest = nullptr;
    };

    void build();
    void addMember(int slot, const engine::Point& place);
    static void show(const Member& member);
    // Whether all of it has been seen.
    bool rise();

    const std::function<RZSceneBase*()> m_next;
    HeldResources m_resources;
    std::vector<Member> m_members;
    int m_sound = -1;
};
