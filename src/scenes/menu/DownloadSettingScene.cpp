/*
 * Lets the player switch between keeping all downloaded files and keeping only the needed ones.
 * m_keepsAll is the setting in force and m_isAllChosen the one ticked on the panel; they differ
 * between a tap on a choice and its confirmation. Switching to all files only stores the option,
 * while switching to few files first removes the others, in portions driven by update and reported
 * to removed. Both ways end in set, which makes the two flags equal again and rebuilds the panel.
 */
#include "scenes/menu/DownloadSettingScene.h"

#include "data/start/ResourceNeeds.h"
#include "db/models/user/PlayerOptions.h"
#include "engine/Sprite.h"
#include "resources/ResourceController.h"
#include "sound/SoundManager.h"
#include "text/download_setting_v2.h"
#include "text/misc_menu.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/popup/RZLoadingPopup.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using UtilityForKorvel::addChildAt;
using namespace rzresource::download_setting_v2;

namespace {

// Limits the work of one frame, so that the progress popup can be redrawn between portions.
constexpr int kFilesInFrame = 100;
constexpr engine::Point kDownloadBelowTitle{0, -20};

}  // namespace

void DownloadSettingScene::initAppearance() {
    addFrame();
    setSceneTitleWithBackButton(rzresource::misc_menu::DOWNLOAD_SETTING, true);
    m_keepsAll = m_isAllChosen = PlayerOptions::keepsAllData();
    showPanel();
    UIAnimation::showPopup(m_panel);
}

// Builds the panel from the two flags. It is called again after each change instead of altering
// the old panel, so anything that changes a flag must call it for the change to be seen.
void DownloadSettingScene::showPanel() {
    if (m_panel) {
        m_panel->removeFromParent();
    }
    // Names the setting in force, not the ticked one, so it stays the same while the player taps
    // the choices.
    const PopupRow now(m_keepsAll ? SETTING_NORMAL : SETTING_SMALL, FontCodes::FONT_COLOR_RED,
                       FontCodes::FONT_PATTERN_14);
    const Popup panel{
        .rows = {DOWNLOAD_SETTING, now, lines({createChoice(true), createChoice(false)})},
        .buttons = {{SETTING_BUTTON, [this] { apply(); }}}};
    m_panel = panel.create(TouchPriority::LIST);
    m_panel->setPosition(UtilityForKorvel::getGameWindowCenter() + kDownloadBelowTitle);
    getBaseLayer()->addChild(m_panel);
}

engine::Node* DownloadSettingScene::createChoice(bool keepsAll) {
    constexpr engine::Size kSize{248, 50};
    constexpr float kMargin = 5;
    engine::Sprite* plate = engine::Sprite::create();
    plate->setTextureRect({0, 0, kSize.width, kSize.height});
    plate->setColor({0, 0, 0});
    engine::Sprite* box = UtilityForLayout::safeCreateForCCSprite("common_checkbox_bg.png");
    const engine::Size& boxSize = box->getContentSize();
    const engine::Point boxPlace{kMargin, kSize.height - 4};
    addChildAt(plate, box, boxPlace, {0, 1});
    // Exactly one of the two choices gets the check mark, as they are created with opposite
    // values.
    if (keepsAll == m_isAllChosen) {
        addChildAt(plate, UtilityForLayout::safeCreateForCCSprite("common_checkbox_check.png"),
                   boxPlace, {0, 1});
    }
    const auto addText = [plate](const std::string& text, FontCodes::FONT_PATTERN pattern,
                                 float width, const engine::Point& place) {
        RZSlideText* line = RZSlideText::create(
            text, {.width = static_cast<int>(width), .height = 18, .pattern = pattern});
        line->startInnerScheduler();
        addChildAt(plate, line, place, {0, 0.5f});
    };
    // The caption starts right of the box, with a margin on either side of it. If the box were 30
    // wide, left would be 40 and the caption would get 248 - 40 - 5 = 203.
    const float left = 2 * kMargin + boxSize.width;
    addText(keepsAll ? CHANGE_NORMAL : CHANGE_SMALL, FontCodes::FONT_PATTERN_14,
            kSize.width - left - kMargin, {left, boxPlace.y - boxSize.height / 2});
    addText(keepsAll ? NORMAL_DOWNLOAD : SMALL_CAPACITY, FontCodes::FONT_PATTERN_10,
            kSize.width - 2 * kMargin, {kMargin, 11});

    auto* item = RZMenuItemSprite::create(plate);
    item->setAnchorPoint({0, 0});
    item->setPosition({0, 0});
    item->setCallback([this, keepsAll] {
        SoundManager::playTapSE();
        // Only the tick moves here. Nothing is stored until the player presses the setting button
        // and confirms.
        m_isAllChosen = keepsAll;
        showPanel();
    });
    engine::Node* choice = engine::Node::create();
    choice->setContentSize(kSize);
    choice->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST));
    return choice;
}

// ---- a change -----------------------------------------------------------------------------------

void DownloadSettingScene::ask(const std::string& title, const std::string& explanation,
                               const std::string& question, const std::function<void()>& yes) {
    Popup popup{.title = title, .buttons = {Popup::yes(yes), Popup::no()}};
    // Going back asks without an explanation, and then the scrolling row is left out.
    if (!explanation.empty()) {
        popup.add({8, PopupRow::scrolled(explanation)});
    }
    popup.add({8, question, 8});
    popups().show(popup);
}

void DownloadSettingScene::apply() {
    // Nothing to do if the ticked setting is already in force.
    if (m_keepsAll == m_isAllChosen || isBusy()) {
        return;
    }
    if (m_isAllChosen) {
        // Nothing is fetched now: missing files come when a screen asks for them.
        ask(NORMAL_NOTICE, NORMAL_ATTENTION, NORMAL_ASK, [this] { set(true); });
    } else {
        ask(SMALL_NOTICE, SMALL_ATTENTION, SMALL_ASK, [this] { beginRemoval(); });
    }
}

void DownloadSettingScene::set(bool keepsAll) {
    PlayerOptions::keepsAllData.set(keepsAll);
    m_keepsAll = m_isAllChosen = keepsAll;
    showPanel();
}

// Starts the removal and returns; the work follows in update. The footer is disabled and
// backButtonPressed refuses while m_progress is set, so the player can't leave halfway.
void DownloadSettingScene::beginRemoval() {
    getCommonMenu()->getFooter().setEnabled(false);
    m_keepAwake.emplace();
    m_progress = RZLoadingPopup::createForClearResource();
    m_progress->setPosition(UtilityForKorvel::getGameWindowCenter());
    getBaseLayer()->addChild(m_progress, 1);
    // This panel doesn't come back: set builds a new, visible one at the end.
    m_panel->setVisible(false);
    ResourceController::getInstance().clearNeedlessResourceBySmallCapacityMode(
        findNeededResources(), {this, &DownloadSettingScene::removed});
    scheduleUpdate();
}

void DownloadSettingScene::update(float) {
    // A false result ends the portions, and with them the calls of update.
    if (!ResourceController::getInstance().clearResources(kFilesInFrame)) {
        unscheduleUpdate();
    }
}

void DownloadSettingScene::removed(ResourceRemoval::ClearResourcesCallbackMessage* message) {
    int cleared = 0;
    int total = 0;
    ResourceController::getInstance().getClearProgress(&cleared, &total);
    if (total > 0) {
        // The division is done in integers, so the percentage is rounded down: 250 of 700 gives
        // 25000 / 700 = 35. A total of zero is kept out by the condition above.
        m_progress->setProgressPercentage(static_cast<float>(cleared * 100 / total));
    }
    if (!message->finished) {
        return;
    }
    m_keepAwake.reset();
    m_progress->removeFromParent();
    // Must be null again, since backButtonPressed takes it as the sign that a removal is running.
    m_progress = nullptr;
    getCommonMenu()->getFooter().setEnabled(true);
    ResourceController::getInstance().readResList();
    // Whoever is interrupted before that still keeps all.
    set(false);
}

void DownloadSettingScene::backButtonPressed() {
    if (m_progress) {
        return;  // files are gone already
    }
    SoundManager::playTapSE();
    if (m_keepsAll == m_isAllChosen) {
        openMenu();
    } else {
        // A choice was ticked but not applied, so leaving would lose it; the player is asked
        // first.
        ask("", "", BACK_ATTENTION, [this] { openMenu(); });
    }
}
