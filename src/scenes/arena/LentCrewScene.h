#pragma once

#include "scenes/arena/ArenaConfirmScene.h"

// The first fight of all: with a crew that is lent to the player, and no way back.
class LentCrewScene : public ArenaConfirmScene {
public:
    explicit LentCrewScene(Opponent opponent);

protected:
    // The same crew on all pages.
    size_t countPages() const override { return 8; }
    const ArenaDeck& getCrew(size_t) const override { return m_crew; }
    int getOwnPower(size_t page) const override;
    bool isTooDear(size_t) const override { return false; }
    bool needsSave() const override { return false; }
    bool hasUnsavedCrew(size_t) const override { return false; }
    FightUnderWay begin(size_t page) const override;
    void addButtons() override;
    void shown() override;

private:
    ArenaDeck m_crew;
};
