#pragma once

#include <optional>

#include "data/social/FriendData.h"

class AdventurerModel;
class FriendModel;

// Players whom the device knows, as lists show them.
namespace KnownPlayers {

// Without a leader, whom the caller chooses.
FriendData describe(const FriendModel& row);
FriendData describe(const AdventurerModel& row);

// With the captain of his main crew.
std::optional<FriendData> findFriend(int64_t userId);
FriendData createSelf();

}  // namespace KnownPlayers
