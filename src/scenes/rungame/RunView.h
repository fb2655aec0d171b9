#pragma once

#include <array>
#include <map>

#include "data/rungame/Run.h"
#include "engine/Node.h"

namespace engine {
class Sprite;
}
class RZSSPlayer;

// What is seen of a run: the runner, what comes towards him, and what his blows bring. All films
// are read before it begins.
class RunView : public engine::Node {
public:
    // Who runs; he has motions that nobody else needs.
    static constexpr int RUNNER = 1013359;

    static RunView* create(const Run& run);
    bool init(const Run& run);
    using Node::init;

    // After each step.
    void show(const Run& run);
    // Time is up.
    void showTired();
    // The land slides by itself, but not behind the menu.
    void setLandMoving(bool isMoving);

private:
    static constexpr int POSES = static_cast<int>(RunField::Pose::Fallen) + 1;

    // Anything on the course. It is kept, unseen, for the next of its kind.
    struct Thing {
        int kind = 0;
        engine::Node* picture = nullptr;
        RZSSPlayer* film = nullptr;  // the picture, if it moves
        engine::Sprite* shadow = nullptr;
        bool isThere = false;
    };
    // Kinds: enemies by their characters, the others below 0.
    enum Kind { NarrowHole = -10, WideHole = -9, FirstItem = -8, LastItem = -6 };

    using Land = std::array<RZSSPlayer*, 3>;  // far, middle and near

    void addLand(const std::string& name);
    void showLand(size_t index);
    void changeLand(int difficulty);
    engine::Sprite* addShadow();
    void prepare(const RunCourse& course);
    Thing createThing(int kind);
    Thing& findThing(int number, int kind);

    void showRunner(const RunField::Runner& runner, bool isStanding);
    void showThings(const RunField& field);
    void showEvent(const RunEvent& event, const RunPlace& runner);
    void shake();
    void showPoints(int points, const RunPlace& runner);
    void showBeaten(const RunEvent& event);
    void moveEffects();

    std::map<int, Thing> m_things;  // by their numbers
    std::vector<Thing> m_spare;
    size_t m_land = 0;
    int m_poses = -1;
    // Children; players may be missing.
    std::vector<Land> m_lands;  // by difficulty
    RZSSPlayer* m_change = nullptr;
    RZSSPlayer* m_strip = nullptr;
    engine::Node* m_runner = nullptr;
    engine::Sprite* m_runnersShadow = nullptr;
    std::array<RZSSPlayer*, POSES> m_motions{};
    RZSSPlayer* m_motion = nullptr;
    std::array<RZSSPlayer*, 3> m_judgements{};
    std::array<RZSSPlayer*, 3> m_points{};  // of up to three, four and five digits
    RZSSPlayer* m_meat = nullptr;
    RZSSPlayer* m_blow = nullptr;
    std::map<int, RZSSPlayer*> m_beaten;
    RZSSPlayer* m_flying = nullptr;  // one of the beaten
};
