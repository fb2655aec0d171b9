#pragma once

#include "engine/Node.h"

class RZSSPlayer;

// The sea below the gauge of a download that is rewarded: a treasure drifts after the player's ship
// as the download gets on, and is taken aboard at its end.
class TreasureSea : public engine::Node {
public:
    static TreasureSea* create(bool hasTreasure);

    bool init(bool hasTreasure);
    using Node::init;

    void setProgressPercentage(float percent);
    // The treasure is still on its way.
    bool isMoving() const;
    // Takes the stock away, once what was taken aboard has been handed over.
    void clearStock();

    void update(float dt) override;

private:
    void takeAboard();

    float m_percentage = 0;
    bool m_isStocked = false;
    // Children; null without a treasure or their animations.
    RZSSPlayer* m_treasure = nullptr;
    RZSSPlayer* m_stock = nullptr;
};
