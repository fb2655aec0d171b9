#pragma once

#include <functional>
#include <optional>

#include "data/user/HeldBack.h"
#include "data/user/UserDataObject.h"
#include "engine/Layer.h"
#include "ui/frame/HeaderType.h"

struct AllianceData;
class HeaderAlliance;
class HeaderFigures;
class HeaderLeague;
class HeaderMenuStamina;
class RZGradientWindow;

// The bar at the top of nearly every screen. It shows the player as he is, less what he hasn't seen
// yet (HeldBack). A finger on the bar opens a window with the experience.
class HeaderMenu : public engine::Layer {
public:
    static HeaderMenu* create(HEADER_TYPE type);

    bool init(HEADER_TYPE type);
    using Layer::init;

    // ---- what it shows ----
    // The header looks again by itself whenever the player's row has changed; only what stands
    // elsewhere, as the points of the board game, needs this call.
    void updateUserData();
    const UserDataObject& getUserData() const { return m_user; }
    // For a screen that counts the player's figures up by itself from then on.
    void setUserData(const UserDataObject& user);
    // The player has seen a reward: lets go of what was held back, with the picture for new jewels.
    void showReward(HeldBack& held, const HeldBack::Figures& figures);
    void setAllianceData(const AllianceData& alliance);
    void playMagicStoneAnimation();
    void playStaminaLimitUpAnimation();

    // ---- touches ----
    void setHeaderTouchEnabled(bool isEnabled) { m_isTouchable = isEnabled; }
    // The button that recovers stamina, where the screen offers that. The action tells whether the
    // screen takes the tap.
    void setStaminaHealAction(std::function<bool()> action) { m_healStamina = std::move(action); }
    // What the button beside the medals opens.
    void setMedalAction(std::function<void()> action) { m_openMedals = std::move(action); }
    void setEnableStaminaHealButton(bool isEnabled);
    void setStaminaHealTouchEnabled(bool isEnabled) { m_isHealTouchable = isEnabled; }
    // Null where the header has none.
    HeaderMenuStamina* getStamina() const { return m_stamina; }

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch*) override { letGo(); }
    void update(float dt) override;

    // ---- slides out of the screen and back ----
    void headerUp(std::function<void()> then = {}) { slide(false, std::move(then)); }
    void headerDown(std::function<void()> then = {}) { slide(true, std::move(then)); }
    bool isSliding() const { return m_isSliding; }

private:
    enum class Pressed { Nothing, Bar, HealButton, MedalButton };

    void show(const UserDataObject& user);
    void addMedalButton();
    bool isOnHealButton(const engine::Point& point) const;
    bool beganOnMedals(const engine::Point& point);
    void showExperience(float touchX);
    void placeExperience(float touchX);
    void letGo();
    void slide(bool isComing, std::function<void()> then);
    void playAnimation(const char* file);

    HEADER_TYPE m_type = HEADER_NORMAL;
    UserDataObject m_user;
    bool m_isCountedUp = false;  // by the screen
    int m_revision = 0;
    std::function<bool()> m_healStamina;
    std::function<void()> m_openMedals;
    bool m_isTouchable = true;
    bool m_isHealTouchable = false;
    bool m_isSliding = false;
    Pressed m_pressed = Pressed::Nothing;
    std::optional<int64_t> m_lastTouchMs;
    // Children, null where the header has none.
    HeaderFigures* m_figures = nullptr;
    HeaderLeague* m_league = nullptr;
    HeaderAlliance* m_alliance = nullptr;
    HeaderMenuStamina* m_stamina = nullptr;
    engine::Node* m_medalButton = nullptr;
    RZGradientWindow* m_experience = nullptr;
};
