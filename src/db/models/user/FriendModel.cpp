/*
 * Turns the server's player objects into a friend row plus one FriendLeader row for each character
 * slot, and tracks whether the list is synchronised. The sync state lives in memory, while the
 * timestamp of the newest friend is kept through SyncState. updateNewFriends() compares against
 * that timestamp, so it has to run before setSyncState(Synced) moves it on; afterwards no friend
 * in the table would be newer. Board-game and raid helpers are added separately from the friend
 * rows, through the same insertLeader().
 */
#include "db/models/user/FriendModel.h"

#include "db/models/AccountCache.h"
#include "db/models/SyncState.h"
#include "db/models/user/AdventurerModel.h"
#include "db/models/user/FriendLeaderModel.h"
#include "db/models/user/FriendNewModel.h"
#include "db/models/user/LeaderCharacter.h"
#include "db/models/user/PlayerCard.h"
#include "framework/core/UtilityForDateTime.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"

using korveldb::FriendLeader;

namespace {

// Stored as uniqueId when the character object yields 0, so that a row written here doesn't carry
// 0 as its character.
constexpr uint64_t kUnknownCharacter = ~uint64_t{0};

class State final : public AccountCache {
public:
    // Falling back to NotSynced makes isNeedSync() true again, and the next change to Synced
    // stamps the table anew.
    void empty() override { value = FriendModel::SYNC_STATE::NotSynced; }

    FriendModel::SYNC_STATE value = FriendModel::SYNC_STATE::NotSynced;
};

State g_state;

// What a friend's character is for.
struct Slot {
    bool mainDeck = false;
    bool mapGameDeck = false;
    bool vinclaBattleDeck = false;
    int position = 0;
};

// The friend's id and alliance come from the player object, the stats from the character object.
// The slot must be filled in before update(), because the lookups tell a friend's rows apart by
// these flags and the position alone.
void insertLeader(yajl_val player, yajl_val character, const Slot& slot) {
    const ServerObject json(player);
    FriendLeader leader;
    leader.friendId = json.integer("user_id", -1);
    leader.mainDeck = slot.mainDeck;
    leader.mapGameDeck = slot.mapGameDeck;
    leader.vinclaBattleDeck = slot.vinclaBattleDeck;
    leader.deckPosition = slot.position;
    fillLeader(leader, character);
    if (leader.uniqueId == 0u) {
        leader.uniqueId = kUnknownCharacter;
    }
    const ServerObject alliance = json.object("alliance");
    leader.allianceName = alliance.text("name");
    leader.allianceRank = alliance.integer("vincla_alliance_rank_id");
    leader.update();
}

}  // namespace

FriendModel::SYNC_STATE FriendModel::getSyncState() {
    return g_state.value;
}

void FriendModel::setSyncState(SYNC_STATE state) {
    // Only the change into Synced stamps the table, from NotSynced as well as from AddedSince.
    // Setting Synced twice leaves the first stamp in place, even if friends were inserted in
    // between.
    if (state == SYNC_STATE::Synced && g_state.value != SYNC_STATE::Synced) {
        // With an empty friend table there is no newest row, and the unset time is stored instead.
        const auto newest = litesql::select<Friend>().orderByDescending(InsertTimestamp).first();
        SyncState(table__).setLastSyncTimestamp(newest ? newest->insertTimestamp->timeStamp()
                                                       : UtilityForDateTime::getUnsetTime());
    }
    g_state.value = state;
}

int64_t FriendModel::getLatestFriendTimestamp() {
    return SyncState(table__).getLastSyncTimestamp();
}

std::string FriendModel::getLastSyncAppVersion() {
    return SyncState(table__).getLastSyncAppVersion();
}

void FriendModel::updateNewFriends() {
    // deleteAll() keeps the marks while the list is replaced, so marks of people who didn't come
    // back with the new list are dropped here.
    for (const korveldb::FriendNew& mark : litesql::select<korveldb::FriendNew>().all()) {
        if (!isExist(mark.friendId)) {
            FriendNewModel::deleteIfExist(mark.friendId);
        }
    }
    const int64_t latest = getLatestFriendTimestamp();
    // The comparison is strict, so the friend who set the stamp isn't marked again. With a stamp
    // of 1000 and friends from 900, 1000 and 1200, only the last one gets a mark.
    for (const Friend& added : litesql::select<Friend>(InsertTimestamp > latest).all()) {
        FriendNewModel::createIfNotExists(added.friendId);
    }
}

// Missing reward group and match status become -1. The friend row is written before the mark and
// the character rows.
void FriendModel::insertFromJson(yajl_val player, bool isNew) {
    const ServerObject json(player);
    FriendModel model;
    fillPlayer(model, player);
    const ServerObject match = json.object("geo_match");
    model.rewardGroupId = match.integer("reward_group_id", -1);
    model.geoMatchStatus = match.integer("status", -1);
    model.userType = json.integer("user_type", FRIEND_USER_TYPE_DEFAULT);
    model.greatFeastStoneQuantity = json.integer("great_feast_stone_quantity");
    model.update();
    if (isNew) {
        FriendNewModel::createIfNotExists(model.friendId);
    }

    insertLeader(player, json.member("user_character"), {.mainDeck = true});
    int position = 0;
    for (const yajl_val character : json.items("sub_user_characters")) {
        // Counted before the null check, so an empty place keeps its number: for [A, null, C], A
        // is stored at position 1 and C at position 3.
        ++position;
        if (!YAJL_IS_NULL(character)) {
            insertLeader(player, character, {.position = position});
        }
    }
    // Who became a friend is no longer offered as an adventurer.
    if (auto adventurer =
            litesql::select<AdventurerModel>(AdventurerModel::FriendId == model.friendId).first()) {
        adventurer->del();
    }
}

void FriendModel::addToMapGameLeaderCharacterFromJson(yajl_val player, int position) {
    const ServerObject json(player);
    // A helper that is already stored for this friend and position is kept, and the newer
    // character is ignored. The raid variant below replaces it instead.
    if (!FriendLeaderModel::hasFriendLeaderModel(json.integer("user_id", -1), true, true,
                                                 position)) {
        insertLeader(player, json.member("user_character"),
                     {.mainDeck = true, .mapGameDeck = true, .position = position});
    }
}

void FriendModel::addToVinclaBattleLeaderCharacterFromJson(yajl_val player, int position) {
    const ServerObject json(player);
    // The old helper is removed and the new one inserted in one transaction, so the position isn't
    // left empty between the two steps.
    litesql::Transaction transaction(Database::current.get());
    litesql::deleteFrom<FriendLeader>(FriendLeader::FriendId == json.integer("user_id", -1) &&
                                      FriendLeader::VinclaBattleDeck == true &&
                                      FriendLeader::DeckPosition == position);
    insertLeader(player, json.member("user_character"),
                 {.vinclaBattleDeck = true, .position = position});
    transaction.commit();
}

bool FriendModel::isNeedSyncMapGameLeaderCharacter(int position) {
    // Asks for a helper of any friend at the position; a single row is enough to make a
    // synchronisation unnecessary.
    return !litesql::select<FriendLeader>(FriendLeader::MapGameDeck == true &&
                                          FriendLeader::DeckPosition == position)
                .isExist();
}

bool FriendModel::isExist(int64_t friendId) {
    return litesql::select<Friend>(FriendId == friendId).isExist();
}

void FriendModel::deleteIfExist(int64_t friendId) {
    if (auto model = litesql::select<FriendModel>(FriendId == friendId).first()) {
        model->del();
    }
}

void FriendModel::deleteAll() {
    litesql::deleteFrom<FriendLeader>();
    litesql::deleteFrom<Friend>();
}

void FriendModel::del() {
    // Characters, mark and friend row belong together, so the commit comes only after all three
    // deletions.
    litesql::Transaction transaction(Database::current.get());
    litesql::deleteFrom<FriendLeader>(FriendLeader::FriendId == friendId);
    FriendNewModel::deleteIfExist(friendId);
    Friend::del();
    transaction.commit();
}
