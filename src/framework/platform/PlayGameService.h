#pragma once

namespace lussetBase::PlayGameService {

enum LTPlayGameServiceResult { SIGN_IN_SUCCESS, SIGN_IN_FAILED, SIGN_IN_CANCEL };

// Hears of a sign-in on the main thread.
class LTPlayGameServiceListener {
public:
    // A listener that goes away is forgotten.
    virtual ~LTPlayGameServiceListener();

    virtual void onSignInResult(LTPlayGameServiceResult result) = 0;
};

// The phone's game service with its achievements. There is one listener.
void registerListener(LTPlayGameServiceListener* listener);
void StartSignIn();
bool IsSignedIn();
bool IsInProgress();
void UnlockAchievement(const char* id);
void ShowAchievement();

}  // namespace lussetBase::PlayGameService
