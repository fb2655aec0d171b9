#pragma once

#include "data/errand/ErrandBook.h"
#include "ui/popup/Popup.h"

class RZNormalScene;

// All about one errand: what is to be done, how far the player is, what he gets.
class ErrandDetailWindow {
public:
    // Over a screen, with the way to where the errand can be done.
    static void show(RZNormalScene& screen, const Errand& errand);

    // With the button that closes it.
    static Popup create(const Errand& errand);
};
