#pragma once

#include <functional>

#include "engine/Object.h"

// What is asked of the phone, which may never answer: after some seconds that counts as a failure.
class PhoneQuestion final : public engine::Object {
public:
    static engine::Ref<PhoneQuestion> create(std::function<void()> fail);

    void begin();
    // May also be called when nothing was asked.
    void end();

private:
    explicit PhoneQuestion(std::function<void()> fail) : m_fail(std::move(fail)) {}
    void giveUp(float) { m_fail(); }

    const std::function<void()> m_fail;
};
