#pragma once

#include "arenafight/data/Teams.h"
#include "scenes/arenafight/FightElement.h"

class RZLabelTTF;
class RZSSPlayer;

namespace engine {
class Sprite;
}

namespace arenafight {

// How many each side has left. Who falls counts until his board has told it.
class TeamCounts : public FightElement {
public:
    explicit TeamCounts(FightView& view);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    PerTeam<RZLabelTTF*> m_labels;  // children of the node
};

// The seconds that are left; in the arena event also the harm that the enemies took.
class FightClock : public FightElement {
public:
    explicit FightClock(FightView& view);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    RZLabelTTF* m_seconds;  // children of the node
    RZLabelTTF* m_harm = nullptr;
};

// Who acts next, for players who want to know.
class ActionOrder : public FightElement {
public:
    explicit ActionOrder(FightView& view);
    void setShown(bool isShown) { m_isShown = isShown; }

private:
    void move() override;

    void showOrder();

    bool m_isShown;
    std::vector<int> m_order;
    engine::Node* m_plates;                 // a child of the node
    std::vector<RZSSPlayer*> m_superMarks;  // of those who are shown
};

// How many super skills each team has left.
class SuperLamps : public FightElement {
public:
    explicit SuperLamps(FightView& view);
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    std::vector<engine::Sprite*> m_lamps;  // children of the node: the player's, then the others'
};

// How near a grand party's captain is to his skill.
class CaptainGauge : public FightElement {
public:
    CaptainGauge(FightView& view, Team team);
    bool goesOnDuringSkills() const override { return true; }
    Team team() const { return m_team; }
    // Where a swipe begins, a little larger than his picture.
    bool contains(const engine::Point& point) const;

private:
    void move() override;

    const Team m_team;
    engine::Sprite* m_fill;  // children of the node
    engine::Node* m_face;
    RZSSPlayer* m_full;
    RZSSPlayer* m_waiting = nullptr;  // for his turn, of the player's only
    RZLabelTTF* m_uses;
    bool m_wasFull = false;
};

}  // namespace arenafight
