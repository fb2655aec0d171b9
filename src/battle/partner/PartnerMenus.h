#pragma once

#include "battle/menus/BattleMenu.h"

namespace Quest {

// The partner is silent: the player may leave the battle or wait on. Once the partner has left it,
// there is nothing to wait for.
class PartnerLostMenu : public BattleMenu {
public:
    PartnerLostMenu(BattleRun& run, bool mayWait);

    // A sign of life from the partner closes it.
    void tick() override;

protected:
    void goBack() override;

private:
    void leave();

    const bool m_mayWait;
    const int m_signsOfLife;
};

// Asks whether the partner shall play in this player's place.
class TurnSkipMenu : public BattleMenu {
public:
    explicit TurnSkipMenu(BattleRun& run);

    void tick() override;

protected:
    void goBack() override;
    bool makesWay() const override { return true; }
};

}  // namespace Quest
