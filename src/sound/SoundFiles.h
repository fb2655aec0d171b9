#pragma once

#include <string>

// The engine that plays has files of its own, ".awb" or ".ogg", and finds them by either name.
namespace SoundFiles {

std::string nameOf(const std::string& sound);
// For callers that play another sound in place of a missing one.
bool exists(const std::string& sound);

}  // namespace SoundFiles
