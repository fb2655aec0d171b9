#include "app/boot/ResourceStep.h"

#include "framework/core/Log.h"

void ResourceStep::start(std::function<void()> done) {
    notBuilt("resources at the start");
    done();
}
