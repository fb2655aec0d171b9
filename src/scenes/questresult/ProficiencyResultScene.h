#pragma once

#include <vector>

#include "data/growth/ProficiencySteps.h"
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

    // Whether the last quest was such a battle, and somebody could gain something.
    static bool isNeeded();

protected:
    void initLogic() override;

private:
    struct Member {
        int shown = 0;
        int last = 0;
        int most = 0;
        int gain = 1;                // a frame
        bool isCelebrating = false;  // the gauge stands full meanwhile
        bool hasEnded = false;       // he has all that he can have, and shines
        std::vector<ProficiencyStep> steps;
        engine::Node* row = nullptr;
        engine::Sprite* gauge = nullptr;  // none for who can't gain any
        engine::Node* restWord = nullptr;
        RZLabelAtlas* rest = nullptr;
    };

    void build();
    void addTotal();
    void addMember(int slot, const engine::Point& place);
    static void addGauge(Member& member);
    static void show(const Member& member);
    static void fill(const Member& member, float share);
    static std::vector<ProficiencyStep>::const_iterator findNext(const Member& member);
    static void celebrate(Member& member);
    static void hideRest(const Member& member);
    static void showEnd(Member& member);
    // These answer whether all of it has been seen.
    bool countTotal();
    bool rise();
    StepQueue::Step slideIn(engine::Node* part);

    const std::function<RZSceneBase*()> m_next;
    HeldResources m_resources;
    std::vector<Member> m_members;
    int m_total = 0;
    int m_shownTotal = 0;
    int m_sound = -1;
    // Children.
    engine::Node* m_totalBox = nullptr;
    engine::Node* m_crew = nullptr;
    RZLabelAtlas* m_totalLabel = nullptr;
};
