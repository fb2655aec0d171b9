#include "app/boot/SyncChain.h"

#include "framework/core/Log.h"

void SyncChain::start(std::function<void()> done) {
    notBuilt("requests and scenarios at the start");
    done();
}
