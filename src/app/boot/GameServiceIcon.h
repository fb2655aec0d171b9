#pragma once

#include "engine/Node.h"
#include "framework/platform/PlayGameService.h"

// The way to the phone's game service on the title: golden while the player is signed in.
class GameServiceIcon : public engine::Node,
                        public lussetBase::PlayGameService::LTPlayGameServiceListener {
public:
    static GameServiceIcon* create();

    bool init() override;
    // Shows the player's achievements, or begins a sign-in.
    void open() const;

    void onSignInResult(lussetBase::PlayGameService::LTPlayGameServiceResult result) override;

private:
    void setSignedIn(bool isSignedIn);

    // Children.
    engine::Node* m_signedIn = nullptr;
    engine::Node* m_signedOut = nullptr;
};
