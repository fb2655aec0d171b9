/*
 * Builds the entrance screen of the run in stages: the state of play is fetched, the resources are
 * loaded, then show() lays out the pictures and buttons. The answer of the ranking sets off the
 * greeting, a chain of help, gifts and the notice about a lost run. Event, stage and rights are
 * read from the shared RunPlay, so nothing that depends on them may be drawn before the fetch is
 * done. The start button reflects the period and the rights at the moment it was drawn, which is
 * why start() checks both again and updateStart() draws it anew.
 */
#include "scenes/rungame/RunGameScene.h"

#include <ranges>

#include "data/rungame/RunPlay.h"
#include "db/models/Period.h"
#include "db/models/StoredValue.h"
#include "db/models/master/event/MstEventHelpModel.h"
#include "db/models/master/rungame/MstRunGameEventModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/ranking/RankingLists.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/ranking/RewardPages.h"
#include "scenes/rungame/RunPopups.h"
#include "sound/SoundManager.h"
#include "text/rungame_top.h"
#include "ui/elements/Parts.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/LiveText.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/LastPlace.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TimeText.h"
#include "ui/widgets/RZMenu.h"

namespace text = rzresource::rungame_top;

namespace {

// Stays 0 until explain() has put up the help once.
constexpr StoredValue<int> kWasExplained{"v15.1.0_RunGameFirstHelPPopupFlag", 0};
constexpr engine::Point kStart{160, 85};

enum Depth { GROUND, WINDOW, BUTTONS };

RunPlay& play() {
    return RunPlay::getInstance();
}

// Reads the clock at each call, so two calls on the same visit can differ when the period ends in
// between.
bool isOpen() {
    return MstRunGameEventModel::isPeriodHolding(play().eventId, play().stage,
                                                 Clock::wallSeconds());
}

}  // namespace

void RunGameScene::initAppearance() {
    open();
    SoundManager::fadeOutAndPlayBGM("OrvestaRun_BGM_Outgame_01.awb");
    getCommonMenu()->getHeader().setVisible(false);
    // The function captures nothing, so it can outlive this scene and make a fresh one.
    LastPlace::set([]() -> RZSceneBase* { return new RunGameScene; });
    fetch({&RunPlay::fetch}, [this] {
        // There may be no such event now.
        play().eventId > 0 ? loadRunResources(*this, m_resources, {this, &RunGameScene::show})
                           : giveUp();
    });
}

// ---- what there is to see ----

void RunGameScene::show() {
    engine::Node& base = *getBaseLayer();
    addPicture(base, "rungame_outgame_bg.png", {160, 240}, GROUND);
    addPicture(base, "rungame_top_window.png", {160, 260}, WINDOW);
    addPicture(base, "rungame_ranking_btn_bg.png", {160, 408}, WINDOW);
    addPicture(base, "rungame_top_title.png", {160, 443}, WINDOW);
    addTime();
    addButtons();
    addStart();
    // The visit goes on, whether the ranking comes or not.
    RankingLists* const rankings =
        RankingLists::create(*this, Rankings::runGame(), [this](ASYNC_RESULT) {
            // However often the callback comes, the exchange yields false only the first time, so
            // the player is greeted once per scene. Each step of the greeting has to call its
            // "then", or the steps after it never come.
            if (!std::exchange(m_isGreeted, true)) {
                greet({[this](const Then& then) { explain(then); },
                       [this](const Then& then) {
                           GiftsLayer::show(*this, play().takeGifts(), then);
                       },
                       [this](const Then& then) { tellLostRun(then); }});
            }
        });
    base.addChild(rankings, BUTTONS);
    rankings->open();
}

void RunGameScene::addTime() {
    // Outside the period neither the text nor its ground is created.
    if (!isOpen()) {
        return;
    }
    const int64_t start = MstRunGameEventModel::getStartDate(play().eventId, play().stage);
    const int64_t end = MstRunGameEventModel::getEndDate(play().eventId, play().stage);
    engine::Sprite* const ground =
        addPicture(*getBaseLayer(), "rungame_top_time_bg.png", {160, 413}, WINDOW);
    // The text becomes a child of the very ground its function captures, so the pointer isn't left
    // behind when the ground goes.
    engine::Node* const left =
        LiveText::createSliding(120, FontCodes::FONT_PATTERN_10, [ground, start, end] {
            const int64_t now = Clock::wallSeconds();
            const std::string rest =
                ::isOpen(now, start, end) ? UtilityForDateTime::limitTimeStr(now, start, end) : "";
            // If the period ends while the screen is open, the text turns empty and its ground is
            // hidden with it, so no bare strip remains.
            ground->setVisible(!rest.empty());
            return rest.empty() ? "" : formatText(text::TIME_TEXT.get(), rest);
        });
    left->setPosition({ground->getContentSize().width / 2, ground->getContentSize().height / 2});
    ground->addChild(left);
}

void RunGameScene::addButtons() {
    constexpr engine::Color3 kGrey{128, 128, 128};
    engine::Node& base = *getBaseLayer();
    constexpr float kUpper = 410;
    addPicture(base, "rungame_btn_back_bg.png", {0, kUpper}, WINDOW)->setAnchorPoint({0, 0});
    addPictureButton(base, "rungame_btn_back.png", {7, kUpper + 2}, BUTTONS,
                     whenFree([this] { backButtonPressed(); }), TouchPriority::LIST, {0, 0});
    addPictureButton(base, "rungame_top_btn_help.png", {320, kUpper}, BUTTONS,
                     whenFree([this] { showRunHelp(*this); }), TouchPriority::LIST, {1, 0});
    addPictureButton(base, "rungame_top_btn_reward.png", {-2, 57}, BUTTONS,
                     whenFree([this] { pushScene(new RewardsScene(RewardPages::runGame())); }),
                     TouchPriority::LIST, {0, 0});
    RZMenu* const errands = addPictureButton(
        base, "rungame_top_btn_tobble.png", {323, 57}, BUTTONS, whenFree([this] {
            pushScene(ScreenEntries::errands.create(ErrandEntrance::RunGame, false));
        }),
        TouchPriority::LIST, {1, 0});
    // Outside the period this button stays in sight but is grey and can't be pressed, while back,
    // help and rewards go on working.
    if (errands && !isOpen()) {
        errands->setEnabled(false);
        UtilityForKorvel::setColorRecursive(errands, kGrey);
    }
}

// Sets m_start to a plain picture outside the period, which takes no press, or else to a button
// that carries one mark for each right.
void RunGameScene::addStart() {
    if (!isOpen()) {
        m_start = addPicture(*getBaseLayer(), "rungame_top_btn_start_off.png", kStart, BUTTONS);
        return;
    }
    m_start = addPictureButton(*getBaseLayer(), "rungame_top_btn_start.png", kStart, BUTTONS,
                               whenFree([this] { start(); }));
    // The marks stand 15.5 apart, and the second is in the middle: three rights give x = 144.5,
    // 160 and 175.5 at y = 70. Being children of m_start, they go when it is removed. Without a
    // button there are no marks.
    for (int i = 0; m_start && i < play().rights; ++i) {
        constexpr float kStep = 15.5f;
        addPicture(*m_start, "rungame_top_start_times_on.png",
                   kStart + engine::Point{kStep * static_cast<float>(i - 1), -15}, 1);
    }
}

// Draws the part from scratch, since both its kind and its marks may have changed.
void RunGameScene::updateStart() {
    removePart(m_start);
    addStart();
}

// ---- before he may do anything ----

void RunGameScene::explain(const Then& then) {
    constexpr int kCategory = 9;
    const auto helps = MstEventHelpModel::getAllHelpFromCategory(kCategory);
    // If there is no help text the value stays 0, so the player still gets the help on a later
    // visit once there is some.
    if (kWasExplained() != 0 || helps.empty()) {
        then();
        return;
    }
    // Stored before the popup is up, so the help counts as given even if the player leaves without
    // closing it.
    kWasExplained.set(1);
    popups().add(UtilityForHelp::HelpPopupLayer::create(helps.back(), ScreenPopups::BUTTON_PRIORITY,
                                                        then, {.size = {320, 400}}));
}

void RunGameScene::tellLostRun(const Then& then) {
    if (!play().wasLost()) {
        then();
        return;
    }
    // The run is forgotten before the popup appears, so this doesn't depend on the player pressing
    // OK.
    play().forgetRun();
    popups().show({.rows = {text::PLAY_DESTRUCTION_TEXT, text::STAMINA_LOST_TEXT},
                   .buttons = {Popup::ok(then)}});
}

// ---- ways on ----

void RunGameScene::start() {
    // The period may have ended since the button was drawn. Then the press starts nothing and only
    // turns the button into its plain picture.
    if (!isOpen()) {
        updateStart();
    } else if (play().rights < 1) {
        // Redrawing after the recovery brings the marks in line with the new number of rights.
        recoverRunRights(*this, [this] { updateStart(); });
    } else {
        startRun(*this);
    }
}

void RunGameScene::backButtonPressed() {
    // The button on the screen already comes through whenFree(), but this override can be called
    // without it, so the state is checked here too.
    if (isFree() && !isBusy()) {
        goHome();
    }
}
