#pragma once

#include <string>

class MessageModel;

// Words for what the models of the player's data answer as numbers.

// How long ago a message came: "5 minutes ago".
std::string receiveTimeText(const MessageModel& message);
// The sign-in that an account is backed up with (UserModel::AUTH_SNS_TYPE); empty for none.
std::string signInServiceName(int type);
