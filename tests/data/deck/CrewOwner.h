#pragma once

#include "data/deck/DeckManager.h"
#include "db/master/MstCharacter.h"
#include "db/models/user/UserDeckModel.h"
#include "db/user/UserShip.h"
#include "tests/data/deck/MadeCharacter.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

// A player with characters 1 to 4 of the kinds 11 to 14, and a ship. The third one has two forms.
class CrewOwner : public NewPlayer {
protected:
    static constexpr uint64_t kShip = 90;

    CrewOwner() {
        addRows<masterdb::MstCharacter>(
            "serverId, groupId, versusChildCharacterIds, versusSkillId",
            "(11, 11, '', 0), (12, 12, '', 0), (13, 13, '[21,22]', 0), (14, 20000, '', 0),"
            "(15, 15, '[32,31]', 0), (21, 0, '', 9), (22, 0, '', 9), (31, 0, '', 9),"
            "(32, 0, '', 9)");
        for (int id = 1; id <= 4; ++id) {
            storeCharacter(id, 10 + id);
        }
        korveldb::UserShip ship;
        ship.uniqueId = kShip;
        ship.shipId = 2;
        ship.update();
        CharacterBox::clear();
    }
    ~CrewOwner() override { AccountCache::emptyAll(); }

    // With the same members in all of them.
    void openEightCrews(const std::vector<UserDeckModel::Slot>& members = {{1}}) {
        for (int deck = 1; deck <= 8; ++deck) {
            UserDeckModel::insert(0, deck, members, kShip, false);
        }
        decks.loadDecks();
    }

    MasterDatabases m_master;
    DeckManager& decks = DeckManager::getInstance();
};
