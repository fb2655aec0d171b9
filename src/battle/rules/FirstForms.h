#pragma once

#include <optional>
#include <string>

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Some allies begin the battle in another form.
struct FirstForm {
    int turns = 0;
    // He is seen to change, perhaps in a way of his own; the others look as ever.
    bool isSeen = false;
    std::string animation;
};

std::optional<FirstForm> firstFormOf(const Battle& battle, const Actor& ally);
// Changes those who are seen to change, or the others. Whether there were any.
bool takeFirstForms(Battle& battle, bool areSeen, Outcome& outcome);

}  // namespace Quest
