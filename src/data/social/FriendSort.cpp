/*
 * Sorts players in place by a key that is computed once for each. The order's number is the index
 * into a table of functions, so the entries must keep the sequence of FRIEND_SORT_ORDER. What they
 * return is compared upward, which is why values that should start high are negated. Ties are
 * settled by the leader's attribute, his character id and then the user id.
 */
#include "data/social/FriendSort.h"

#include <algorithm>
#include <limits>
#include <tuple>

#include "data/character/CharacterDataDetail.h"

namespace {

// The smaller goes first.
using Rank = std::pair<double, double>;
using RankOf = Rank (*)(const FriendData& player, const CharacterDataDetail& leader);

// NONE becomes the largest number, so leaders without a type follow those who have one.
double typeOrNone(int type) {
    return type == CHARACTER_TYPE_NONE ? std::numeric_limits<double>::max() : type;
}

// By FRIEND_SORT_ORDER.
constexpr RankOf kRanks[] = {
    [](const FriendData& player, const CharacterDataDetail&) -> Rank {
        // false goes before true, so flags are negated to bring those who have them to the front.
        return {!player.isFavorite, 0};
    },
    [](const FriendData& player, const CharacterDataDetail&) -> Rank {
        // An unknown time of -1 turns into 1 and lands behind all real times, which are negative
        // here.
        return {-static_cast<double>(player.lastPlay), 0};
    },
    [](const FriendData& player, const CharacterDataDetail&) -> Rank {
        return {static_cast<double>(player.registeredAt), 0};
    },
    [](const FriendData&, const CharacterDataDetail& leader) -> Rank {
        return {-leader.attackDamage, 0};
    },
    [](const FriendData&, const CharacterDataDetail& leader) -> Rank {
        return {-leader.health, 0};
    },
    [](const FriendData&, const CharacterDataDetail& leader) -> Rank {
        return {-leader.restoration, 0};
    },
    [](const FriendData&, const CharacterDataDetail& leader) -> Rank {
        return {-leader.level, 0};
    },
    [](const FriendData&, const CharacterDataDetail& leader) -> Rank {
        return {-leader.cost, 0};
    },
    [](const FriendData&, const CharacterDataDetail& leader) -> Rank {
        // A plus of rarity 5 gives {-5, 0}, before a plain 5 with {-5, 1} and before a 4.
        return {-leader.rarity, !leader.isRarityPlus};
    },
    [](const FriendData&, const CharacterDataDetail&) -> Rank {
        // All are equal here, since the attribute is the next part of the key anyway.
        return {0, 0};
    },
    [](const FriendData&, const CharacterDataDetail& leader) -> Rank {
        return {leader.characterType, typeOrNone(leader.subCharacterType)};
    },
    [](const FriendData&, const CharacterDataDetail& leader) -> Rank {
        return {typeOrNone(leader.subCharacterType), leader.characterType};
    },
    [](const FriendData& player, const CharacterDataDetail&) -> Rank {
        return {-player.level, 0};
    },
    [](const FriendData& player, const CharacterDataDetail&) -> Rank {
        return {!player.isSameAsOwnLeader, 0};
    },
    [](const FriendData&, const CharacterDataDetail& leader) -> Rank {
        return {!EventCharacterBoosts::isBoosted(leader.characterId),
                -EventCharacterBoosts::getCoefficient(leader.characterId)};
    },
    [](const FriendData& player, const CharacterDataDetail&) -> Rank {
        return {!player.hasMapGameLeader, 0};
    },
    [](const FriendData& player, const CharacterDataDetail&) -> Rank {
        return {-player.greatFeastStoneQuantity, 0};
    },
};

}  // namespace

void sortFriends(std::vector<FriendData>& friends, FRIEND_SORT_ORDER order) {
    // A stored number that the table doesn't know leaves the list as it was.
    if (order < 0 || order >= static_cast<int>(std::size(kRanks))) {
        return;
    }
    using Key = std::tuple<bool, Rank, int, int, int64_t>;
    std::vector<std::pair<Key, FriendData>> sorted;
    sorted.reserve(friends.size());
    for (FriendData& player : friends) {
        const CharacterDataDetail* leader = player.leader.get();
        // The functions need a leader, so they are called only where there is one. The true in
        // front puts the others last, by user id.
        const Key key = leader ? Key{false, kRanks[order](player, *leader), leader->attribute,
                                     leader->characterId, player.userId}
                               : Key{true, {}, 0, 0, player.userId};
        sorted.emplace_back(key, std::move(player));
    }
    // Compares the keys alone, as FriendData has no order of its own.
    std::ranges::stable_sort(sorted, {}, &std::pair<Key, FriendData>::first);
    std::ranges::transform(sorted, friends.begin(),
                           [](auto& entry) { return std::move(entry.second); });
}
