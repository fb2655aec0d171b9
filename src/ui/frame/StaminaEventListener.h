#pragma once

// Screens on which the header's button offers to recover stamina.
class StaminaEventListener {
public:
    virtual ~StaminaEventListener() = default;

    // The button was tapped. True when the screen begins the recovery.
    virtual bool beforeRecoveryCallback() = 0;
};
