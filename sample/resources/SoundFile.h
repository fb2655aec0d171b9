#pragma once

#include <functional>
#include <string>

// An Ogg Vorbis file of a sound: samples from -1 to 1 by their time in seconds, the same on all
// channels.
std::string makeSound(float seconds, const std::function<float(float time)>& sample,
                      int rate = 44'100, int channels = 2);

// A tone that neither begins nor ends with a click, if it lasts whole swings.
std::string makeTone(float seconds, float frequency, float loudness, int rate = 44'100,
                     int channels = 2);
