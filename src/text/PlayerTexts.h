#pragma once

#include <cstdint>
#include <string>

class MessageModel;

// Words for what the models of the player's data answer as numbers.

// "5 minutes ago", and "5 minutes left".
std::string timeAgoText(int64_t seconds);
std::string timeLeftText(int64_t seconds);
// How long ago a message came.
std::string receiveTimeText(const MessageModel& message);
// The sign-in that an account is backed up with (UserModel::AUTH_SNS_TYPE); empty for none.
std::string signInServiceName(int type);
