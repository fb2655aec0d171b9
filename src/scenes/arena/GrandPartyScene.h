#pragma once

#include "data/user/HeldBack.h"
#include "resources/HeldResources.h"
#include "ui/scene/EventHome.h"

class RZMenuItemSprite;
namespace rzlayout {
class Layout;
}

// The home of the grand party.
class GrandPartyScene : public EventHome {
public:
    void initAppearance() override;
    void callbackFromPopScene() override;

private:
    void fetchAll();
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
    RZMenuItemSprite* createItem(const rzlayout::Layout& picture, std::function<void()> tap);
    void addStanding();
    void addMatchButton();

    // ---- what has happened meanwhile ----
    void tellAll();
    void tellStart(const Then& then);
    void tellInvalidMatch(const Then& then);
    void tellRechallenge(const Then& then);
    void tellWins(const Then& then);

    std::function<void()> press(std::function<void()> then);
    // The event has ended while he was here.
    bool leaveIfOver();
    void goToMatch();
    void openMatch();

    HeldResources m_pictures;
    HeldBack m_unseen;
    engine::Sprite* m_leader = nullptr;  // a child
};
