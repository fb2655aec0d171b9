#pragma once

#include "db/user/Tutorial.h"

// How far a new player got in the tutorial.
class TutorialModel : public korveldb::Tutorial {
public:
    using Tutorial::Tutorial;

    // The player's row, made at the first call.
    static TutorialModel getRow();
    void update() override;
};
