#pragma once

#include <array>

#include "battle/actors/Actor.h"
#include "battle/elements/Effect.h"

namespace Quest {

// Points at the enemy that is struck next, and at the one after it.
class TargetCursor : public BaseScreenElement {
public:
    explicit TargetCursor(BattleRun& run);

    void tick() override;

private:
    // Who has chosen decides how it looks.
    enum Look { BY_PLAYER, BY_BATTLE, LOCKED, LOOKS };

    bool mustHide() const;
    void point(size_t place, Actor* enemy, Look look);

    struct Cursor {
        std::array<RZSSPlayer*, LOOKS> players{};
        WeakPointer<Actor> enemy;
    };
    std::array<Cursor, 2> m_cursors;
};

}  // namespace Quest
