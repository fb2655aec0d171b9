#pragma once

#include "battle/elements/BaseScreenElement.h"

namespace Quest {

class Actor;

// Stands for a member of the party: a tap lets it attack.
class StatusChip : public BaseScreenElement {
public:
    // The place is that of a chip on the screen.
    StatusChip(BattleRun& run, int slotIndex);

    // The chip in that place, or null.
    static StatusChip* at(const BattleRun& run, int slotIndex);

    // Who stands behind it now, or null.
    Actor* actor() const;
    bool mayBeTapped() const;
    engine::Point touchPoint() const;

    void tick() override;
    bool message(const Message& message) override;

private:
    int m_slotIndex;
};

}  // namespace Quest
