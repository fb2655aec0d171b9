/*
 * Runs a failure callback through the scheduler unless end() comes within ten seconds of begin().
 */
#include "framework/platform/PhoneQuestion.h"

#include "engine/Scheduler.h"

engine::Ref<PhoneQuestion> PhoneQuestion::create(std::function<void()> fail) {
    return engine::Ref<PhoneQuestion>::adopt(new PhoneQuestion(std::move(fail)));
}

void PhoneQuestion::begin() {
    constexpr float kPatience = 10;
    // A second begin() starts the ten seconds anew.
    end();
    engine::Scheduler::instance().scheduleOnce(this, &PhoneQuestion::giveUp, kPatience);
}

void PhoneQuestion::end() {
    engine::Scheduler::instance().unschedule(this, &PhoneQuestion::giveUp);
}
