#pragma once

#include <functional>
#include <string>

class RZNormalScene;

// Somebody talks over the screen until the player taps; "done" follows, also without the animation.
void talkOver(RZNormalScene& screen, const std::string& animation, std::function<void()> done);
