#pragma once

#include "framework/ui/animation/LTSSData.h"

// The size at which an animation draws its character, 0 if it doesn't tell. They were drawn at
// different ones: whoever shows several of a character scales them by it.
float motionScaleOf(const LTSSData& animation);
