#pragma once

#include "data/user/HeldBack.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

// The home of the grand party.
class GrandPartyScene : public RZNormalScene {
public:
    void initAppearance() override;
    void callbackFromPopScene() override;

private:
    void fetch();
    void fetchCrews();
    void loadLeader(const FastDelegate0& then);
    void makeFirstCrews();
    void saveFirstCrews();
    void endFirstVisit();
    void show();
    // ---- the steps of its entrance ----
    void addHeader();
    void addPeriod();
    void letLeaderFall();
    void addWays();
    void endEntrance();

    void addBackground();
    void addLeader();
    void addStanding();
    void addNextRewards(const engine::Point& place);
    void addButtons();
    void addMatchButton();

    void greet();
    void guide();
    void tellMatches();
    void tellRechallenge();
    void tellWins();
    void press(std::function<void()> then);
    // The event has ended while he was here.
    bool leaveIfOver();
    void goToMatch();
    void openMatch();
    void goHome();

    HeldResources m_pictures;
    HeldBack m_unseen;
    engine::Sprite* m_leader = nullptr;  // a child
    bool m_isFree = false;
};
