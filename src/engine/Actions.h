#pragma once

// All actions at once, for screens that animate.
#include "engine/actions/Combinations.h"
#include "engine/actions/Easing.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/IntervalActions.h"
