/*
 * Draws one of three keys to a game mode, according to whether it is locked and what its event is
 * doing. Everything visible is built anew by drawAll: first the key's picture, then the event's
 * time plate, and on top the signs that fit the state, such as stamina, effects or a bonus. The
 * parts that change later are kept in members, which are null whenever the current drawing lacks
 * them. Most positions come from layout records and are shifted so that the key's middle is the
 * origin.
 */
#include "scenes/home/AdventureKey.h"

#include "data/boardgame/BoardExpedition.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/festival/FestivalGacha.h"
#include "data/quest/QuestBonuses.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/coop/MstCoopAdventureModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "scenes/home/EventTimePlate.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/HeaderMenuStamina.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/adventure_menu.h"
#include "ui/popup/UtilityForLock.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/MapGameBadge.h"

using engine::Point;
using rzlayout::Layout;
using namespace rzlayout::adventure_menu;

namespace {

// Where the middle of every key lies in the layout records of what belongs to it.
constexpr Point kKeyMiddle{50, 435};
// And where it lies for signs that count from a key's lower left corner.
constexpr Point kMiddleOfKey{74.5f, 44.5f};
constexpr engine::Color3 kWhite{255, 255, 255};
constexpr engine::Color3 kGrey{128, 128, 128};

// What differs between the kinds in the same roles, so that the locked key and the basic picture
// need no case for each.
struct Look {
    MstUnlockLevelModel::UNLOCK_CATEGORY category;
    const Layout& key;
    const Layout& lockedKey;
    const Layout& keyHole;
    const Layout& lockText;
};

// The kind is the index, so the rows must stay in the order of KIND. The table is static, which
// keeps the returned reference valid.
const Look& lookOf(AdventureKey::KIND kind) {
    static const Look looks[] = {
        {MstUnlockLevelModel::UNLOCK_CATEGORY_MAP_GAME, KEY_MAPGAME, KEY_LOCKED_MAPGAME,
         MAPGAME_KEY_HOLE, MAPGAME_LOCK_TEXT_POSITION},
        {MstUnlockLevelModel::UNLOCK_CATEGORY_VINCLA_BATTLE, KEY_VINCLA, KEY_LOCKED_VINCLA,
         VINCLA_KEY_HOLE, VINCLA_LOCK_TEXT_POSITION},
        {MstUnlockLevelModel::UNLOCK_CATEGORY_COOP, KEY_MULTI_BATTLE, KEY_LOCKED_MULTI_BATTLE,
         MULTI_BATTLE_KEY_HOLE, MULTI_BATTLE_LOCK_TEXT_POSITION}};
    return looks[kind];
}

// Works for any event with startAt and endAt; both are dereferenced, so neither may be null.
template <class Event>
EventTimes::Period periodOf(const Event& event) {
    return {event.startAt->timeStamp(), event.endAt->timeStamp()};
}

}  // namespace

AdventureKey* AdventureKey::create(KIND kind) {
    return engine::make<AdventureKey>(kind);
}

// The lock is looked up only here. A key unlocked later stays drawn as locked until open is
// called.
bool AdventureKey::init(KIND kind) {
    m_kind = kind;
    m_isLocked = !TutorialContentLockUtility::isUnlockContentCategory(getCategory());
    drawAll();
    return true;
}

MstUnlockLevelModel::UNLOCK_CATEGORY AdventureKey::getCategory() const {
    return lookOf(m_kind).category;
}

// Takes the caller's word that the key is unlocked and doesn't look it up again.
void AdventureKey::open() {
    m_isLocked = false;
    drawAll();
}

void AdventureKey::updateUserData(const UserDataObject& user) {
    // Only a key with a running event has a stamina display; for the others there is nothing to
    // update.
    if (m_stamina) {
        m_stamina->show(user);
    }
}

void AdventureKey::refreshBonus() {
    // The sign exists only while the map game's event is active. It is shown or hidden according
    // to the bonus found for that event, without a redraw.
    if (m_bonus) {
        const auto event = MapGameEventDataManager::getInstance().displayableEvents.current();
        m_bonus->setVisible(event && findBoardGameBonus(event->serverId));
    }
}

// ---- how it looks -------------------------------------------------------------------------------

void AdventureKey::drawAll() {
    removeAllChildren();
    // These pointed at children that have just been removed. If they weren't reset, updateUserData
    // or refreshBonus could reach a node that is gone, as a locked key never sets the last two
    // again.
    m_lock = nullptr;
    m_stamina = nullptr;
    m_bonus = nullptr;
    // Must be reset before drawing, since disable only ever sets it to false.
    m_isEnabled = true;
    if (m_isLocked) {
        drawLocked();
        return;
    }
    const bool isSailing = m_kind == MAP_GAME && (BoardExpedition::getInstance().isUnderWay() ||
                                                  BoardExpedition::getInstance().isDone());
    // The key's picture goes in first so that the later parts lie over it.
    add(isSailing ? KEY_MAPGAME_WITH_AUTO_VOYAGE : lookOf(m_kind).key);
    switch (m_kind) {
    case MAP_GAME: drawMapGame(); break;
    case VINCLA_BATTLE: drawVinclaBattle(); break;
    case MULTI_BATTLE: drawMultiBattle(); break;
    }
}

engine::Node* AdventureKey::add(const Layout& layout, float scale) {
    Node* part = UtilityForLayout::createSpriteFromRZLayout(layout, kKeyMiddle);
    part->setScale(scale);
    addChild(part);
    return part;
}

void AdventureKey::addSign(const Layout& layout, const Point& corner) {
    Node* const sign = UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
    sign->setScale(0.9f);
    // The corner counts from the key's lower left, but children are placed from its middle: {66,
    // 60} becomes {-8.5, 15.5}. The anchor {0, 0} puts the sign's own corner there.
    UtilityForKorvel::addChildAt(this, sign, corner - kMiddleOfKey, {0, 0});
}

void AdventureKey::drawLocked() {
    const Look& look = lookOf(m_kind);
    add(look.lockedKey);
    // Kept apart from the key's picture, so that the lock can be reached on its own.
    m_lock = add(look.keyHole);
    if (*look.lockText.getFilename() != '\0') {
        // This key is opened by a mission, not by a level.
        add(look.lockText);
        return;
    }
    // Here the record gives only the place, and the text is made from the category.
    Node* level = UtilityForLock::createLevelLabel(look.category);
    level->setPosition(look.lockText.getCenterPoint() - kKeyMiddle);
    addChild(level);
}

// Lays a grey picture over the key and notes that it is disabled. Later steps of the drawing read
// that note, so this has to come before them.
void AdventureKey::disable(const Layout& cover) {
    m_isEnabled = false;
    // The cast relies on add creating a sprite.
    static_cast<engine::Sprite*>(add(cover))->setColor(kGrey);
}

void AdventureKey::addRunning(const Layout& effect, const Layout& balloon) {
    // If the film can't be created, the balloon is still shown.
    if (RZSSPlayer* player = RZSSPlayer::create(effect.getFilename(), 0)) {
        // Records count from the screen's layout: a centre of {60, 440} becomes {10, 5} from the
        // key's middle.
        player->setPosition(effect.getCenterPoint() - kKeyMiddle);
        addChild(player);
    }
    UIAnimation::keepBobbing(add(balloon, 0.9f));
}

void AdventureKey::addStamina(HEADER_TYPE type, const Layout& plate, const Point& shift) {
    add(plate);
    m_stamina = HeaderMenuStamina::create(type);
    m_stamina->setPosition(shift);
    addChild(m_stamina);
}

void AdventureKey::drawMapGame() {
    const auto& events = MapGameEventDataManager::getInstance();
    const auto current = events.displayableEvents.current();
    const auto next = events.displayableEvents.next();
    // With neither a current nor a coming event there are no times to show, so the key is greyed
    // instead of getting a plate.
    if (!current && !next) {
        disable(KEY_MAPGAME);
    } else {
        EventTimes times;
        if (current) {
            times = {.running = periodOf(*current),
                     .rest = rzresource::common::MAP_GAME_REMAINING_ENDED};
        }
        if (next) {
            times.coming = periodOf(*next);
        }
        Node* plate = createEventTimePlate(MAPLIMIT_BG, times);
        // The plate comes with the position from its record and has to be shifted like the other
        // parts.
        plate->setPosition(plate->getPosition() - kKeyMiddle);
        addChild(plate);
    }
    // The states are tried in this order and at most one is drawn: active, then being counted,
    // then result known. The last two also need an event that is still displayed.
    if (events.isEventActive()) {
        addStamina(HEADER_MAP_GAME, MAPSTAMINA_BG, {-266, -477});
        addRunning(MAPGAME_IN_SESSION_EFFECT, MAPGAME_IN_SESSION_BALLOON);
        m_bonus = add(MAPGAME_BONUS, 0.9f);
        // A new sign is visible at first, so its state has to be settled right away.
        refreshBonus();
        addExpedition();
    } else if (current && events.isBeingCounted()) {
        add(MAPGAME_AGGREGATE);
    } else if (current && events.isResultKnown()) {
        add(MAPGAME_RESULT);
    }
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    // The badge doesn't depend on an event. If there is none to show, its plate is left out as
    // well.
    if (Node* badge =
            createMapGameBadge(user.getMapGameResultLeague(), user.getMapGameResultRank(), 0.68f)) {
        Node* plate = add(MAPGAME_BADGE, 0.7f);
        // Greyed along with a disabled key, which is why the badge is drawn after the events have
        // been looked at.
        static_cast<engine::Sprite*>(plate)->setColor(m_isEnabled ? kWhite : kGrey);
        badge->setPosition(UtilityForKorvel::getNodeCenter(plate->getContentSize()));
        plate->addChild(badge);
    }
}

void AdventureKey::addExpedition() {
    const auto& expedition = BoardExpedition::getInstance();
    // An expedition that is done still counts, as its label has to be shown.
    if (!expedition.isUnderWay() && !expedition.isDone()) {
        return;
    }
    Node* balloon = add(AUTO_VOYAGE_BALLOON);
    Node* done = add(AUTO_VOYAGE_DONE_LABEL);
    Node* left = UtilityForLayout::safeCreateForCCSprite(AUTO_VOYAGE_REST_TIME_LABEL.getFilename());
    left->setPosition({22, balloon->getContentSize().height / 2});
    // Hidden until the first text comes in, which then decides between the remaining time and the
    // done label.
    left->setVisible(false);
    balloon->addChild(left);
    RZLabelAtlas* time = RZLabelAtlas::create("", RZLabelAtlas::FONT_TYPE_NUMBER_16, {255, 255, 0});
    time->setAnchorPoint({0.5f, 0.5f});
    time->setPosition(AUTO_VOYAGE_REST_TIME.getCenterPoint() - kKeyMiddle);
    addChild(time);
    // An empty text stands for an expedition that is no longer under way. So the same update that
    // clears the time hides its label and shows the done label, without the key being redrawn.
    LiveText::keep(
        time, [&expedition] { return expedition.isUnderWay() ? expedition.getTimeLeft() : ""; },
        [=](const std::string& text) {
            time->setString(text);
            left->setVisible(!text.empty());
            done->setVisible(text.empty());
        });
}

void AdventureKey::drawVinclaBattle() {
    const auto& events = VinclaBattleEventDataManager::getInstance();
    const auto current = events.displayableEvents.current();
    const auto next = events.displayableEvents.next();
    EventTimes times{.rest = rzresource::common::VINCLA_BATTLE_REMAINING_ENDED};
    if (current) {
        times.running = periodOf(*current);
        // The event is over but still displayed, so the plate gets the end of the display period
        // in place of the event's own.
        if (!events.isEventActive()) {
            times.running->endAt = current->displayEndAt->timeStamp();
        }
    }
    if (next) {
        times.coming = periodOf(*next);
    }
    Node* plate = createEventTimePlate(VINCLALIMIT_BG, times);
    plate->setPosition(plate->getPosition() - kKeyMiddle);
    addChild(plate);

    // Three states: no event displayed, one displayed but no longer active, and one that is
    // active. Only the last has stamina and effects; the key isn't disabled in any of them.
    if (!current) {
        addSign(VINCLA_PROOF_EXCHANGE, {66, 60});
    } else if (!events.isEventActive()) {
        addSign(VINCLA_EXCHANGE, {61, 61});
    } else {
        addStamina(HEADER_VINCLA, VINCLASTAMINA_BG, {-246, -478});
        addRunning(VINCLA_IN_SESSION_EFFECT, VINCLA_IN_SESSION_BALLOON);
        if (events.hasSentRequestAttentionAllEvent()) {
            add(VINCLA_ATTENTION, 0.9f);
        }
    }
}

void AdventureKey::drawMultiBattle() {
    // One time for all the queries below, so that their answers fit together.
    const int64_t now = Clock::wallSeconds();
    if (!MstCoopAdventureModel::hasAvailableModelWithDisplayPeriod(now)) {
        disable(KEY_LOCKED_MULTI_BATTLE);
    }
    // The next season counts more than the one that ends. It is told of before its key opens.
    EventTimes times{.rest = rzresource::common::MULTI_BATTLE_REMAINING_ENDED};
    // Only one of the two periods is filled, so a current season isn't on the plate once a next
    // one is found.
    if (const auto next = MstCoopAdventureModel::getNextAvailableModel(now)) {
        times.coming = periodOf(*next);
    } else if (const auto current = MstCoopAdventureModel::getAvailableModel(now)) {
        times.running = periodOf(*current);
    }
    if (times.coming || times.running) {
        Node* plate = createEventTimePlate(MULTI_BATTLE_LIMIT_BG, times);
        plate->setPosition(plate->getPosition() - kKeyMiddle);
        addChild(plate);
    }
    // Checked only after the plate, so that a disabled key can still announce a season.
    if (!m_isEnabled) {
        return;
    }

    if (FestivalGacha::isOpen()) {
        Node* board = UtilityForLayout::safeCreateForCCSprite("common_wmpa_board_outage.png");
        board->setScale(0.9f);
        // Counted from the lower left corner like the other signs, but set by its middle: {109,
        // 71} becomes {34.5, 26.5}.
        board->setPosition(Point{109, 71} - kMiddleOfKey);
        addChild(board);
    }
    // The key is enabled by the display period; the effects need a season that is available now.
    if (MstCoopAdventureModel::hasAvailableModel(now)) {
        addRunning(MULTIBATTLE_IN_SESSION_EFFECT, MULTIBATTLE_IN_SESSION_BALLOON);
    }
}
