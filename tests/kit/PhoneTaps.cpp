/*
 * Plays a finger on the phone and then lets time run, so that the screen can react before the test
 * looks again. tap() with a text expects it to be there already and reports a failure at the
 * caller's line; press() waits for it and leaves the judgement to the caller.
 */
#include "tests/kit/PhoneTaps.h"

#include <gtest/gtest.h>

#include <cmath>

void PhoneTaps::tap(float x, float y, double seconds) {
    phone.tap(x, y);
    phone.run(seconds);
}

void PhoneTaps::tap(const engine::Point& place, double seconds) {
    tap(place.x, place.y, seconds);
}

void PhoneTaps::tap(const std::string& text, double seconds, const std::source_location& test) {
    if (!tapText(phone, text)) {
        ADD_FAILURE_AT(test.file_name(), static_cast<int>(test.line())) << text << " isn't there";
    }
    phone.run(seconds);
}

void PhoneTaps::goBack(double seconds) {
    phone.backKey();
    phone.run(seconds);
}

void PhoneTaps::drag(const engine::Point& from, const engine::Point& to) {
    // Lists go on by themselves after a quicker finger.
    constexpr float kLongestStep = 10;
    // 25 points take 3 steps, a frame each. Without any distance there are no steps, and so no
    // division by zero, just a touch and a release.
    const int steps = static_cast<int>(std::ceil(from.distance(to) / kLongestStep));
    phone.touchBegan(0, from.x, from.y);
    for (int step = 1; step <= steps; ++step) {
        const float way = static_cast<float>(step) / static_cast<float>(steps);
        const engine::Point place = from + (to - from) * way;
        phone.touchMoved(0, place.x, place.y);
        phone.frame();
    }
    phone.touchEnded(0, to.x, to.y);
}

bool PhoneTaps::comesToShow(const std::string& text, double rest) {
    constexpr double kPatience = 30;
    // Ends as soon as the text shows; the rest runs in either case.
    const bool isThere = phone.runUntil([&text] { return isShown(text); }, kPatience);
    phone.run(rest);
    return isThere;
}

bool PhoneTaps::press(const std::string& text, double seconds) {
    constexpr double kRest = 0.5;
    const bool isPressed = comesToShow(text, kRest) && tapText(phone, text);
    phone.run(seconds);
    return isPressed;
}
