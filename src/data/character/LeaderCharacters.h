#pragma once

#include <cstdint>
#include <memory>

#include "data/character/CharacterDataDetail.h"
#include "data/deck/DeckManager.h"

namespace korveldb {
class AdventureLeader;
class FriendLeader;
class MessageUserLeader;
}  // namespace korveldb

// The characters that other players show or lend. Null for those that the master data don't know.
namespace LeaderCharacters {

using Detail = std::unique_ptr<CharacterDataDetail>;

Detail create(const korveldb::FriendLeader& leader);
Detail create(const korveldb::AdventureLeader& leader);
Detail create(const korveldb::MessageUserLeader& leader);

// The helper whom a friend has put up for a kind of crew at a position, or else the captain of his
// main one. Null without any.
Detail createFriendCharacter(DECK_TYPE type, int64_t friendId, int position = 0);
// The friend's character that goes best with the player's own captain.
Detail createMatchingFriendCharacter(DECK_TYPE type, int64_t friendId);
Detail createAdventurerCharacter(int64_t friendId);

}  // namespace LeaderCharacters
