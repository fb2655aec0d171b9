#pragma once

#include <cstdint>
#include <vector>

#include "db/models/user/MapGameSettings.h"
#include "db/user/UserMapGame.h"

// The player's state on the board of the board-game event.
class UserMapGameModel : public korveldb::UserMapGame, public MapGameSettings {
public:
    using UserMapGame::UserMapGame;

    using Ids = std::vector<int64_t>;

    // The stored state, or a new one.
    static UserMapGameModel getSelf();

    // None of these saves. The adding ones leave out what is there already.
    Ids getUsedCharacterIds() const;
    Ids getKnockoutBossIds() const;
    Ids getKnockoutBossOnTheWayIds() const;
    void addUsedCharacterIds(const Ids& ids);
    void addKnockoutBossId(int64_t id);
    void addKnockoutBossOnTheWayId(int64_t id);
    void setUsedCharacterIds(const Ids& ids);
    void setKnockoutBossIds(const Ids& ids);
    void setKnockoutBossOnTheWayIds(const Ids& ids);
};
