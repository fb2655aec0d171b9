/*
 * Shows the arena, the grand party and the assault rumble as entries of one menu, locked or open.
 * init() draws them at once with what is at hand; after willOpen() has got the server's answer,
 * they are built anew with balloons, times and the reasons for locks. Each drawing replaces
 * m_entries and m_locks together, since the locks hang on the entries. openNews() then hands the
 * categories to ContentOpeningLayer; opening one puts it into m_opened, which isOpen() consults,
 * and draws again. Taps end in enter() or tellOfLock().
 */
#include "scenes/home/ZurovezEraroMenuLayer.h"

#include <algorithm>

#include "data/arena/ZurovezEraroAttention.h"
#include "data/quest/ContentConditions.h"
#include "data/user/Login.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/arena/MstPiratesCpuModel.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/home/ArenaTimes.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/FooterMenu.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/adventure_menu.h"
#include "ui/popup/ContentOpeningLayer.h"
#include "ui/popup/TutorialLockUnlockMessageBalloon.h"
#include "ui/popup/UtilityForLock.h"
#include "ui/scene/AskServer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using Stage = MstZurovezEraroStageModel;

namespace {

constexpr auto kArena = MstUnlockLevelModel::UNLOCK_CATEGORY_ZUROVEZ_ERARO;
constexpr auto kGrandParty = MstUnlockLevelModel::UNLOCK_CATEGORY_ZUROVEZ_ERARO_GP;
constexpr auto kAssaultRumble = MstUnlockLevelModel::UNLOCK_CATEGORY_ASSAULT_RUMBLE;

constexpr engine::Color3 kOpen{255, 255, 255};
constexpr engine::Color3 kLocked{166, 166, 166};
constexpr int kDailyBattles = 3;
constexpr const char* kPicture = "common_wmpa_btn_ZurovezEraro_%s.png";

// The name fills the gap in kPicture: "bg" loads "common_wmpa_btn_ZurovezEraro_bg.png". The
// picture is returned for callers that tint or move it.
Node* addPicture(Node* parent, const std::string& name, const Point& place) {
    Sprite* picture = UtilityForLayout::safeCreateForCCSprite(formatText(kPicture, name));
    picture->setPosition(place);
    parent->addChild(picture, 1);
    return picture;
}

Node* addLockSign(Node* item, const Point& shift = {}) {
    Node* const lock = UtilityForLayout::safeCreateForCCSprite("lock_unlock_icon.png");
    lock->setScaleX(1.15f);
    lock->setPosition(UtilityForKorvel::getNodeCenter(item->getContentSize()) + shift);
    item->addChild(lock, 2);
    return lock;
}

void addBalloon(Node* parent, const std::string& name, const Point& place) {
    UIAnimation::keepBobbing(addPicture(parent, name, place));
}

// The assault has its place in the menu from its first event on.
bool hasAssaultRumble() {
    // Asks whether event 1 can be loaded, not whether an event runs now; drawAssaultRumble() finds
    // that out with findCurrentId().
    return MstAssaultRumbleEventModel::loadAssaultRumbleEvent(1).has_value();
}

// What the arena says over its rival matches; empty between two seasons.
std::string rivalBalloon(int64_t seasonId) {
    const int64_t now = Login::getServerTime();
    constexpr int kLastStage = 5;
    // The first period that fits decides, so the balloon of a stage is reached only outside all
    // three.
    if (Stage::confirmDataCollectionPeriod(seasonId, now)) {
        return "pa_balloon_aggregate";
    }
    if (Stage::confirmDataNonHoldingPeriodBetweenPhases(seasonId, now)) {
        return "pa_balloon_aggregate_complete";
    }
    if (Stage::confirmDataNonHoldingPeriodBetweenSeasons(seasonId, now)) {
        return "";
    }
    // Stages 2 to 5 have their own balloon, and anything else takes the first: 3 gives
    // "pa_balloon_stage_3", while 0 or 7 gives "pa_balloon_stage_1".
    const int stage = ZurovezEraroAttention::getInstance().getStageNum();
    return "pa_balloon_stage_" + std::to_string(stage >= 2 && stage <= kLastStage ? stage : 1);
}

// A running event with the challenges that are left today.
void decorateEvent(RZMenuItemSprite* item, const char* animation, int challenges) {
    const float middle = item->getContentSize().width / 2;
    // Without a player for the animation the entry still gets its balloon and its challenges.
    if (RZSSPlayer* player = RZSSPlayer::create(animation, 0)) {
        player->setPosition(UtilityForKorvel::getNodeCenter(item->getContentSize()));
        item->addChild(player, 1);
    }
    addBalloon(item, "gp_balloon_open", {middle, 90});
    // Shows three at most, at -11, 0 and 11 from the middle, filled from the left. Five challenges
    // give three pictures, one gives just the left one, and zero gives none.
    for (int i = 0; i < std::min(challenges, kDailyBattles); ++i) {
        addPicture(item, "stamina_tama_gp", {middle + 11 * static_cast<float>(i - 1), 24});
    }
}

void addTime(RZMenuItemSprite* item, const ArenaTimes& times) {
    Node* const time = times.createLabel(120);
    time->setPosition({item->getContentSize().width / 2, 10});
    item->addChild(time, 2);
}

}  // namespace

FooterOverlay* ZurovezEraroMenuLayer::create(FooterMenu& footer) {
    return engine::make<ZurovezEraroMenuLayer>(footer);
}

bool ZurovezEraroMenuLayer::init(FooterMenu& footer) {
    if (!FooterPanel::init(FOOTER_OVERLAY_ARENA, footer)) {
        return false;
    }
    Sprite* panel = UtilityForLayout::safeCreateForCCSprite("common_wmpa_zurovezeraro.png");
    panel->setPosition({160, 251});
    addChild(panel);
    addCloseButton(rzlayout::adventure_menu::CLOSE);
    // Fills the menu before the server has answered; marks that depend on the answer are left out.
    drawEntries(false);
    return true;
}

void ZurovezEraroMenuLayer::willOpen() {
    const auto request = [](RZHttpAgent& agent, auto done) {
        ZurovezEraroAttention::getInstance().requestAdventureMenuDispInfo(agent, done);
    };
    // A failed request leaves the entries as they were drawn before. On success the drawing goes
    // first, so that openNews() works with the locks of the new entries.
    const auto show = [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            drawEntries(true);
            openNews();
        }
    };
    askServer(&getFooter().getScene(), request, show, Waiting::Clear);
}

// ---- the entries --------------------------------------------------------------------------------

bool ZurovezEraroMenuLayer::isOpen(Category category) const {
    // The conditions have to be met in any case. m_opened stands in only for the answer of the
    // lock utility, so a category opened here closes again if its conditions no longer hold.
    return ContentConditions::isMet(category) &&
           (m_opened.contains(category) ||
            TutorialContentLockUtility::isUnlockContentCategory(category));
}

void ZurovezEraroMenuLayer::drawEntries(bool isKnown) {
    // The first drawing finds no entries yet.
    if (m_entries) {
        removeChild(m_entries);
    }
    // These point at children of the entries just removed and must not outlive them.
    m_locks.clear();
    m_entries = Node::create();
    addChild(m_entries, 1);
    drawArena(isKnown);
    drawGrandParty(isKnown);
    drawAssaultRumble(isKnown);
}

RZMenuItemSprite* ZurovezEraroMenuLayer::addEntry(const std::string& picture, const Point& place,
                                                  std::function<void()> action) {
    RZMenuItemSprite* item = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite(formatText(kPicture, picture)));
    item->setPosition(place);
    item->setCallback([this, item, action = std::move(action)] { press(*item, action); });
    // Goes under m_entries rather than the layer, so that the next drawing takes it away with the
    // rest.
    m_entries->addChild(UtilityForLayout::packageCommonButton(item, BUTTON_PRIORITY), 1);
    return item;
}

void ZurovezEraroMenuLayer::addLock(RZMenuItemSprite* item, Category category, bool isKnown) {
    item->setColor(kLocked);
    // Remembered for openNews(), which looks the sign up by its category.
    m_locks[category] = addLockSign(item);
    // The reason appears only while the conditions are unmet. A category that meets them but
    // hasn't been opened yet shows the lock alone, and before the server's answer no reason is
    // given at all.
    if (isKnown && !ContentConditions::isMet(category)) {
        // The assault rumble has a fixed picture as its reason, the others a label made for their
        // category.
        Node* const reason =
            category == kAssaultRumble
                ? UtilityForLayout::safeCreateForCCSprite("lock_unlock_text_lock_rival.png")
                : UtilityForLock::createLevelLabel(category);
        reason->setPosition(UtilityForKorvel::getNodeCenter(item->getContentSize()) - Point{0, 22});
        item->addChild(reason, 2);
    }
}

void ZurovezEraroMenuLayer::tellOfLock(Category category) {
    addChild(UtilityForLock::createLockSpeech(category), 10);
}

// What was opened on this screen is open, though the server may not know it yet. It may also take
// back what it had opened.
void ZurovezEraroMenuLayer::enter(Category category, WayOut way) {
    // Three outcomes, in this order: unmet conditions bring the speech, a category that meets them
    // but isn't open goes through leave(), and an open one replaces the scene directly. If no
    // scene can be created, the menu stays.
    if (!ContentConditions::isMet(category)) {
        tellOfLock(category);
    } else if (!isOpen(category)) {
        leave(way);
    } else if (RZSceneBase* next = WaysOut::entry(way).create()) {
        getFooter().replaceScene(next);
    }
}

// A player who can't fight there yet is told why.
std::function<void()> ZurovezEraroMenuLayer::wayToFight(bool isUsable, WayOut way) {
    // Either way the entry gets an action, so a tap on a fight that can't be used brings the
    // speech of the arena's lock. A usable one still passes the checks of enter().
    if (isUsable) {
        return [this, way] { enter(kArena, way); };
    }
    return [this] { tellOfLock(kArena); };
}

void ZurovezEraroMenuLayer::drawArena(bool isKnown) {
    const int64_t now = Login::getServerTime();
    const auto& attention = ZurovezEraroAttention::getInstance();
    // Filled in steps because the later fields build on the earlier ones: isPaused needs seasonId,
    // while hasRivals and hasSingles need isOpen. Neither kind of match is therefore usable in a
    // closed arena.
    Standing player{.isKnown = isKnown,
                    .isOpen = isOpen(kArena),
                    .seasonId = MstZurovezEraroModel::findCurrentId(now)};
    player.isPaused = Stage::confirmDataCollectionPeriod(player.seasonId, now) ||
                      Stage::confirmDataNonHoldingPeriodBetweenPhases(player.seasonId, now);
    player.hasRivals = player.isOpen && attention.isRivalMatchUsable();
    player.hasSingles = player.isOpen && attention.isSingleMatchUsable();

    auto* const ground = static_cast<Sprite*>(addPicture(m_entries, "bg", {160, 311}));
    ground->setColor(player.isOpen ? kOpen : kLocked);
    // addPicture() puts it at 1, the same as the entries; 0 keeps it beneath them.
    ground->setZOrder(0);
    addRivals(player);
    addSingles(player);
    addSeason(player);
}

void ZurovezEraroMenuLayer::addRivals(const Standing& player) {
    // lacks() is false until the server has answered and also in a closed arena, so both show the
    // plain picture. A player known to lack rivals sees "rival_match_locked_2" if he has single
    // matches but doesn't meet the conditions of the assault rumble, and "rival_match_locked"
    // otherwise.
    const char* const picture = !player.lacks(player.hasRivals) ? "rival_match"
                                : player.hasSingles && !ContentConditions::isMet(kAssaultRumble)
                                    ? "rival_match_locked_2"
                                    : "rival_match_locked";
    RZMenuItemSprite* const item =
        addEntry(picture, {55, 311}, wayToFight(player.hasRivals, WayOut::ArenaRivalMatch));
    item->setColor(player.hasRivals && !player.isPaused ? kOpen : kLocked);
    // Balloon and battles need an open arena and the server's answer. While the arena is open but
    // the answer is still out, addLockOfFight() adds nothing either.
    if (!player.isOpen || !player.isKnown) {
        addLockOfFight(item, player, {9, 0});
        return;
    }
    // Only a player who has rivals is held back by a pause. One who lacks them can still tap,
    // since his action tells him why.
    item->setEnabled(!player.isPaused || !player.hasRivals);
    if (!player.hasRivals) {
        return;
    }
    if (const std::string balloon = rivalBalloon(player.seasonId); !balloon.empty()) {
        addBalloon(item, balloon, {45, 60});
    }
    const int fought = ZurovezEraroAttention::getInstance().getDailyBattleCount();
    // One fought battle leaves two pictures, at 33 and 45.5. Three or more leave none, and neither
    // does a pause.
    for (int i = 0; i < kDailyBattles - fought && !player.isPaused; ++i) {
        addPicture(item, "stamina_tama_pa", {33 + 12.5f * static_cast<float>(i), 12.5f});
    }
}

void ZurovezEraroMenuLayer::addSingles(const Standing& player) {
    RZMenuItemSprite* const item =
        addEntry(player.lacks(player.hasSingles) ? "single_match_locked" : "single_match",
                 {258, 305}, wayToFight(player.hasSingles, WayOut::ArenaSingleMatch));
    // A pause of the rival matches plays no part here: the colour depends on hasSingles alone.
    item->setColor(player.hasSingles ? kOpen : kLocked);
    addLockOfFight(item, player, {-2, 0});
    // The boss is announced only to a player who can fight him.
    if (player.isKnown && player.hasSingles &&
        MstPiratesCpuModel::isLimitedTimeBoss(Login::getServerTime())) {
        addBalloon(item, "pa_balloon_boss", {33, 60});
    }
}

void ZurovezEraroMenuLayer::addLockOfFight(RZMenuItemSprite* item, const Standing& player,
                                           const Point& shift) {
    // The fights share the arena's category, whose entry in m_locks belongs to the sign from
    // addSeason(). These signs are therefore not recorded, and they appear only while the
    // conditions of the arena are unmet.
    if (!player.isOpen && player.isKnown && !ContentConditions::isMet(kArena)) {
        addLockSign(item, shift);
    }
}

void ZurovezEraroMenuLayer::addSeason(const Standing& player) {
    const auto season = MstZurovezEraroModel::loadZurovezEraro(player.seasonId);
    // Without a season, or with an empty address in it, the entry takes the plain "pa" picture.
    const bool isSuper = season && !season->superZurovezEraroSiteUrl.value().empty();
    RZMenuItemSprite* const item =
        addEntry(isSuper ? "pa_super" : "pa", {158, 331}, [this] { enter(kArena, WayOut::Arena); });
    if (!player.isOpen) {
        addLock(item, kArena, player.isKnown);
    } else if (player.isKnown) {
        // Placed in the coordinates of the menu and so added to m_entries, not to the item.
        Node* const time = ArenaTimes::ofSeason(player.seasonId).createLabel(186);
        time->setPosition({160, 260});
        m_entries->addChild(time, 2);
    }
}

void ZurovezEraroMenuLayer::drawGrandParty(bool isKnown) {
    RZMenuItemSprite* const item =
        addEntry("gp_03", {85, 161}, [this] { enter(kGrandParty, WayOut::ArenaGrandParty); });
    if (!isOpen(kGrandParty)) {
        addLock(item, kGrandParty, isKnown);
    } else if (isKnown) {
        // Animation, balloon and challenges need a party that is running; the time is shown either
        // way.
        if (MstZurovezEraroGpModel::findCurrentId(Login::getServerTime()) != 0) {
            decorateEvent(
                item, "common_wmpa_btn_GrandParty_incomplete.ssd",
                ZurovezEraroAttention::getInstance().getRemainZurovezEraroGPDailyChallengeCount());
        }
        addTime(item, ArenaTimes::ofGrandParty());
    }
}

void ZurovezEraroMenuLayer::drawAssaultRumble(bool isKnown) {
    constexpr Point kPlace{235, 161};
    // Before the first event there is only a picture here, with neither button nor lock, so a tap
    // has nothing to run.
    if (!hasAssaultRumble()) {
        addPicture(m_entries, "ar_closed", kPlace);
        return;
    }
    RZMenuItemSprite* const item =
        addEntry("ar", kPlace, [this] { enter(kAssaultRumble, WayOut::AllianceArenaEvent); });
    if (!isOpen(kAssaultRumble)) {
        addLock(item, kAssaultRumble, isKnown);
    } else if (isKnown) {
        // As with the grand party, only a running event is decorated, while the time appears with
        // or without one.
        if (MstAssaultRumbleEventModel::findCurrentId(Login::getServerTime()) != 0) {
            decorateEvent(
                item, "common_wmpa_btn_AssaultRumble_incomplete.ssd",
                ZurovezEraroAttention::getInstance().getRemainAssaultRumbleDailyChallengeCount());
        }
        addTime(item, ArenaTimes::ofAssaultRumble());
    }
}

// ---- what has just opened -----------------------------------------------------------------------

void ZurovezEraroMenuLayer::openNews() {
    std::vector<ContentOpening> openings;
    for (const Category category : {kArena, kGrandParty, kAssaultRumble}) {
        // This category has no entry in the menu then, so there is nothing to announce.
        if (category == kAssaultRumble && !hasAssaultRumble()) {
            continue;
        }
        // Looks the lock up when asked instead of keeping its pointer, because opening one
        // category redraws them all and removes the old signs. Null means that the category has no
        // lock in the current drawing.
        const auto findLock = [this, category] {
            const auto lock = m_locks.find(category);
            return lock == m_locks.end() ? nullptr : lock->second;
        };
        openings.push_back({.category = category, .findLock = findLock, .open = [this, category] {
                                // Has to come before the drawing, where isOpen() reads m_opened;
                                // otherwise the entry could be drawn locked again.
                                m_opened.insert(category);
                                drawEntries(true);
                            }});
    }
    // The last function brings the footer's mark for the arena up to date.
    ContentOpeningLayer::show(this, std::move(openings),
                              [this] { getFooter().getMarks().refreshArenaEvent(); });
}
