#include "app/boot/MasterDataStep.h"

#include "framework/core/Log.h"

void MasterDataStep::start(std::function<void()> done) {
    notBuilt("master data and the player's data at the start");
    done();
}
