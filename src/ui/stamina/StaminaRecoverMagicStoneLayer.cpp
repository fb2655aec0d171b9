#include "ui/stamina/StaminaRecoverMagicStoneLayer.h"

#include <algorithm>

#include "data/user/StaminaRecovery.h"
#include "data/user/UserDataManager.h"
#include "framework/core/WeakPointer.h"
#include "sound/SoundManager.h"
#include "text/stamina_recovery_popup.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/stamina_recovery_popup.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/stamina/MagicStoneEmptyWindow.h"
#include "ui/stamina/ValueChangeRow.h"
#include "ui/widgets/RZPopupWindow.h"

namespace layout = rzlayout::stamina_recovery_popup;
using namespace rzresource::stamina_recovery_popup;

namespace {

enum Tag { TAG_YES = 1, TAG_NO };

}  // namespace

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
        show(createConfirmation(user), [this] { cancel(); });
    } else {
        const auto toShop = [this] {
            MagicStoneEmptyWindow::openShop(*m_screen,
                                            {this, &StaminaRecoverMagicStoneLayer::cancel});
        };
        const Popup popup = MagicStoneEmptyWindow::create(toShop, toShop);
        show(popup.create(priority - 1), popup.getBack({}));  // It stays below the shop.
    }
    return true;
}

void StaminaRecoverMagicStoneLayer::show(RZPopupWindow* popup, std::function<void()> back) {
    if (m_popup) {
        m_popup->removeFromParent();
    }
    m_popup = popup;
    m_back = std::move(back);
    addChild(popup, 1);
    UIAnimation::showPopup(popup);
}

RZPopupWindow* StaminaRecoverMagicStoneLayer::createConfirmation(const UserDataObject& user) {
    constexpr int kLimit = UserDataObject::STAMINA_LIMIT;
    constexpr int kTextWidth = 275;
    const int now = user.getCurrentStamina();
    const int after = std::min(now + user.getMaxStamina(), kLimit);

    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(getTouchPriority() - 1);
    popup->addYesNoButton({this, &StaminaRecoverMagicStoneLayer::pay},
                          {this, &StaminaRecoverMagicStoneLayer::cancel}, TAG_YES, TAG_NO);
    popup->getButtonByTag(TAG_YES)->setEnabled(now < kLimit);
    popup->addHeight(8);
    if (after == kLimit) {
        popup->addLabel(STAMINA_LIMIT, FontCodes::FONT_COLOR_RED, FontCodes::FONT_PATTERN_9);
        popup->addHeight(2);
    }
    popup->addSlideText(MAGIC_STONE_STAMINA_RECOVERY_ASK, kTextWidth);
    popup->addHeight(8);

    auto* jewels = ValueChangeRow::create(
        MAGIC_STONE_LABEL, {layout::MAGIC_STONE_LABLE, layout::MAGIC_STONE_CURRENT_VALUE_LABEL,
                            layout::MAGIC_STONE_ARROW, layout::MAGIC_STONE_USED_VALUE_LABEL});
    jewels->show(user.getMagicStone(), user.getMagicStone() - 1, FontCodes::FONT_COLOR_RED);
    popup->addItem(jewels);
    popup->addHeight(4);
    auto* stamina = ValueChangeRow::create(
        STAMINA_LABEL, {layout::STAMINA_LABLEL, layout::STAMINA_BASE_VALUE_LABEL,
                        layout::STAMINA_ARROW, layout::STAMINA_VALUE_LABEL});
    stamina->show(now, after,
                  after == kLimit                ? FontCodes::FONT_COLOR_RED
                  : after > user.getMaxStamina() ? FontCodes::FONT_COLOR_ORANGE
                                                 : FontCodes::FONT_COLOR_NORMAL);
    popup->addItem(stamina);
    popup->addTitle(MAGIC_STONE_STAMINA_RECOVER);
    popup->resizeHeight();
    return popup;
}

void StaminaRecoverMagicStoneLayer::pay() {
    SoundManager::playTapSE();
    m_popup->setVisible(false);
    askServer(this, StaminaRecovery::staminaRecoveryWhenUseMagicStone,
              [this](ASYNC_RESULT result) { paid(result); });
}

void StaminaRecoverMagicStoneLayer::paid(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_SUCCESS) {
        const auto end = [this] { this->end(m_outcomes.recovered); };
        show(UtilityForPopup::createNoTitleLabelOnlyOKPopup(STAMINA_RECOVERED, end,
                                                            getTouchPriority() - 1),
             end);
        return;
    }
    const FastDelegate0 read(this, &StaminaRecoverMagicStoneLayer::askAgain);
    if (result != ASYNC_RESULT_IMPORTANT_NEWS ||
        !m_screen->pushScene(ScreenEntries::importantNews.create(read))) {
        m_popup->setVisible(true);
    }
}

void StaminaRecoverMagicStoneLayer::askAgain() {
    m_popup->setVisible(true);
}

void StaminaRecoverMagicStoneLayer::end(const std::function<void()>& outcome) {
    SoundManager::playTapSE();
    const auto called = outcome;
    removeFromParent();
    if (called) {
        called();
    }
}

void StaminaRecoverMagicStoneLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_popup->isVisible()) {
        m_back();
    }
}
