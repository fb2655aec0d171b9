#include "scenes/home/ZurovezEraroMenuLayer.h"

#include <algorithm>

#include "data/arena/ZurovezEraroAttention.h"
#include "data/start/Login.h"
#include "data/user/ContentConditions.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/arena/MstPiratesCpuModel.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "db/models/master/home/MstUnlockSpeechModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/home/ArenaTimes.h"
#include "sound/SoundManager.h"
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

// The event has its place in the menu from the first one on.
bool hasAssaultRumble() {
    return MstAssaultRumbleEventModel::loadAssaultRumbleEvent(1).has_value();
}

// What the arena says over its rival matches; empty between two seasons.
std::string rivalBalloon(int64_t seasonId) {
    const int64_t now = Login::getServerTime();
    constexpr int kLastStage = 5;
    if (Stage::confirmDataCollectionPeriod(seasonId, now)) {
        return "pa_balloon_aggregate";
    }
    if (Stage::confirmDataNonHoldingPeriodBetweenPhases(seasonId, now)) {
        return "pa_balloon_aggregate_complete";
    }
    if (Stage::confirmDataNonHoldingPeriodBetweenSeasons(seasonId, now)) {
        return "";
    }
    const int stage = ZurovezEraroAttention::getInstance().getStageNum();
    return "pa_balloon_stage_" + std::to_string(stage >= 2 && stage <= kLastStage ? stage : 1);
}

// A running event with the challenges that are left today.
void decorateEvent(RZMenuItemSprite* item, const char* animation, int challenges) {
    const float middle = item->getContentSize().width / 2;
    if (RZSSPlayer* player = RZSSPlayer::create(animation, 0)) {
        player->setPosition(UtilityForKorvel::getNodeCenter(item->getContentSize()));
        item->addChild(player, 1);
    }
    addBalloon(item, "gp_balloon_open", {middle, 90});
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
    drawEntries(false);
    return true;
}

void ZurovezEraroMenuLayer::willOpen() {
    const auto request = [](RZHttpAgent& agent, auto done) {
        ZurovezEraroAttention::getInstance().requestAdventureMenuDispInfo(agent, done);
    };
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
    return ContentConditions::isMet(category) &&
           (m_opened.contains(category) ||
            TutorialContentLockUtility::isUnlockContentCategory(category));
}

void ZurovezEraroMenuLayer::drawEntries(bool isKnown) {
    if (m_entries) {
        removeChild(m_entries);
    }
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
    item->setCallback([this, action = std::move(action)] {
        if (isStanding()) {
            SoundManager::playTapSE();
            action();
        }
    });
    m_entries->addChild(UtilityForLayout::packageCommonButton(item, BUTTON_PRIORITY), 1);
    return item;
}

void ZurovezEraroMenuLayer::addLock(RZMenuItemSprite* item, Category category, bool isKnown) {
    item->setColor(kLocked);
    m_locks[category] = addLockSign(item);
    if (isKnown && !ContentConditions::isMet(category)) {
        Node* const reason =
            category == kAssaultRumble
                ? UtilityForLayout::safeCreateForCCSprite("lock_unlock_text_lock_rival.png")
                : UtilityForLock::createLevelLabel(category);
        reason->setPosition(UtilityForKorvel::getNodeCenter(item->getContentSize()) - Point{0, 22});
        item->addChild(reason, 2);
    }
}

void ZurovezEraroMenuLayer::drawArena(bool isKnown) {
    const int64_t now = Login::getServerTime();
    const int64_t seasonId = MstZurovezEraroModel::findCurrentId(now);
    const auto season = MstZurovezEraroModel::loadZurovezEraro(seasonId);
    const auto& attention = ZurovezEraroAttention::getInstance();
    const bool isArenaOpen = isOpen(kArena);
    const bool isPaused = Stage::confirmDataCollectionPeriod(seasonId, now) ||
                          Stage::confirmDataNonHoldingPeriodBetweenPhases(seasonId, now);
    const bool hasRivals = isArenaOpen && attention.isRivalMatchUsable();
    const bool hasSingles = isArenaOpen && attention.isSingleMatchUsable();

    auto* const ground = static_cast<Sprite*>(addPicture(m_entries, "bg", {160, 311}));
    ground->setColor(isArenaOpen ? kOpen : kLocked);
    ground->setZOrder(0);
    const auto explain = [this] {
        auto* speech = UtilityForLock::createSpeech(MstUnlockSpeechModel::getUnlockSpeech(
            kArena, MstUnlockSpeechModel::MESSAGE_TYPE_LOCKED));
        if (speech) {
            addChild(speech, 10);
        }
    };
    const auto go = [this, explain](bool isUsable, WayOut way) -> std::function<void()> {
        return isUsable ? std::function<void()>([this, way] { leave(way); }) : explain;
    };

    const char* const rivalPicture = hasRivals || !isKnown || !isArenaOpen ? "rival_match"
                                     : hasSingles && !ContentConditions::isMet(kAssaultRumble)
                                         ? "rival_match_locked_2"
                                         : "rival_match_locked";
    RZMenuItemSprite* const rivals =
        addEntry(rivalPicture, {55, 311}, go(hasRivals, WayOut::ArenaRivalMatch));
    rivals->setColor(hasRivals && !isPaused ? kOpen : kLocked);
    RZMenuItemSprite* const singles =
        addEntry(hasSingles || !isKnown || !isArenaOpen ? "single_match" : "single_match_locked",
                 {258, 305}, go(hasSingles, WayOut::ArenaSingleMatch));
    singles->setColor(hasSingles ? kOpen : kLocked);
    const bool isSuper = season && !season->superZurovezEraroSiteUrl.value().empty();
    RZMenuItemSprite* const main =
        addEntry(isSuper ? "pa_super" : "pa", {158, 331}, [this] { leave(WayOut::Arena); });
    if (!isArenaOpen) {
        addLock(main, kArena, isKnown);
        if (isKnown && !ContentConditions::isMet(kArena)) {
            addLockSign(rivals, {9, 0});
            addLockSign(singles, {-2, 0});
        }
        return;
    }
    if (!isKnown) {
        return;
    }
    // Who can't fight there yet is told so.
    rivals->setEnabled(!isPaused || !hasRivals);
    if (hasRivals) {
        if (const std::string balloon = rivalBalloon(seasonId); !balloon.empty()) {
            addBalloon(rivals, balloon, {45, 60});
        }
        for (int i = attention.getDailyBattleCount(); i < kDailyBattles && !isPaused; ++i) {
            const int place = i - attention.getDailyBattleCount();
            addPicture(rivals, "stamina_tama_pa", {33 + 12.5f * static_cast<float>(place), 12.5f});
        }
    }
    if (hasSingles && MstPiratesCpuModel::isLimitedTimeBoss(now)) {
        addBalloon(singles, "pa_balloon_boss", {33, 60});
    }
    Node* const time = ArenaTimes::ofSeason(seasonId).createLabel(186);
    time->setPosition({160, 260});
    m_entries->addChild(time, 2);
}

void ZurovezEraroMenuLayer::drawGrandParty(bool isKnown) {
    RZMenuItemSprite* const item =
        addEntry("gp_03", {85, 161}, [this] { leave(WayOut::ArenaGrandParty); });
    if (!isOpen(kGrandParty)) {
        addLock(item, kGrandParty, isKnown);
    } else if (isKnown) {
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
    if (!hasAssaultRumble()) {
        addPicture(m_entries, "ar_closed", kPlace);
        return;
    }
    RZMenuItemSprite* const item =
        addEntry("ar", kPlace, [this] { leave(WayOut::AllianceArenaEvent); });
    if (!isOpen(kAssaultRumble)) {
        addLock(item, kAssaultRumble, isKnown);
    } else if (isKnown) {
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
        if (category == kAssaultRumble && !hasAssaultRumble()) {
            continue;
        }
        const auto findLock = [this, category]() -> std::optional<Point> {
            const auto lock = m_locks.find(category);
            return lock == m_locks.end()
                       ? std::nullopt
                       : std::optional(lock->second->getParent()->convertToWorldSpace(
                             lock->second->getPosition()));
        };
        openings.push_back({.category = category, .findLock = findLock, .open = [this, category] {
                                m_opened.insert(category);
                                drawEntries(true);
                            }});
    }
    ContentOpeningLayer::show(this, std::move(openings),
                              [this] { getFooter().getMarks().refreshArenaEvent(); });
}
