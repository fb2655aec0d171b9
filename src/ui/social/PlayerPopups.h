#pragma once

#include <functional>
#include <string>

#include "data/social/FriendData.h"
#include "ui/social/AskDialogue.h"

// What screens with other players open over themselves.
namespace PlayerPopups {

// What a player shows of himself.
void showProfile(RZNormalScene& screen, const std::string& userCode);

// For a dialogue about a player: his row, whose profile opens by a tap.
constexpr float WIDTH = 310;
std::function<void(RZPopupWindow& popup)> addRow(RZNormalScene& screen, const FriendData& player,
                                                 bool opensProfile = true);

// Goes on when the player has room for one more friend, and tells him when he has none.
void whenRoomForFriend(RZNormalScene& screen, std::function<void()> then);

// Asks whether a friend request shall be sent to him.
void askForFriendship(RZNormalScene& screen, const FriendData& player, bool opensProfile = true);
// The same for somebody of whom the screen knows the code alone; it may hear that he was found.
void searchAndAskForFriendship(RZNormalScene& screen, const std::string& userCode,
                               bool opensProfile = false, std::function<void()> found = {});

}  // namespace PlayerPopups
