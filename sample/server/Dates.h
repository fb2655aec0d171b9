#pragma once

#include <cstdint>
#include <string>

namespace sample {

constexpr int64_t kHour = 3600;
constexpr int64_t kDay = 24 * kHour;

// As the game server writes dates: in Japan's time, where it stands.
std::string dateText(int64_t seconds);

}  // namespace sample
