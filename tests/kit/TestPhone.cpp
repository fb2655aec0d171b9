#include "tests/kit/TestPhone.h"

#include <gtest/gtest.h>

#include "engine/Director.h"
#include "framework/core/Clock.h"
#include "framework/platform/MainThread.h"
#include "tests/kit/DeviceFolder.h"

namespace {

class JavaFaults : public testing::Environment {
    void TearDown() override {
        for (const std::string& fault : JavaMachine::faults()) {
            ADD_FAILURE() << fault;
        }
    }
};

const auto* const g_environment = testing::AddGlobalTestEnvironment(new JavaFaults);

Phone* startPhone() {
    static const DeviceFolder folder;
    PhoneOptions options;
    options.dataFolder = folder.path();
    options.isHeadless = true;
    options.isChecked = true;
    options.heldClock = kNoonInJapan;
    auto* const phone = new Phone(options);
    runPostedWork();  // what earlier tests have left, which Java will not fetch
    // The opening would go on below the tests.
    phone->frame();
    engine::Director::instance().reset();
    phone->takeRecord();
    return phone;
}

}  // namespace

Phone& testPhone() {
    static Phone* const phone = startPhone();
    if (phone->hasEnded()) {
        engine::Director::instance().reset();
        phone->reopen();
    }
    // Tests without a phone let it go, and frames would then wait for it.
    Clock::hold(Clock::wallMicroseconds());
    return *phone;
}

bool repeatUntil(Phone& phone, const std::function<bool()>& mark,
                 const std::function<void()>& act) {
    constexpr double kPatience = 40;
    const auto isReached = [&] {
        const bool isThere = phone.run(0.5, mark);
        if (!isThere) {
            act();
        }
        return isThere;
    };
    return phone.runUntil(isReached, kPatience);
}
