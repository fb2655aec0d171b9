#pragma once

#include <functional>

#include "data/arena/FightOutcome.h"
#include "engine/Node.h"

class RZLabelTTF;
class RZSSPlayer;

// What has become of one side in a fight: his crew with its fallen, and what he has gained.
class ResultPlate : public engine::Node {
public:
    enum class Side { Own, Other };

    static ResultPlate* create(const FightOutcome& outcome, Side side);
    bool init(const FightOutcome& outcome, Side side);
    using Node::init;

    // ---- figures that count up, a frame each; false at their end ----
    bool countGain(int frame);
    bool countBonus(int frame);
    bool countTotal(int frame);
    // Called also after it has counted to its end, until a tap.
    void countRank(int frame);
    void celebrate();

private:
    struct Figures {
        int gain = 0;
        int bonus = 0;
        int total = 0;
        int added = 0;
        RZLabelTTF* gainLabel = nullptr;  // children
        RZLabelTTF* bonusLabel = nullptr;
        RZLabelTTF* totalLabel = nullptr;
    };

    const FightOutcome::Side& side() const;
    bool isRivals() const;
    void addFigure();
    void addInfo();
    void addRank(engine::Node* box);
    // The event has its own plate, on which a boss comes back stronger.
    void buildForEvent();
    void addArrow(engine::Node* box, const std::string& file);
    // The arrow stands beside it.
    void setStanding(const std::string& text);
    void addCrew();
    void addMember(engine::Node* parent, const FightOutcome::Member& member,
                   const engine::Point& middle, float size, bool hasFallen);
    void addFigures();
    Figures createFigures(engine::Node* box, float x, int gain, int total, int added);

    FightOutcome m_outcome;
    Side m_side = Side::Own;
    engine::Node* m_frame = nullptr;  // a child
    RZLabelTTF* m_rank = nullptr;
    std::function<void()> m_showNewStanding;  // in the arena event
    RZSSPlayer* m_arrow = nullptr;
    Figures m_points;
    Figures m_tickets;
};
