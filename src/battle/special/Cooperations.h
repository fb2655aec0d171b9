#pragma once

#include <optional>
#include <vector>

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;

// Allies who strike together, since they were tapped one after the other.
struct Joined {
    // Whose super cooperation it is; none of a quest's own cooperation. Or whose skill has let all
    // join him.
    Actor* owner = nullptr;
    // In the order of their taps; the last one has completed it.
    std::vector<Actor*> members;
    // Its place in the quest's list; -1 for a super cooperation.
    int cooperation = -1;
    bool isBySkill = false;
};

// Whether an ally has the slot for it now, or one that a state makes as good. As the turn's attacks
// begin, that is settled for all of them.
bool holdsJointSlot(const Battle& battle, const Actor& ally);
// The latest tap of the turn goes on with what others have begun, begins anew, or ends it all.
// After a rush the timing of its first strike counts with the tap, but not for a quest's own
// cooperation.
void linkTap(Battle& battle, Timing timing);
// What this tap completes, if anything. Of super cooperations the largest one counts.
std::optional<Joined> completedBy(Battle& battle);

// Fellows who add something of their own to this ally's super cooperation.
std::vector<Actor*> fellowsOf(Battle& battle, const Actor& owner);

// Those who join by a skill are the stronger the more there are.
void strengthenJoined(Battle& battle, const Joined& joined);

// A tap that leads on to one of the quest's cooperations: on which chip, and which number it has.
struct GuidedTap {
    int place = 0;
    int number = 0;
    bool operator==(const GuidedTap&) const = default;
};
// The taps that are left of each cooperation that the party can still complete: all of them before
// its first tap, and then only the next.
std::vector<GuidedTap> guidedTaps(Battle& battle);

// Whether the owner's super cooperation can still come about in this turn with a tap on this ally.
bool canStillJoin(const Battle& battle, const Actor& owner, const Actor& ally);
// Whether there is anybody in the crew with whom it can come about at all.
bool hasCrewToJoin(const Battle& battle, const Actor& owner);
// Works out anew who can join whose super cooperation, and calls attention to what is new.
void findPartners(Battle& battle);

}  // namespace Quest
