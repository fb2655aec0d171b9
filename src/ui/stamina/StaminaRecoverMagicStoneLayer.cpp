/*
 * Offers stamina for one jewel, sends the request and reports how it went. The layer begins with
 * the question or, without jewels, with the way to the shop. Yes leads to pay, the server's answer
 * to paid, and from there either the success popup follows or the question comes again with new
 * figures. show swaps the popups, so m_popup and m_back belong together. Leaving goes through end,
 * which removes the layer before it calls the outcome.
 */
#include "ui/stamina/StaminaRecoverMagicStoneLayer.h"

#include <algorithm>

#include "data/user/StaminaRecovery.h"
#include "data/user/UserDataManager.h"
#include "framework/core/WeakPointer.h"
#include "text/stamina_recovery_popup.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/stamina_recovery_popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/stamina/MagicStoneEmptyWindow.h"
#include "ui/stamina/ValueChangeRow.h"
#include "ui/widgets/RZPopupWindow.h"

namespace layout = rzlayout::stamina_recovery_popup;
using namespace rzresource::stamina_recovery_popup;

StaminaRecoverMagicStoneLayer* StaminaRecoverMagicStoneLayer::create(RZSceneBase& screen,
                                                                     Outcomes outcomes,
                                                                     int priority) {
    return engine::make<StaminaRecoverMagicStoneLayer>(screen, std::move(outcomes), priority);
}

bool StaminaRecoverMagicStoneLayer::init(RZSceneBase& screen, Outcomes outcomes, int priority) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_outcomes = std::move(outcomes);
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    if (user.getMagicStone() > 0) {
        show(createConfirmation(user));
    } else {
        const auto toShop = [this] {
            // Coming back from the shop ends this layer as cancelled, and so does a shop that
            // can't be opened, since openShop then calls cancel itself.
            MagicStoneEmptyWindow::openShop(*m_screen,
                                            {this, &StaminaRecoverMagicStoneLayer::cancel});
        };
        show(MagicStoneEmptyWindow::create(toShop, toShop));
    }
    return true;
}

// A popup stays until the next one, also below the shop.
void StaminaRecoverMagicStoneLayer::show(const Popup& popup) {
    if (m_popup) {
        m_popup->removeFromParent();
    }
    m_popup = popup.create(getTouchPriority() - 1);
    // Kept for keyBackClicked, and replaced with each popup so that the key fits what is on the
    // screen.
    m_back = popup.getBack({});
    addChild(m_popup, 1);
    UIAnimation::showPopup(m_popup);
}

Popup StaminaRecoverMagicStoneLayer::createConfirmation(const UserDataObject& user) {
    // The count is remembered here because paid compares it with the one after the request.
    m_jewels = user.getMagicStone();
    constexpr int kLimit = UserDataObject::STAMINA_LIMIT;
    constexpr int kTextWidth = 275;
    const int now = user.getCurrentStamina();
    // A jewel adds a whole maximum to what is there: 30 of 100 becomes 130, unless the limit is
    // lower.
    const int after = std::min(now + user.getMaxStamina(), kLimit);
    auto* stamina = ValueChangeRow::create(
        STAMINA_LABEL, {layout::STAMINA_LABLEL, layout::STAMINA_BASE_VALUE_LABEL,
                        layout::STAMINA_ARROW, layout::STAMINA_VALUE_LABEL});
    // The limit is tested first, because a value at the limit may also lie above the maximum and
    // would then turn orange.
    stamina->show(now, after,
                  after == kLimit                ? FontCodes::FONT_COLOR_RED
                  : after > user.getMaxStamina() ? FontCodes::FONT_COLOR_ORANGE
                                                 : FontCodes::FONT_COLOR_NORMAL);
    auto* jewels = ValueChangeRow::create(
        MAGIC_STONE_LABEL, {layout::MAGIC_STONE_LABLE, layout::MAGIC_STONE_CURRENT_VALUE_LABEL,
                            layout::MAGIC_STONE_ARROW, layout::MAGIC_STONE_USED_VALUE_LABEL});
    jewels->show(user.getMagicStone(), user.getMagicStone() - 1, FontCodes::FONT_COLOR_RED);
    const auto question = [](RZPopupWindow& popup) {
        popup.addSlideText(MAGIC_STONE_STAMINA_RECOVERY_ASK, kTextWidth);
    };
    Popup popup{.title = MAGIC_STONE_STAMINA_RECOVER,
                .rows = {stamina, 4, jewels, 8, question, 8},
                .buttons = {Popup::yes([this] { pay(); }), Popup::no([this] { cancel(); })}};
    // The condition uses the stamina from when the popup was made. It changes only when the
    // question is built again.
    popup.buttons[0].when = [now] { return now < kLimit; };
    if (after == kLimit) {
        popup.rows.back() = 2;
        popup.add({PopupRow::red(STAMINA_LIMIT, FontCodes::FONT_PATTERN_9), 8});
    }
    return popup;
}

void StaminaRecoverMagicStoneLayer::pay() {
    // The popup is hidden and not removed, since show still takes it away later. While it is
    // hidden, the back key does nothing.
    m_popup->setVisible(false);
    askServer(this, StaminaRecovery::staminaRecoveryWhenUseMagicStone,
              [this](ASYNC_RESULT result) { paid(result); });
}

void StaminaRecoverMagicStoneLayer::paid(ASYNC_RESULT result) {
    // The player's own figures tell, also when the answer couldn't be read.
    const bool isPaid = UserDataManager::getInstance().createUserData().getMagicStone() < m_jewels;
    if (result == ASYNC_RESULT_SUCCESS || isPaid) {
        show({.rows = {STAMINA_RECOVERED},
              .buttons = {Popup::ok([this] { end(m_outcomes.recovered); })}});
        return;
    }
    const FastDelegate0 read(this, &StaminaRecoverMagicStoneLayer::askAgain);
    // News is shown first, and the question returns when it has been read. For other failures, or
    // when the news can't be opened, the question comes at once, as the hidden popup would
    // otherwise leave the player with nothing to press.
    if (result != ASYNC_RESULT_IMPORTANT_NEWS ||
        !m_screen->pushScene(ScreenEntries::importantNews.create(read))) {
        askAgain();
    }
}

void StaminaRecoverMagicStoneLayer::askAgain() {
    show(createConfirmation(UserDataManager::getInstance().createUserData()));
}

void StaminaRecoverMagicStoneLayer::end(const std::function<void()>& outcome) {
    // The outcome is a member of this layer, which removeFromParent may destroy. From there on
    // only the local copy may be used.
    const auto called = outcome;
    removeFromParent();
    if (called) {
        called();
    }
}

void StaminaRecoverMagicStoneLayer::keyBackClicked() {
    // The key counts as handled even while the popup is hidden, so that nothing else acts on it.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_popup->isVisible()) {
        const auto back = m_back;  // which may end this layer
        back();
    }
}
