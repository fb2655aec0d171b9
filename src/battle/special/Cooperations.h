#pragma once

#include <optional>
#include <vector>

namespace Quest {

class Actor;
struct Battle;

// Allies who strike together, since they were tapped one after the other.
struct Joined {
    // Whose super cooperation it is; none of a quest's own cooperation.
    Actor* owner = nullptr;
    // In the order of their taps; the last one has completed it.
    std::vector<Actor*> members;
    // Its place in the quest's list; -1 for a super cooperation.
    int cooperation = -1;
};

// What this tap completes, if anything. With several the largest one counts.
std::optional<Joined> completedBy(Battle& battle, Actor& tapped);

// Works out anew who can join whose super cooperation.
void findPartners(Battle& battle);

}  // namespace Quest
