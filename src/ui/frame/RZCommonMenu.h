#pragma once

#include <cstdint>

#include "engine/Layer.h"
#include "ui/frame/FooterMenu.h"
#include "ui/frame/HeaderMenu.h"

namespace engine {
class Sprite;
}
class RZTouchStopLayer;

// The frame that a screen adds: the header bar above and the footer bar with its menus below.
class RZCommonMenu : public engine::Layer {
public:
    // In its screen; only what shall cover the frame lies higher.
    static constexpr int DEPTH = 10000;

    static RZCommonMenu* create(RZSceneBase& scene, HEADER_TYPE headerType);

    bool init(RZSceneBase& scene, HEADER_TYPE headerType);
    using Layer::init;

    HeaderMenu& getHeader() const { return *m_header; }
    FooterMenu& getFooter() const { return *m_footer; }

    // ---- layers between the bars and above them ----
    void addLayerAboveFooterMenu(engine::Node* layer);
    void addLayerAboveHeaderMenu(engine::Node* layer);
    void setFooterZOrderToAboveHeader(bool isAbove);
    // For the caller to add: with the footer in reach, and without.
    static RZTouchStopLayer* createTouchStopLayerUnderFooterMenu();
    static RZTouchStopLayer* createTouchStopLayerAboveFooterMenu();

    // Screens on which the player may rest begin the game anew when a game day ends, but never
    // while they are busy.
    void setDayChangeChecked(bool isChecked) { m_isDayChangeChecked = isChecked; }
    // For the frames of screens without this menu: a new day begins with a new start.
    static void followDay(RZSceneBase& scene);

    // How many adventure keys the player has, for a screen to place.
    static engine::Sprite* createAdventureKeyInfoSprite();

    // Keeps the footer from acting on the tap that a button of the screen has just taken.
    static void setTouchLockTime();
    static bool isLockTime();

    void update(float dt) override;

private:
    bool offerStaminaRecovery();

    static int64_t s_touchLockTime;
    // When a frame last looked at the game day.
    static int64_t s_lastSeen;

    RZSceneBase* m_scene = nullptr;
    bool m_isDayChangeChecked = false;
    // Children.
    HeaderMenu* m_header = nullptr;
    FooterMenu* m_footer = nullptr;
};
