#pragma once

#include <optional>
#include <vector>

#include "data/social/FriendData.h"

class AdventurerModel;
class FriendModel;
class MessageModel;

// Players whom the device knows, as lists show them.
namespace KnownPlayers {

// Without a leader, whom the caller chooses.
FriendData describe(const FriendModel& row);
FriendData describe(const AdventurerModel& row);

// Who has sent a friend request, with the character that he shows.
FriendData describeSender(const MessageModel& request);

// With the captain of his main crew.
std::optional<FriendData> findFriend(int64_t userId);
std::vector<FriendData> findFriends();
FriendData createSelf();

// Makes him the player's own captain, who comes along as a helper without a past.
void hideOwner(FriendData& helper);

}  // namespace KnownPlayers
