#pragma once

#include <cstdint>
#include <functional>

class UserModel;

// Takes over the figures of the player that quests change, too. "read" gives one by its name in
// "current_user".
void readFigures(UserModel& user, const std::function<int64_t(const char* name)>& read);
