#pragma once

#include <optional>
#include <string>

// The key under which the game server knows this installation. Whoever has it can open the player's
// session.
namespace DeviceUniqueKey {

// Empty before the first login; nothing when the device can't tell.
std::optional<std::string> get();
std::string generate();
// Once the server has accepted it; false when it can't be kept.
bool store(const std::string& key);

}  // namespace DeviceUniqueKey
