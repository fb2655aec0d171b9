#pragma once

#include <functional>

#include "framework/core/AsyncResult.h"

class RZNormalScene;

// For the request of a lesson's step that has failed. "again" brings the step back, after important
// news where there are any. Nothing else leads away from there, so the player may also choose to
// begin anew at the title.
void offerStepAgain(RZNormalScene& screen, ASYNC_RESULT result, std::function<void()> again);
