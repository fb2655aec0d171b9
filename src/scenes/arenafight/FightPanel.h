#pragma once

#include <utility>
#include <vector>

#include "arenafight/data/Teams.h"
#include "scenes/arenafight/FightElement.h"

class RZCompactLabelAtlas;
class RZSSPlayer;

namespace engine {
class AtlasLabel;
class Sprite;
}  // namespace engine

namespace arenafight {

// How many each side has left. Who falls counts until his board has told it.
class TeamCounts : public FightElement {
public:
    explicit TeamCounts(FightView& view);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    PerTeam<engine::AtlasLabel*> m_labels;  // children of the node; may be missing
};

// The seconds that are left; in the arena event also the harm that the enemies took.
class FightClock : public FightElement {
public:
    explicit FightClock(FightView& view);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    int m_shown = 0;
    // Children of the node. Numbers may be missing.
    engine::AtlasLabel* m_seconds;
    engine::Node* m_score = nullptr;
    RZCompactLabelAtlas* m_harm = nullptr;
};

// How many super skills each team has left.
class SuperLamps : public FightElement {
public:
    explicit SuperLamps(FightView& view);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    // Children of the node.
    PerTeam<std::vector<engine::Sprite*>> m_lamps;
    std::vector<RZSSPlayer*> m_ends;
};

// The small pictures of the others' reserves, grey once they have fallen.
class EnemyBench : public FightElement {
public:
    explicit EnemyBench(FightView& view);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    std::vector<std::pair<FighterId, bool>> m_shown;  // and whether he has fallen
};

// The glow round the screen as time runs out, and other music.
class LastSeconds : public FightElement {
public:
    explicit LastSeconds(FightView& view);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    RZSSPlayer* m_glow;  // a child of the node
    int m_ticksToMusic = 0;
};

}  // namespace arenafight
