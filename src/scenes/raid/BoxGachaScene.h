#pragma once

#include <functional>

#include "resources/HeldResources.h"
#include "scenes/raid/BoxRequests.h"
#include "scenes/raid/RaidScreen.h"

class BoxShow;
struct BoxRule;

// The boxes that a raid's tickets open. Who comes from a raid sees its own, else the last ones that
// he has looked at.
class BoxGachaScene : public RaidScreen {
public:
    BoxGachaScene() = default;
    explicit BoxGachaScene(int64_t eventId) : m_eventId(eventId) {}

    void callbackFromPopScene() override;
    bool beforeRecoveryCallback() override;

private:
    void begin() override;
    // It lists what the player has for raids; while one is held, the raid's screen shows that.
    bool hasPlusButton() const override { return !isRaidHeld(); }
    bool isRaidHeld() const;
    void findGacha();
    void ask();
    void takeState(const BoxState& state);
    void opened();
    void build();

    void leaveForWorldMap();
    bool needsRoom(const BoxRule& rule);
    void readNews();
    void newsRead();

    void showHelp();
    void askForBonds();
    void showBonds();
    void openStore();

    // ---- a draw ----
    void drawPieces(int count);
    void take(const BoxRequests::Draw& draw);
    void presentNew();
    void showClosed();

    // ---- the next box ----
    void askForReset(bool isLate);
    void reset();

    int64_t m_eventId = -1;
    BoxState m_state;
    BoxRequests::Draw m_draw;
    HeldBack m_unseen;  // until the chests have fallen
    HeldResources m_pictures;
    std::function<void()> m_afterPop;
    bool m_hasOfferedReset = false;
    // Children.
    engine::Node* m_board = nullptr;
    BoxShow* m_show = nullptr;
};
