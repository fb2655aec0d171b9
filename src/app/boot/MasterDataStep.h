#pragma once

#include "app/boot/BootStep.h"

// Fetches the master data, opens it while the game goes on drawing, and then brings the player's
// own data up to date.
class MasterDataStep : public BootStep {
public:
    using BootStep::BootStep;

    // "isRepair" looks into the databases and fetches the player's things anew.
    void start(bool isRepair, std::function<void()> done);

private:
    void download();
    void attach();
    void open();
    void synchronise();
    void fetchPlayer(bool hasEarlierVictory);
    void takeOver();

    bool m_isRepair = false;
    bool m_isValidated = false;
    std::function<void()> m_done;
};
