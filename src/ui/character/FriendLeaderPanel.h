#pragma once

#include <string>

class CharacterDataDetail;
namespace engine {
class Layer;
}

// A player who lends a character.
struct FriendLeader {
    std::string name;
    std::string userId;  // only of friends; empty isn't shown
    const CharacterDataDetail& character;
    int childCharacterIndex = -1;  // of the member that goes first
};

namespace UtilityForFriend {

// Who the player is and what his character can do, sliding in. The caller adds its buttons.
engine::Layer* createFriendLeaderCharacterDetailLayer(const FriendLeader& leader, bool showsSkills);

}  // namespace UtilityForFriend
