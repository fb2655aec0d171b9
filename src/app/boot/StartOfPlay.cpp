#include "app/boot/StartOfPlay.h"

#include "framework/core/Log.h"

void StartOfPlay::start() {
    notBuilt("home screen");
}
