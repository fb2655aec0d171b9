/*
 * Builds the helper list in small slices, one row for each call of readNext, so that the reading
 * can be spread out. The first call only loads the rows. After it come the friends, then shuffled
 * adventurers until enough were added, and last the player's own captains. Friends have to come
 * before adventurers, because an adventurer is dropped when his userId is already in m_players.
 * Both kinds pass isOffered, which needs the duration worked out from the difference in rank.
 */
#include "data/social/HelperList.h"

#include <algorithm>
#include <random>

#include "data/character/LeaderCharacters.h"
#include "data/social/KnownPlayers.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstFriendTime.h"
#include "db/models/Rows.h"
#include "db/models/user/FriendFavoriteModel.h"
#include "db/models/user/FriendHistoryModel.h"
#include "db/models/user/FriendLeaderModel.h"
#include "framework/core/Clock.h"

using masterdb9::MstFriendTime;

namespace {

constexpr int64_t kOwnDuration = 3600;

// Someone who played at 1000 with a duration of 600 can be offered up to and including 1600. Once
// taken along at 1100 he drops out until he plays again after that. The main deck and the other
// role have separate histories.
bool isOffered(const FriendData& player, bool isMainDeck) {
    return player.lastPlay + player.helperDuration >= Clock::wallSeconds() &&
           FriendHistoryModel::getLastTakeAlongTime(player.userId, isMainDeck) < player.lastPlay;
}

}  // namespace

void HelperList::begin() {
    m_hasBegun = true;
    m_friends =
        findRows<FriendModel>(FriendModel::UserType != FriendModel::FRIEND_USER_TYPE_DELETE).all();
    // Counts down only for adventurers that were really added. With none wanted, their table isn't
    // read at all.
    m_adventurersLeft = m_wanted.adventurers;
    if (m_adventurersLeft > 0) {
        m_adventurers = findRows<AdventurerModel>().all();
        std::ranges::shuffle(m_adventurers, std::mt19937(std::random_device()()));
    }
}

bool HelperList::readNext() {
    if (!m_hasBegun) {
        begin();
        return true;
    }
    if (m_next < m_friends.size()) {
        addFriend(m_friends[m_next++]);
        return true;
    }
    // m_next runs on through both lists: with 40 friends, 42 stands for the adventurer at index 2.
    const size_t other = m_next - m_friends.size();
    if (m_adventurersLeft > 0 && other < m_adventurers.size()) {
        ++m_next;
        // True subtracts 1 and false 0, so a rejected adventurer uses up no place and the next
        // call tries another.
        m_adventurersLeft -= addAdventurer(m_adventurers[other]);
        return true;
    }
    // Reached once, in the call that returns false. A further call would add the captains again.
    addOwnCaptains();
    m_friends.clear();
    m_adventurers.clear();
    return false;
}

// By how far the other player is ahead of this one.
int64_t HelperList::durationFor(int level) const {
    // Negative when the other player has the lower rank.
    const int ahead = level - UserDataManager::getInstance().createUserData().getRank();
    // RankLow belongs to the range, RankHigh doesn't: of the ranges 0 to 10 and 10 to 20, a lead
    // of 10 falls into the second. Without a matching row the duration is 0, and a player whose
    // last play lies before the current second isn't offered.
    const int seconds =
        findRows<MstFriendTime>(MstFriendTime::RankLow <= ahead && MstFriendTime::RankHigh > ahead)
            .orderBy(MstFriendTime::RankLow)
            .first(&MstFriendTime::duration, 0);
    // Fractions are cut off after multiplying: 1801 seconds at a factor of 1.5 give 2701.
    return static_cast<int64_t>(seconds * m_wanted.timeFactor);
}

// Up to twice: with his captain, and with the character that goes best with the player's own.
void HelperList::addFriend(const FriendModel& row) {
    FriendData player = KnownPlayers::describe(row);
    // Has to be set before isOffered, which adds it to lastPlay.
    player.helperDuration = durationFor(row.rank);
    player.isFavorite = FriendFavoriteModel::isExistsByFriendId(row.friendId);
    player.greatFeastStoneQuantity = row.greatFeastStoneQuantity;
    for (const bool isMainDeck : {true, false}) {
        if (!isOffered(player, isMainDeck)) {
            continue;
        }
        player.leader = isMainDeck ? LeaderCharacters::createFriendCharacter(
                                         m_wanted.deckType, row.friendId, m_wanted.position)
                                   : LeaderCharacters::createMatchingFriendCharacter(
                                         m_wanted.deckType, row.friendId);
        if (!player.leader) {
            continue;
        }
        player.isMainDeckLeader = isMainDeck;
        player.hasMapGameLeader = m_wanted.deckType == DECK_TYPE_MAP_GAME &&
                                  FriendLeaderModel::hasFriendLeaderModel(row.friendId, isMainDeck,
                                                                          true, m_wanted.position);
        player.isSameAsOwnLeader =
            player.getLeaderId() ==
            DeckManager::getInstance(m_wanted.deckType).getActiveDeckLeaderCharacterId();
        // Copied, as the second pass still needs player. The alliance told with the helper is then
        // written to the copy in the list alone, so it can't carry over to the other role.
        m_players.push_back(player);
        if (player.hasMapGameLeader) {
            // What he told with the helper is younger.
            const auto told = FriendLeaderModel::getFriendLeaderModel(row.friendId, isMainDeck,
                                                                      true, m_wanted.position);
            m_players.back().allianceName = told.allianceName;
            m_players.back().allianceRankId = told.allianceRank;
        }
    }
}

bool HelperList::addAdventurer(const AdventurerModel& row) {
    FriendData player = KnownPlayers::describe(row);
    player.kind = FriendData::Kind::Adventurer;
    player.helperDuration = durationFor(row.rank);
    // Whoever is listed as a friend already isn't listed again as an adventurer.
    if (!isOffered(player, true) ||
        std::ranges::count(m_players, player.userId, &FriendData::userId) > 0) {
        return false;
    }
    player.leader = LeaderCharacters::createAdventurerCharacter(row.friendId);
    if (!player.leader) {
        return false;
    }
    m_players.push_back(std::move(player));
    return true;
}

void HelperList::addOwnCaptains() {
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const DeckManager& crews = DeckManager::getInstance(m_wanted.deckType);
    std::vector<int> captains;
    for (size_t i = 0; i < crews.getDeckCount(); ++i) {
        const DeckCharacter& captain = crews.getDeck(i).getCharacterData(Deck::CAPTAIN);
        // Crews without a captain are passed over, and a character leading several crews is listed
        // once: captains 7, 7 and 9 give two entries.
        if (!captain || std::ranges::count(captains, captain->characterId)) {
            continue;
        }
        captains.push_back(captain->characterId);
        // A copy, so that clearing isHoldCharacter leaves the crew's own character as it is.
        auto leader = std::make_shared<CharacterDataDetail>(*captain);
        leader->isHoldCharacter = false;
        m_players.push_back(
            {.userId = user.getUserId(),
             .userCode = user.getFriendCode(),
             .level = user.getRank(),
             .lastPlay = Clock::wallSeconds(),
             .registeredAt = Clock::wallSeconds(),
             .mapGameLeague = user.getMapGameResultLeague(),
             .mapGameRank = user.getMapGameResultRank(),
             .leader = std::move(leader),
             .isSameAsOwnLeader = captain->characterId == crews.getActiveDeckLeaderCharacterId(),
             .helperDuration = kOwnDuration,
             .isFirstTakeAlong = !FriendHistoryModel::isExistsFriendHistory(user.getUserId())});
        KnownPlayers::hideOwner(m_players.back());
    }
}
