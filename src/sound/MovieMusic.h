#pragma once

#include <string>

// The sound of a movie that brings the music of its scene: played once, like an effect, but under
// the player's switch and volume for music. SoundManager::stopSE() ends it.
int playMovieMusic(const std::string& name, float volume);
