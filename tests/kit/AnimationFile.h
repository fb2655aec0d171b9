#pragma once

#include <string>

#include "engine/Color.h"
#include "tests/kit/DeviceStorage.h"

// The bytes of an animation file, from a description as tools/make-animation takes it.
std::string makeAnimation(const std::string& description);

// Puts a picture of one colour among the packaged files; the size is in pixels.
void putPicture(const DeviceStorage& storage, const std::string& name, int width, int height,
                const engine::Color3& color);
