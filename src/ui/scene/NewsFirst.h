#pragma once

#include "framework/core/AsyncResult.h"
#include "framework/core/FastDelegate.h"

class RZNormalScene;

// Where the server answers nothing until the player has read its news: leads him there, and goes on
// once he is back. False when it was something else that has failed.
bool readNewsFirst(RZNormalScene& screen, ASYNC_RESULT result, const FastDelegate0& goOn = {});
// For who can't stay after a failure: home, once he has read what news there are.
void goHomeAfter(RZNormalScene& screen, ASYNC_RESULT result);
