#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "data/social/LiveRoom.h"
#include "engine/Layer.h"
#include "ui/frame/FooterMarks.h"
#include "ui/frame/FooterOverlays.h"
#include "ui/frame/HeaderType.h"

namespace engine {
class IntervalAction;
}
class FooterDeckLayer;
class FooterWindPin;
class RZSceneBase;

// The bar at the bottom of nearly every screen: five buttons that lead to other parts of the game,
// or open menus over the screen.
class FooterMenu : public engine::Layer, public LiveRoomListener {
public:
    // What lies in the bar, from the back.
    enum Depth {
        DEPTH_DIMMING = 106,
        DEPTH_DECK = 110,
        DEPTH_ABOVE_SCREEN = 115,
        DEPTH_ORNAMENT = 120,
        DEPTH_BUTTONS = 130,
        DEPTH_MARKS = 132,
        DEPTH_BAR = 140,
        DEPTH_OVERLAY = 150,
    };

    static FooterMenu* create(RZSceneBase& scene, HEADER_TYPE headerType);

    bool init(RZSceneBase& scene, HEADER_TYPE headerType);
    using Layer::init;

    // The screen that the footer stands under.
    RZSceneBase& getScene() const { return *m_scene; }
    FooterOverlays& getOverlays() { return m_overlays; }
    FooterMarks& getMarks() { return m_marks; }
    void roomChanged() override { m_marks.refreshChat(); }
    // Null for those that it hasn't got.
    engine::Sprite* getButton(FOOTER_MENU_KEY key) const;

    // The crew over the bar, as it is now; a finger that rests on a member opens his details.
    void showCharacterThumbnailLayer();
    // The frame that takes the crew's place where voyages begin; a screen puts into it what it has.
    engine::Node* showVoyageFooter();
    // Null while neither the crew nor that frame is shown.
    FooterWindPin* getWindPin() const { return m_windPin; }

    // Lights the button of the part of the game that the screen belongs to.
    void setSection(FOOTER_MENU_KEY key);

    // ---- touches ----
    // Greyed buttons do nothing.
    void setEnabled(bool isEnabled);
    // The same without a change of look.
    void setTouchable(bool isTouchable) { m_isTouchable = isTouchable; }
    // Forgets the button under the finger.
    void clearTouchBegan();

    void setVisible(bool isVisible) override;
    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch*) override { clearTouchBegan(); }
    void onExit() override;
    void update(float dt) override;

    // ---- the whole bar goes and comes ----
    void menuFadeOut();
    void menuFadeIn();
    void menuDown(std::function<void()> then = {});
    void menuUp(std::function<void()> then = {});
    bool isMoving() const { return m_isMoving; }

    // ---- to other screens ----
    // A screen that has to end something first takes the change into its own hands.
    using ReplaceScene = std::function<void(RZSceneBase* next)>;
    void setReplaceSceneDelegate(ReplaceScene replace) { m_replace = std::move(replace); }
    // Once; does nothing without a next scene.
    void replaceScene(RZSceneBase* next);
    bool isNowReplaceScene() const { return m_isReplacing; }

private:
    void addButtons();
    void enableTouches(float);
    bool canAct() const;
    void act(FOOTER_MENU_KEY key);
    bool beganOnDeck(const engine::Point& point);
    void openMember(float);
    void toggle(FOOTER_MENU_KEY key, FOOTER_OVERLAY overlay);
    void light(FOOTER_MENU_KEY key);
    void addLight(const std::string& file, int zOrder);
    // Starts a motion of the whole bar; false when it isn't its turn.
    bool beginMove(bool isComing);
    engine::IntervalAction* endMove(std::function<void()> then = {});

    RZSceneBase* m_scene = nullptr;
    ReplaceScene m_replace;
    FOOTER_MENU_KEY m_pressed = FOOTER_MENU_NONE;
    FOOTER_MENU_KEY m_section = FOOTER_MENU_NONE;
    FOOTER_MENU_KEY m_lit = FOOTER_MENU_NONE;
    std::optional<int> m_heldMember;
    bool m_isReady = false;
    bool m_isTouchable = true;
    bool m_isGone = false;
    bool m_isMoving = false;
    bool m_isReplacing = false;
    // Children.
    FooterDeckLayer* m_deck = nullptr;
    FooterWindPin* m_windPin = nullptr;
    FooterButtons m_buttons;
    std::vector<engine::Ref<engine::Node>> m_lights;
    FooterMarks m_marks{*this};
    FooterOverlays m_overlays{*this};
};
