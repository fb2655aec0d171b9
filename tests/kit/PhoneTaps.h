#pragma once

#include <source_location>
#include <string>

#include "engine/Geometry.h"
#include "phone/Screen.h"
#include "tests/kit/TestPhone.h"

// What a player does on his phone. Each time the game gets some seconds to answer.
class PhoneTaps {
public:
    explicit PhoneTaps(Phone& phone = testPhone()) : phone(phone) {}

    void tap(float x, float y, double seconds = 1);
    void tap(const engine::Point& place, double seconds = 1);
    // A text that is there, which usually is a button's.
    void tap(const std::string& text, double seconds = 1,
             const std::source_location& test = std::source_location::current());
    void goBack(double seconds = 1);
    // A finger that moves by steps, a frame each.
    void drag(const engine::Point& from, const engine::Point& to);

    // Whether the text comes to be seen; a busy machine takes its time. Then the game goes on for a
    // while.
    bool comesToShow(const std::string& text, double rest = 0);
    // Taps it once it has come and stands.
    [[nodiscard]] bool press(const std::string& text, double seconds = 1);

    Phone& phone;
};
