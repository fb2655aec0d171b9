#pragma once

class CharacterDataLite;

// Whether the support skill of a character has an effect on another one, whom it stands behind.
bool isSupportTarget(const CharacterDataLite& supporter, const CharacterDataLite& target);

// For the order of lists from which a supporter is chosen. Without a target every one counts as of
// use.
enum SUPPORT_STATE {
    SUPPORT_STATE_NO_SKILL = 0,
    SUPPORT_STATE_NOT_RELEASED = 1,
    SUPPORT_STATE_OF_NO_USE = 2,
    SUPPORT_STATE_OF_USE = 3,
};
SUPPORT_STATE getSupportState(const CharacterDataLite& supporter, const CharacterDataLite* target);
