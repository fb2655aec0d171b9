/*
 * Keeps each offered player in two tables, one for the player and one for the leader character,
 * joined by the friend id. Inserting and deleting therefore touch both.
 */
#include "db/models/user/AdventurerModel.h"

#include "db/models/user/LeaderCharacter.h"
#include "db/models/user/PlayerCard.h"
#include "db/user/AdventureLeader.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"

using korveldb::AdventureLeader;

void AdventurerModel::insertFromJson(yajl_val adventurer) {
    AdventurerModel model;
    fillPlayer(model, adventurer);
    model.update();

    AdventureLeader leader;
    // del() finds the leader by this id, so it has to equal the player's.
    leader.friendId = model.friendId;
    fillLeader(leader, ServerObject(adventurer).member("user_character"));
    leader.update();
}

void AdventurerModel::deleteAll() {
    litesql::deleteFrom<AdventureLeader>();
    litesql::deleteFrom<AdventurerModel>();
}

void AdventurerModel::del() {
    litesql::Transaction transaction(Database::current.get());
    litesql::deleteFrom<AdventureLeader>(AdventureLeader::FriendId == friendId);
    Adventurer::del();
    transaction.commit();
}
