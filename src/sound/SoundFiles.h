#pragma once

#include <string>

// The engine that plays has files of its own, ".awb" or ".ogg", and finds them by either name.
namespace SoundFiles {

std::string nameOf(const std::string& sound);
// For places that have another sound to play.
bool exists(const std::string& sound);

}  // namespace SoundFiles
