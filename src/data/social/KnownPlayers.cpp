/*
 * Turns rows of the local database into FriendData, the one shape in which lists show a player.
 * Friends and adventurers go through a shared reader, and friends then get what only they have,
 * such as the favorite mark and a leader. Senders of requests are read from the message itself,
 * and the player's own entry from his user data and active deck. Nothing is kept between calls, so
 * each result is as fresh as the tables behind it.
 */
#include "data/social/KnownPlayers.h"

#include "data/character/LeaderCharacters.h"
#include "data/user/UserDataManager.h"
#include "db/models/Rows.h"
#include "db/models/user/AdventurerModel.h"
#include "db/models/user/FriendFavoriteModel.h"
#include "db/models/user/FriendHistoryModel.h"
#include "db/models/user/FriendModel.h"
#include "db/models/user/MessageModel.h"
#include "text/common.h"

namespace {

constexpr int kMostAttributes = 5;

// Serves both models because their members have the same names; a member used here must exist in
// both. The kind and the leader are left at their defaults.
template <class Row>
FriendData read(const Row& row) {
    FriendData player;
    player.userId = row.friendId;
    player.userCode = row.friendCode;
    player.nickname = row.name;
    player.title = row.title;
    player.bounty = row.bounty;
    player.level = row.rank;
    const int attribute = row.attributeId;
    // Only 1 to 5 pass: 5 stays 5, while 6 or -1 becomes 0.
    player.attributeId = attribute >= 1 && attribute <= kMostAttributes ? attribute : 0;
    player.lastPlay = row.lastPlay->timeStamp();
    player.registeredAt = row.insertTimestamp->timeStamp();
    player.mapGameLeague = row.mapGameResultLeague;
    player.mapGameRank = row.mapGameResultRank;
    player.allianceName = row.allianceName;
    player.allianceRankId = row.allianceRank;
    // One lookup in the history for every row: no entry there means that he has never been taken
    // along.
    player.isFirstTakeAlong = !FriendHistoryModel::isExistsFriendHistory(row.friendId);
    return player;
}

}  // namespace

FriendData KnownPlayers::describe(const FriendModel& row) {
    return read(row);
}

FriendData KnownPlayers::describe(const AdventurerModel& row) {
    return read(row);
}

FriendData KnownPlayers::describeSender(const MessageModel& request) {
    // The message's title carries the sender's name. The attribute and the registration time
    // aren't set here and keep their defaults.
    FriendData player{.kind = FriendData::Kind::Adventurer,
                      .userId = request.senderFriendId,
                      .userCode = request.senderFriendCode,
                      .nickname = request.messageTitle,
                      .title = request.senderTitle,
                      .bounty = request.senderBounty,
                      .level = request.senderRank,
                      .lastPlay = request.senderLastPlaytTimestamp->timeStamp(),
                      .allianceName = request.allianceName,
                      .allianceRankId = request.allianceRank,
                      .mapGameLeague = request.senderMapGameResultLeague,
                      .mapGameRank = request.senderMapGameResultRank};
    // A request may come without a character; then the leader stays as it was by default.
    if (const auto leader = request.getLeaderCharacter()) {
        player.leader = LeaderCharacters::create(*leader);
    }
    return player;
}

static FriendData readFriend(const FriendModel& row) {
    FriendData player = KnownPlayers::describe(row);
    player.isFavorite = FriendFavoriteModel::isExistsByFriendId(row.friendId);
    player.greatFeastStoneQuantity = row.greatFeastStoneQuantity;
    player.leader = LeaderCharacters::createFriendCharacter(DECK_TYPE_NORMAL, row.friendId);
    // Both sides concern the normal deck: the friend's leader was created for it just above, so
    // that has to come first.
    player.isSameAsOwnLeader =
        player.getLeaderId() ==
        DeckManager::getInstance(DECK_TYPE_NORMAL).getActiveDeckLeaderCharacterId();
    return player;
}

std::optional<FriendData> KnownPlayers::findFriend(int64_t userId) {
    const auto row = findRows<FriendModel>(FriendModel::FriendId == userId).first();
    return row ? std::optional(readFriend(*row)) : std::nullopt;
}

// Also those who have given up their account: they take a place until they are removed.
std::vector<FriendData> KnownPlayers::findFriends() {
    std::vector<FriendData> friends;
    // Each friend costs further lookups for history, favorite and leader, so the time grows with
    // the length of the list.
    for (const FriendModel& row : findRows<FriendModel>().all()) {
        friends.push_back(readFriend(row));
    }
    return friends;
}

FriendData KnownPlayers::createSelf() {
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    // The captain's place may be empty, which is why it is tested below before it is dereferenced.
    const DeckCharacter& captain =
        DeckManager::getInstance(DECK_TYPE_NORMAL).getActiveDeck().getCharacterData(Deck::CAPTAIN);
    // The leader is a new object built from the captain, not the deck's own. Last play and
    // alliance aren't filled in.
    return {.kind = FriendData::Kind::Own,
            .userId = user.getUserId(),
            .userCode = user.getFriendCode(),
            .nickname = user.getUserName(),
            .title = user.getTitle(),
            .bounty = user.getBounty(),
            .level = user.getRank(),
            .mapGameLeague = user.getMapGameResultLeague(),
            .mapGameRank = user.getMapGameResultRank(),
            .leader = captain ? std::make_shared<CharacterDataDetail>(*captain) : nullptr};
}

// Changes only what would show who he is. The ids, level, map game results and leader stay, so the
// helper can still be used as before.
void KnownPlayers::hideOwner(FriendData& helper) {
    helper.kind = FriendData::Kind::Own;
    helper.nickname = rzresource::common::HELPER_USERNAME;
    helper.title = rzresource::common::HELPER_TITLE;
    helper.bounty = "0";
    helper.allianceName.clear();
    helper.allianceRankId = 0;
}
