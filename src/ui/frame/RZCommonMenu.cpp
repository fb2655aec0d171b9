/*
 * Joins the header and footer bars into one layer, wires the header's taps to the screen and
 * watches for a new game day. init must succeed before anything else is used, as it creates both
 * bars and stores the screen that the callbacks and update reach through m_scene. The touch lock
 * and the last look at the day are static, so they carry over from one screen's menu to the next.
 */
#include "ui/frame/RZCommonMenu.h"

#include <algorithm>

#include "data/tutorial/TutorialProgress.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "db/models/AccountCache.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/frame/StaminaEventListener.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr int64_t kTouchLockMs = 500;

// Draw order among the children. A raised footer, at 160, covers the header at 100 and also the
// layers added above the header at 150.
enum Depth {
    DEPTH_FOOTER = 10,
    DEPTH_ABOVE_FOOTER = 50,
    DEPTH_HEADER = 100,
    DEPTH_ABOVE_HEADER = 150,
    DEPTH_FOOTER_ABOVE_HEADER = 160,
};

}  // namespace

// Starts one full lock length in the past: at clock 0 the difference is 500, which is not below
// 500, so nothing is locked before the first tap.
int64_t RZCommonMenu::s_touchLockTime = -kTouchLockMs;
int64_t RZCommonMenu::s_lastSeen = 0;

RZCommonMenu* RZCommonMenu::create(RZSceneBase& scene, HEADER_TYPE headerType) {
    return engine::make<RZCommonMenu>(scene, headerType);
}

bool RZCommonMenu::init(RZSceneBase& scene, HEADER_TYPE headerType) {
    m_scene = &scene;
    m_header = HeaderMenu::create(headerType);
    m_footer = FooterMenu::create(scene, headerType);
    // getHeader and getFooter return references without a check, so a missing bar has to fail the
    // whole frame here.
    if (!Layer::init() || !m_header || !m_footer) {
        return false;
    }
    addChild(m_header, DEPTH_HEADER);
    addChild(m_footer, DEPTH_FOOTER);
    m_header->setStaminaHealAction([this] { return offerStaminaRecovery(); });
    m_header->setMedalAction([this] {
        // The list of expired medals is the same screen: it makes room for this one.
        RZSceneBase* const medals = ScreenEntries::gashaMedals.create();
        ScreenEntries::gashaMedals.isAt(*m_scene) ? m_scene->replaceScene(medals)
                                                  : m_scene->pushScene(medals);
    });
    // Each login begins anew, also where the clock was set back since the last one.
    static struct DayOfLogin final : AccountCache {
        void empty() override { s_lastSeen = 0; }
    } dayOfLogin;
    // The day of the login counts, whenever the first menu comes.
    const int64_t login = Login::getCurrentLoginTime();
    const int64_t now = Clock::wallSeconds();
    // The maximum lets a later menu keep the newer mark, and the minimum keeps the login from
    // setting one in the future. With no mark and no login time the present counts, so the first
    // check sees no change of day.
    s_lastSeen = std::max(s_lastSeen == 0 && login == 0 ? now : s_lastSeen,
                          std::min(login + Login::getLoginTimeGap(), now));
    scheduleUpdate();
    return true;
}

bool RZCommonMenu::offerStaminaRecovery() {
    // A screen that is no StaminaEventListener gives null here, and the answer is false.
    auto* const screen = dynamic_cast<StaminaEventListener*>(m_scene);
    return screen && !m_scene->isBusy() && screen->beforeRecoveryCallback();
}

// ---- layers -------------------------------------------------------------------------------------

void RZCommonMenu::addLayerAboveFooterMenu(Node* layer) {
    addChild(layer, DEPTH_ABOVE_FOOTER);
}

void RZCommonMenu::addLayerAboveHeaderMenu(Node* layer) {
    addChild(layer, DEPTH_ABOVE_HEADER);
}

void RZCommonMenu::setFooterZOrderToAboveHeader(bool isAbove) {
    reorderChild(m_footer, isAbove ? DEPTH_FOOTER_ABOVE_HEADER : DEPTH_FOOTER);
}

RZTouchStopLayer* RZCommonMenu::createTouchStopLayerUnderFooterMenu() {
    // The larger number lets the footer take a touch before the stop layer does.
    return RZTouchStopLayer::createTouchStopLayer(TouchPriority::FOOTER + 100);
}

RZTouchStopLayer* RZCommonMenu::createTouchStopLayerAboveFooterMenu() {
    return RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP);
}

// ---- the game day -------------------------------------------------------------------------------

void RZCommonMenu::update(float) {
    if (m_isDayChangeChecked) {
        followDay(*m_scene);
    }
}

void RZCommonMenu::followDay(RZSceneBase& scene) {
    if (TutorialProgress::isInTutorial() || scene.isBusy()) {
        return;
    }
    const int64_t now = Clock::wallSeconds();
    // The early return above leaves the mark alone, so a day that ends while the screen is busy is
    // still noticed afterwards. Moving the mark before the check reports each change once.
    const int64_t before = std::exchange(s_lastSeen, now);
    if (before != 0 && UtilityForDateTime::isDayChanged(before, now)) {
        SoundManager::unbindAllWithBlock();
        scene.topScene(BootEntry::create(BootEntry::LAUNCH_DAY_CHANGED));
    }
}

// ---- what else screens share --------------------------------------------------------------------

engine::Sprite* RZCommonMenu::createAdventureKeyInfoSprite() {
    using namespace rzlayout::common;
    constexpr int kMost = 999;
    const int keys = UserDataManager::getInstance().createUserData().getAdventureKey();
    engine::Sprite* sprite = UtilityForLayout::createSpriteFromRZLayout(ADVENTURE_KEY_SPRITE);
    sprite->addChild(RZLabelTTF::createWithLayout(
        formatText(rzresource::common::ADVENTURE_KEY_NUM.get(), std::min(keys, kMost)),
        ADVENTURE_KEY_TEXT, ADVENTURE_KEY_SPRITE.getPoint()));
    return sprite;
}

void RZCommonMenu::setTouchLockTime() {
    s_touchLockTime = Clock::monotonicMilliseconds();
}

bool RZCommonMenu::isLockTime() {
    // A tap at 10000 ms locks up to 10499 and is over at 10500.
    return Clock::monotonicMilliseconds() - s_touchLockTime < kTouchLockMs;
}
