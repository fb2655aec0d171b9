#pragma once

#include <functional>
#include <map>

#include "data/social/LiveRoom.h"
#include "engine/Layer.h"

namespace rzlayout {
class Layout;
}
class MyPageBalloonLayer;
class MyPageDeckLayer;
class MyPageEventBalloonLayer;
class IslandButton;
class RZMenu;

// What the home screen offers around its characters.
enum class HomeButton {
    MiningIsland,
    Harvest,  // collects all that is ripe on that island
    Friends,
    Mail,
    Notices,
    Shop,
    Edit,
    Alliance,
    BountyRanking,
    Menu,
    Events,
    BeginnerGacha,
};

// The harbour with the player's characters, and the buttons with their marks. Fingers turn to the
// next character or let one speak.
class MyPageLayer : public engine::Layer, public LiveRoomListener {
public:
    using Pressed = std::function<void(HomeButton)>;

    // A background without pictures is replaced by the first one.
    static MyPageLayer* create(int64_t background, Pressed pressed);
    bool init(int64_t background, Pressed pressed);
    using Layer::init;

    // Called once the characters' pictures can be read.
    void showDeck();
    MyPageDeckLayer* getDeck() const { return m_deck; }
    // Before they are enabled the buttons do nothing.
    void setMenuEnabled(bool isEnabled) { m_isMenuEnabled = isEnabled; }

    void updateFriendAttention(int requests);
    void updateShopAttention();
    void updateAllianceChatAttention();
    void roomChanged() override { updateAllianceChatAttention(); }
    // Which errand the balloon over the events tells of.
    size_t getErrandNote() const;
    // Removes the mark, as the player has seen today's events.
    void removeCurrentEventListBadge();
    // Null once the alliance is open.
    engine::Node* getAllianceLock() const;
    void openAlliance();
    // Called when something was collected on the mining island.
    void updateIsland();

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;

private:
    enum class Mark {
        Friends,
        Invitation,
        Mail,
        MailEnd,
        Shop,
        Alliance,
        AllianceChat,
        BountyRanking,
        Events
    };

    void addScenery(const rzlayout::Layout& layout, int64_t number, int zOrder);
    void addButtons();
    void addEventButton();
    void addBountyBoard();
    // Over the events button; news of the bounty ranking come first.
    void addBalloons();
    void showBalloon(MyPageBalloonLayer* first, MyPageBalloonLayer* second);
    void press(HomeButton button);
    // Puts a mark in the place of the one before; null only removes that.
    void setMark(Mark mark, engine::Node* node, const engine::Point& position = {});

    Pressed m_pressed;
    bool m_isMenuEnabled = false;
    std::map<Mark, engine::Ref<engine::Node>> m_marks;
    // Children.
    MyPageDeckLayer* m_deck = nullptr;
    RZMenu* m_alliance = nullptr;
    IslandButton* m_island = nullptr;        // null until something is built there
    engine::Node* m_allianceLock = nullptr;  // while the player's rank is too low
    MyPageBalloonLayer* m_beginnerBalloon = nullptr;
    MyPageEventBalloonLayer* m_eventBalloon = nullptr;
};
