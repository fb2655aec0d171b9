#include "app/boot/PostLoginPopups.h"

#include "framework/core/Log.h"

void PostLoginPopups::start(std::function<void()> done) {
    notBuilt("popups after the login");
    done();
}
