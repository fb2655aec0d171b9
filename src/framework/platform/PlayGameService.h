#pragma once

#include "framework/core/WeakPointer.h"

namespace lussetBase::PlayGameService {

enum LTPlayGameServiceResult { SIGN_IN_SUCCESS, SIGN_IN_FAILED, SIGN_IN_CANCEL };

// Hears of a sign-in on the main thread.
class LTPlayGameServiceListener {
public:
    virtual ~LTPlayGameServiceListener() = default;

    virtual void onSignInResult(LTPlayGameServiceResult result) = 0;
};

// The phone's game service with its achievements. There is one listener.
void registerListener(const WeakPointer<LTPlayGameServiceListener>& listener);
void StartSignIn();
bool IsSignedIn();
bool IsInProgress();
void UnlockAchievement(const char* id);
void ShowAchievement();

}  // namespace lussetBase::PlayGameService
