#pragma once

// Whether the player can play a quest or an event now, and what is in the way. Of several states
// the largest tells him most.
enum CHALLENGE_STATE {
    CHALLENGE_STATE_UNKNOWN = 0,  // there is no such thing
    CHALLENGE_STATE_CLOSED = 1,
    CHALLENGE_STATE_RELEASES_USED = 2,  // of an event that is opened with jewels
    CHALLENGE_STATE_CLEAR_LIMIT = 3,
    CHALLENGE_STATE_LOCKED = 4,  // until the player has done something else
    CHALLENGE_STATE_OPEN = 100,
};
