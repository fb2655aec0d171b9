#pragma once

#include "app/opening/LocalStores.h"
#include "framework/platform/LTPermission.h"
#include "ui/scene/RZScene.h"

// The first scene of every start: opens what the device keeps, has a new player agree to the terms,
// and plays the opening movie, which leads to the title.
class OpeningScene : public RZScene<OpeningScene>, public lussetBase::Device::LTPermissionListener {
public:
    ~OpeningScene() override;
    void initScene() override;
    void keyBackClickedForScene() override;

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;

    void resultCheckPermission(int result) override;
    void resultShouldShowRequestPermissionRationale(bool shouldShow) override;
    void resultRequestPermission(bool isGranted) override;

private:
    enum class State { Starting, Terms, Consent, Movie, Leaving };

    void askForPermission();
    void goOn(LocalStores::State stores);
    void showBrokenData(LocalStores::State stores);
    void showTerms();
    void termsAccepted();

    void checkConsentVersion();
    void consentVersionChecked(bool isKnown);
    void showConsent();

    // The movie starts when both the permission and the rest are settled.
    void playOpeningA();
    void toInitializeScene(bool isTapped);

    State m_state = State::Starting;
    State m_stateAtTouchBegan = State::Starting;
    bool m_isWaitingForPermission = false;
};
