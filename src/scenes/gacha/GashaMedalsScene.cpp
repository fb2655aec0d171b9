/*
 * Shows one of two lists of medals, those the player holds or those that have expired, as
 * m_isHistory says. initAppearance() sets up the frame and asks the server, and show() adds the
 * list, the note and the switching button once the answer is in. The lists themselves lie in
 * LimitedGashaMedalDataManager, which the request fills and show() reads. Switching replaces the
 * scene with a new one of the other kind, so the flag stays constant for a scene's whole life.
 */
#include "scenes/gacha/GashaMedalsScene.h"

#include "data/gacha/LimitedGashaMedalDataManager.h"
#include "scenes/gacha/MedalList.h"
#include "sound/SoundManager.h"
#include "text/bar.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/AskServer.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::bar;

void GashaMedalsScene::initAppearance() {
    setBackground();
    // In small letters, beside the button.
    setSceneTitleWithBackButton(m_isHistory ? text::LIMITED_GASHA_MEDAL_EXPIRATION_INFO_SCENE_TITLE
                                            : text::LIMITED_GASHA_MEDAL_POSSESSION_INFO_SCENE_TITLE,
                                true,
                                {rzlayout::common::TITLE_LABEL, UtilityForScene::title::MINI});
    setCommonMenu(HEADER_GASHA_MEDAL);
    getCommonMenu()->getFooter().setVisible(false);
    // The header's button leads to the list of medals, which may be the one shown already.
    getCommonMenu()->getHeader().setHeaderTouchEnabled(m_isHistory);
    // Takes the flag by value, so the request needs nothing from the scene.
    const auto request = [isHistory = m_isHistory](RZHttpAgent& agent, AsyncCallback done) {
        auto& medals = LimitedGashaMedalDataManager::getInstance();
        if (isHistory) {
            // Expired medals are fetched on every visit; those in hand only if their number has
            // changed since the last sync.
            medals.syncUserLimitedGashaMedalExpired(agent, std::move(done));
        } else if (medals.hasUserMedalNumChangedFromLastSync()) {
            medals.syncUserLimitedGashaMedalAvailable(agent, std::move(done));
        } else {
            // With nothing to fetch it reports success at once, so show() is reached the same way
            // in both cases.
            done(agent, ASYNC_RESULT_SUCCESS);
        }
    };
    askServer(this, request, [this](ASYNC_RESULT result) { show(result); });
}

// The content depends on the synced data, so a failed request leaves for home before any of it is
// built.
void GashaMedalsScene::show(ASYNC_RESULT result) {
    if (result != ASYNC_RESULT_SUCCESS) {
        goHome();
        return;
    }
    constexpr engine::Size kWindow{288, 237};
    constexpr engine::Point kList{160, 264};
    constexpr engine::Point kButton{282, 398};
    constexpr float kMargin = 14;
    const auto& medals = LimitedGashaMedalDataManager::getInstance();
    RZPopupWindow* window = RZPopupWindow::createDecorationPopup(kWindow);
    window->setPosition(kList);
    UtilityForKorvel::addChildAt(window,
                                 m_isHistory
                                     ? MedalList::createExpired(medals.getExpiredMedals())
                                     : MedalList::createAvailable(medals.getAvailableMedals()),
                                 {kWindow.width / 2, kMargin}, {0.5f, 0});
    getBaseLayer()->addChild(window);

    RZPopupWindow* note = RZPopupWindow::createDecorationPopup({kWindow.width, 0});
    note->addHeight(8);
    note->addTextAreaLeft(m_isHistory ? text::LIMITED_GASHA_MEDAL_EXPIRATION_INFO_NOTE_A
                                      : text::LIMITED_GASHA_MEDAL_POSSESSION_INFO_NOTE_A,
                          FontCodes::FONT_COLOR_RED, FontCodes::FONT_PATTERN_10);
    note->addHeight(3);
    note->resizeHeight();
    // Needs the height that resizeHeight() has just set, as the note was created with none. A note
    // 40 high gets y = 264 - 118.5 - 20 - 7 = 118.5, which leaves a gap of 7 below the window.
    note->setPosition(
        {kList.x, kList.y - kWindow.height / 2 - note->getContentSize().height / 2 - 7});
    getBaseLayer()->addChild(note);

    // The picture stands for the list that the button leads to, not for the one on screen.
    auto* item = RZMenuItemSprite::createWithFileName(
        m_isHistory ? "gasha_limited_medal_btn_list.png" : "gasha_limited_medal_btn_list_lost.png");
    item->enableTapAnimation();
    item->setPosition(kButton);
    item->setCallback([this] {
        SoundManager::playTapSE();
        // Replacing instead of pushing keeps the scene stack from growing as the player goes to
        // and fro.
        replaceScene(new GashaMedalsScene(!m_isHistory));
    });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::TITLE), 1);
    startFade();
    // Set last, and only after a success, when the screen is complete.
    m_isBackKeyEnabled = true;
}

// From the expired medals this leads to the list of those in hand; only from there does it leave
// for the scene below.
void GashaMedalsScene::backButtonPressed() {
    SoundManager::playTapSE();
    if (m_isHistory) {
        replaceScene(new GashaMedalsScene);
    } else {
        popScene();
    }
}
