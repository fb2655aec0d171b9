/*
 * Shows the options as rows of one popup and keeps the choice of notifications in step with the
 * server. The server's value is fetched on opening and remembered in m_known, while m_isNotified
 * follows the switch. Both the back button and the footer go through leave(), which sends the
 * choice if the two differ and moves on only after that has worked.
 */
#include "scenes/menu/OptionScene.h"

#include "data/account/AccountRequests.h"
#include "data/notification/UtilityForLocalPush.h"
#include "db/models/user/PlayerOptions.h"
#include "sound/SoundManager.h"
#include "text/option.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/options/OptionSwitches.h"
#include "ui/options/VolumeRow.h"
#include "ui/scene/AskServer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/TwoButtonRow.h"

using namespace rzresource::option;

namespace {

constexpr float kWidth = 275;

}  // namespace

void OptionScene::initAppearance() {
    // In the middle between title and ticker.
    constexpr engine::Point kBetween{0, -3};
    addFrame();
    setSceneTitleWithBackButton(OPTION, true);
    setInformationBarText(OPTION_FOR_SOUND_AND_NOTIFICATION);
    // The footer hands over a scene that already exists. The Ref holds it while the server is
    // asked and lets it go if saving fails and the scene is never shown. The extra retain() gives
    // topScene() a reference of its own, as that of the Ref ends with the callback.
    getCommonMenu()->getFooter().setReplaceSceneDelegate([this](RZSceneBase* next) {
        const auto kept = engine::Ref<RZSceneBase>::adopt(next);
        leave([this, kept] {
            kept->retain();
            topScene(kept);
        });
    });
    RZPopupWindow* popup = RZPopupWindow::createDecorationPopup({303, 0});
    popup->setMenuButtonPriority(TouchPriority::LIST);
    addRows(*popup);
    popup->resizeHeight();
    popup->setPosition(UtilityForKorvel::getGameWindowCenter() + kBetween);
    getBaseLayer()->addChild(popup);
    UIAnimation::sliding(popup);
    // Has to come after addRows(), since the answer sets the switch that is created there.
    fetchNotifications();
}

void OptionScene::addRows(RZPopupWindow& popup) {
    constexpr int kGap = 2;
    const TwoButtonRow::Look look = getOptionLook(kWidth, TouchPriority::LIST);
    popup.addHeight(RZPopupWindow::MARGIN / 2);
    popup.addSlideText(CHARACTER_BOX_PAGER_DESCRIPTION, static_cast<int>(kWidth),
                       FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_10);
    // A row that could not be created is left out together with its gap.
    const auto add = [&popup](engine::Node* row) {
        if (row) {
            popup.addItem(row);
            popup.addHeight(kGap);
        }
    };
    add(TwoButtonRow::create(
        {CHARACTER_BOX_PAGER_BUTTON, CHARACTER_BOX_PAGER_BUTTON_NEW,
         CHARACTER_BOX_PAGER_BUTTON_DEFAULT},
        PlayerOptions::hasBoxPages(),
        [](bool hasPages) { PlayerOptions::hasBoxPages.set(hasPages); }, look));
    m_notifications = TwoButtonRow::createOnOff(
        PUSH_NOTIFICATION, PlayerOptions::areNotificationsOn(),
        [this](bool isOn) { switchNotifications(isOn); }, look);
    add(m_notifications);
    for (const OptionSwitch which :
         {OptionSwitch::ActionSkillsJudgeThemselves, OptionSwitch::ActionSkillMoviesOnceADay,
          OptionSwitch::SkillMoviesOnceADay}) {
        add(createOptionSwitch(which, kWidth, TouchPriority::LIST));
    }
    for (const auto sound :
         {VolumeRow::Sound::Voices, VolumeRow::Sound::Effects, VolumeRow::Sound::Music}) {
        add(VolumeRow::create(sound, kWidth, TouchPriority::LIST));
    }
    popup.addHeight(RZPopupWindow::MARGIN / 2);
}

// ---- the notifications --------------------------------------------------------------------------

void OptionScene::fetchNotifications() {
    // If this fails the menu opens directly, not by way of leave(): m_known is still empty, so
    // there is nothing to compare or save.
    askServer(this, AccountRequests::fetchNotifications,
              [this](ASYNC_RESULT result, std::optional<bool> isOn) {
                  if (result != ASYNC_RESULT_SUCCESS) {
                      openMenu();
                      return;
                  }
                  // The server may answer without a value. The local choice then counts as the
                  // known one, and nothing is sent unless the player changes it.
                  m_isNotified = isOn.value_or(PlayerOptions::areNotificationsOn());
                  m_known = m_isNotified;
                  m_notifications->choose(m_isNotified);
                  PlayerOptions::areNotificationsOn.set(m_isNotified);
              });
}

void OptionScene::switchNotifications(bool isOn) {
    m_isNotified = isOn;
    PlayerOptions::areNotificationsOn.set(isOn);
    // Pushes that are already planned would still arrive, so they are cancelled at once, without
    // waiting for the server.
    if (!isOn) {
        UtilityForLocalPush::cancelAllLocalPush();
    }
}

void OptionScene::leave(std::function<void()> then) {
    // An empty m_known equals neither true nor false, hence the separate test. Switching from on
    // to off and back to on ends with equal values and sends nothing.
    if (!m_known || m_known == m_isNotified) {
        then();
        return;
    }
    const auto request = [isOn = m_isNotified](RZHttpAgent& agent, auto done) {
        AccountRequests::saveNotifications(isOn, agent, done);
    };
    askServer(this, request, [this, then = std::move(then)](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            then();
            return;
        }
        // The choice is as it was before, and the next try to leave asks the server for nothing.
        m_isNotified = *m_known;
        PlayerOptions::areNotificationsOn.set(m_isNotified);
        m_notifications->choose(m_isNotified);
    });
}

void OptionScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave([this] { openMenu(); });
}
