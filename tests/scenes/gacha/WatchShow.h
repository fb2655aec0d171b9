#pragma once

#include "phone/Phone.h"
#include "phone/Screen.h"
#include "tests/kit/Stage.h"

// The player pulls the cannon back, lets go, and taps on until the show is over.
inline bool watchShow(Phone& phone, const std::function<bool()>& isOver) {
    const auto hasBegun = [] {
        return !isShown("レア仲間探し") && !isShown("仲間探し") && !isShown("大宴ザンドール");
    };
    if (!phone.runUntil(hasBegun, 20)) {
        return false;
    }
    phone.run(0.3);
    phone.touchBegan(1, 160, 200);
    for (float y = 190; y >= 10; y -= 10) {
        phone.touchMoved(1, 160, y);
        phone.run(0.02);
    }
    phone.run(0.2);
    phone.savePicture(picturePath("frame-gacha-pulled"));
    phone.touchEnded(1, 160, 10);
    const auto goesOn = [&] {
        if (isOver()) {
            return true;
        }
        // What is shown of a new character explains itself.
        if (!tapText(phone, "ＯＫ")) {
            phone.tap(160, 200);
        }
        return false;
    };
    return phone.runUntil(goesOn, 60);
}

inline bool watchShow(Phone& phone, const char* textAfterIt) {
    return watchShow(phone, [=] { return isShown(textAfterIt); });
}
