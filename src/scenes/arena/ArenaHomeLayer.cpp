/*
 * Builds the arena's home piece by piece and reports taps on it. init reads the player's lock
 * state and tickets once, then runs a timed sequence of add methods; its last step, unlock, leads
 * to addBalloons, which tells the listener that the home is ready. Buttons made by createItem are
 * kept in m_items, where findButton looks them up for lessons, and their taps go through press to
 * the listener. The order matters, since unlock plays the lock that addRivals made. setTickets and
 * updateBattlesLeft redraw their own part later.
 */
#include "scenes/arena/ArenaHomeLayer.h"

#include <string>
#include <utility>

#include "data/arena/ArenaPlayer.h"
#include "data/arena/ArenaSeason.h"
#include "data/shop/ExchangeStore.h"
#include "data/user/HeldTickets.h"
#include "data/user/Login.h"
#include "db/models/master/arena/MstPiratesCpuModel.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "db/models/master/shop/MstPrizeExchangeModel.h"
#include "engine/Actions.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "scenes/arena/SeasonPlates.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_top.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/arena/SeasonLook.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_top.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using engine::Sprite;

using namespace rzlayout::zurovez_eraro_top;
namespace text = rzresource::zurovez_eraro_top;

namespace {

// The background and its flags lie below all of these, at 0. The phases come above the buttons and
// the header above the phases.
enum HomeDepth {
    DEPTH_CHARACTER = 1,
    DEPTH_OVERLAY,
    DEPTH_BOARD,
    DEPTH_PLAYER,
    DEPTH_BUTTONS,
    DEPTH_PHASES,
    DEPTH_HEADER,
};

// kFast is both the time of the crew fan's turn and the tap guard of its opener, so a change here
// keeps the two equal.
constexpr float kFast = 0.2f;
constexpr float kUsual = 0.4f;

bool isBetweenSeasons() {
    return ArenaSeason::getInstance().getState() == ArenaSeason::State::BetweenSeasons;
}

void slideInFromLeft(Node* node) {
    UIAnimation::addEaseMoveFrom(node, {-320, 0}, kFast, 0.5f);
}

}  // namespace

ArenaHomeLayer* ArenaHomeLayer::create(Listener listener, bool isHurried) {
    return engine::make<ArenaHomeLayer>(std::move(listener), isHurried);
}

// Puts up the background and the bottom board at once and leaves the rest to the sequence. If the
// base class fails, nothing has been stored or added yet.
bool ArenaHomeLayer::init(Listener listener, bool isHurried) {
    if (!Layer::init()) {
        return false;
    }
    // Both functions must be set: press and addBalloons call them without a check, and an empty
    // std::function throws when called.
    m_listener = std::move(listener);
    m_isHurried = isHurried;
    const ArenaPlayer::Standing& player = ArenaPlayer::getInstance().get();
    m_isJustUnlocked = player.isRivalMatchNew;
    // A player who has just been let in doesn't count as locked, whatever isRivalMatchUnlocked
    // says. With both flags false the result is true. The add methods go by this copy, so a change
    // of the player's state during the entrance doesn't reach them.
    m_isLocked = !m_isJustUnlocked && !player.isRivalMatchUnlocked;
    // Kept in a member because the label that shows the number is made later, in addShop.
    m_tickets = static_cast<int>(HeldTickets::arenaTickets().count());

    addBackground();
    Sprite* const board = UtilityForLayout::createSpriteFromRZLayout(BOTTOM_BOARD);
    UIAnimation::addEaseMoveFrom(board, {0, -480}, kUsual, 0.5f);
    addChild(board, DEPTH_BOARD);
    // A wait comes before its step, and the waits add up: the header appears after 0.4, the phases
    // after 0.8, the character after 1.0, the player and the ways after 1.3, and unlock runs after
    // 1.8. addWays must stay ahead of unlock, which needs what addRivals makes.
    const std::pair<float, void (ArenaHomeLayer::*)()> steps[]{
        {0.4f, &ArenaHomeLayer::addHeader},    {0.4f, &ArenaHomeLayer::addPhases},
        {0.2f, &ArenaHomeLayer::addCharacter}, {0.3f, &ArenaHomeLayer::addPlayer},
        {0, &ArenaHomeLayer::addWays},         {0.5f, &ArenaHomeLayer::unlock},
    };
    std::vector<engine::Ref<engine::IntervalAction>> entrance;
    for (const auto& [wait, step] : steps) {
        entrance.emplace_back(engine::Delay::create(isHurried ? 0 : wait));
        // The capture copies the member pointer: C++17 can't capture a structured binding by its
        // name alone, and the array is gone by the time the sequence runs.
        entrance.emplace_back(engine::Call::create([this, step = step] { (this->*step)(); }));
    }
    runAction(engine::Sequence::create(entrance));
    return true;
}

void ArenaHomeLayer::addBackground() {
    constexpr float kNear = 1.2f;
    const std::string file = ArenaSeason::getInstance().getBackground();
    // Without the picture's file there is no background, and no flags either, since the method
    // returns before them.
    Sprite* const background = UtilityForFile::isExistFile(file) ? Sprite::create(file) : nullptr;
    if (!background) {
        return;
    }
    background->setPosition(UtilityForKorvel::getGameWindowCenter());
    UIAnimation::settle(background, kNear, kUsual);
    addChild(background, 0);
    if (RZSSPlayer* const flags = SeasonLook::createFilm(file, SeasonLook::FLAGS)) {
        addChild(flags, 0);
    }
}

// ---- the header ----

void ArenaHomeLayer::addHeader() {
    if (!m_isHurried) {
        SoundManager::playSE("se_sys_koukanjo.ogg");
    }
    const bool hasSite = !ArenaPlayer::getInstance().get().siteUrl.empty();
    addLogo(hasSite);

    const auto season = ArenaSeason::getInstance().getSeason();
    // The state counts even if there is a season object. season is read only once it is known to
    // be set, and both branches are std::string to give the expression one type.
    const std::string title = isBetweenSeasons() || !season
                                  ? std::string(text::NON_HOLDING_SEASON_TITLE)
                                  : season->title.value();
    // The size comes from HEADER_TITLE in both cases; a season with a site only moves the centre.
    // The middle anchor is needed because the position given is a centre point.
    RZSlideText* const label = RZSlideText::create(title, HEADER_TITLE);
    label->setAnchorPoint({0.5f, 0.5f});
    label->setPosition((hasSite ? SUPER_PIRATES_HEADER_TITLE : HEADER_TITLE).getCenterPoint());
    label->startInnerScheduler();
    addChild(label, DEPTH_HEADER);

    RZMenuItemSprite* const help =
        createItem(HELP_BUTTON, Button::Help, &ZUROVEZERARO_TOP_BTN_HELP_MASK);
    help->setPosition((hasSite ? SUPER_PIRATES_HELP_BUTTON : HELP_BUTTON).getCenterPoint());
    addChild(UtilityForLayout::packageCommonButton(help, TouchPriority::LIST), DEPTH_HEADER);
}

// A season with pages of its own on the web has another logo, which leads there.
void ArenaHomeLayer::addLogo(bool hasSite) {
    if (!hasSite) {
        Sprite* const logo = UtilityForLayout::createSpriteFromRZLayout(HEADER_LOGO);
        UIAnimation::dropIn(logo);
        addChild(logo, DEPTH_HEADER);
        return;
    }
    // One node holds the films and the touch areas, so that dropIn moves them together.
    Node* const logo = engine::make<Node>();
    for (const rzlayout::Layout* const picture : {&HEADER_SUPER_LOGO, &SUPER_PIRATES_NAVI}) {
        if (RZSSPlayer* const player = RZSSPlayer::create(picture->getFilename(), 16)) {
            player->setPosition(UtilityForKorvel::getGameWindowCenter());
            logo->addChild(player);
        }
    }
    // The touch areas are separate from the films and are there even if a film couldn't be
    // created. Both report Logo, but neither goes into m_items, so findButton gives null for it.
    for (const rzlayout::Layout* const area : {&HEADER_LOGO, &SUPER_PIRATES_NAVI_BUTTON}) {
        logo->addChild(UtilityForLayout::createBlankRZMenuFromRZLayout(
            *area, [this] { press(Button::Logo); }, kNoTag, TouchPriority::LIST));
    }
    UIAnimation::dropIn(logo);
    addChild(logo, DEPTH_HEADER);
}

void ArenaHomeLayer::addPhases() {
    const Point place{274, 440};
    Node* const phases = SeasonPlates::create(m_isLocked);
    phases->setPosition(place);
    UIAnimation::dropIn(phases);
    addChild(phases, DEPTH_PHASES);
}

void ArenaHomeLayer::addCharacter() {
    constexpr float kNear = 1.2f;
    const auto season = ArenaSeason::getInstance().getSeason();
    const int characterId =
        season ? static_cast<int>(season->topScreenDisplayCharacterId) : ArenaSeason::NO_CHARACTER;
    // The coming-soon picture appears between seasons, when no character is set, or when the
    // number isn't positive. Without a season object characterId is NO_CHARACTER, which is the
    // second case.
    const bool isNobody =
        isBetweenSeasons() || characterId == ArenaSeason::NO_CHARACTER || characterId <= 0;
    Sprite* const figure =
        isNobody ? UtilityForLayout::safeCreateForCCSprite("ZurovezEraro_top_chara_comingsoon.png")
                 : UtilityForCharacter::createCharacterEntireSprite(characterId);
    figure->setPosition(REWARD_CHARACTER.getCenterPoint());
    SeasonLook::letFall(*figure);
    addChild(figure, DEPTH_CHARACTER);

    // This doesn't ask whether the background's file exists, so the overlay doesn't depend on
    // addBackground having shown anything.
    if (RZSSPlayer* const overlay = SeasonLook::createFilm(
            ArenaSeason::getInstance().getBackground(), SeasonLook::OVERLAY)) {
        UIAnimation::settle(overlay, kNear, kUsual);
        addChild(overlay, DEPTH_OVERLAY);
    }
    if (!isNobody) {
        RZMenuItemSprite* const info = createItem(REWARD_CHARACTER_INFO_BUTTON, Button::Character);
        Node* const menu = UtilityForLayout::packageCommonButton(info, TouchPriority::LIST);
        slideInFromLeft(menu);
        addChild(menu, DEPTH_BUTTONS);
    }
}

void ArenaHomeLayer::addPlayer() {
    m_board = PlayerBoard::create(m_isLocked, [this](PlayerBoard::Button button) {
        // The board's button serves as an index: 0 gives Rule, 1 Grades, 2 Ranking and 3 Rewards.
        // The list must follow the order of PlayerBoard::Button, and a new button there needs an
        // entry here, as the index isn't checked.
        constexpr Button kButtons[]{Button::Rule, Button::Grades, Button::Ranking, Button::Rewards};
        press(kButtons[static_cast<size_t>(button)]);
    });
    slideInFromLeft(m_board);
    addChild(m_board, DEPTH_PLAYER);
}

// ---- buttons ----

void ArenaHomeLayer::addWays() {
    addShop();
    addCrewButtons();
    addRivals();
    addComputers();
}

// Makes a button that reports its own Button value and enters it in m_items. If a lock picture is
// given and the player is locked, the button is covered and disabled, yet findButton still returns
// it.
RZMenuItemSprite* ArenaHomeLayer::createItem(const rzlayout::Layout& picture, Button button,
                                             const rzlayout::Layout* lock) {
    RZMenuItemSprite* const item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(picture);
    item->enableTapAnimation();
    item->setCallback([this, button] { press(button); });
    m_items[button] = item;
    if (lock && m_isLocked) {
        Sprite* const cover = UtilityForLayout::safeCreateForCCSprite(lock->getFilename());
        // The cover is a child, so its place is in the item's own coordinates: on an item of 200
        // by 100 it sits at (100, 50).
        cover->setPosition(engine::Rect({}, item->getContentSize()).center());
        item->addChild(cover, 1);
        item->setEnabled(false);
    }
    return item;
}

void ArenaHomeLayer::addShop() {
    // Without exchanges there is neither a shop button nor a ticket label, and setTickets then
    // just remembers the number.
    if (!MstPrizeExchangeModel::hasZurovezEraroExchanges()) {
        return;
    }
    RZMenuItemSprite* const shop =
        createItem(DECO_GASHA_BUTTON, Button::Shop, &ZUROVEZERARO_TOP_BTN_GASHA_MASK);
    m_ticketLabel = RZLabelTTF::createWithLayout("", DECO_GASHA_CURRENT_MEDAL);
    shop->addChild(m_ticketLabel);
    // The label was made empty; this fills it with the number that init read or a later setTickets
    // left.
    setTickets(m_tickets);
    if (!m_isLocked && ExchangeStore::ARENA.hasNews()) {
        Sprite* const mark =
            UtilityForLayout::createSpriteFromRZLayout(ZUROVEZERARO_TOP_BTN_SHOP_NEW);
        shop->addChild(mark, 1);
        // Replaces the callback from createItem, so it has to call press itself. The mark is
        // hidden and not removed, because later taps use the same pointer again.
        shop->setCallback([this, mark] {
            mark->setVisible(false);
            press(Button::Shop);
        });
    }
    addChild(SeasonLook::createGrowing(*shop), DEPTH_BUTTONS);
}

void ArenaHomeLayer::setTickets(int tickets) {
    m_tickets = tickets;
    if (m_ticketLabel) {
        m_ticketLabel->setString(formatText(text::DECO_GASHA_CURRENT_MEDAL.get(),
                                            UtilityForKorvel::integerToZenkakuString(tickets)));
    }
}

void ArenaHomeLayer::addCrewButtons() {
    m_crews = UtilityForLayout::createSpriteFromRZLayout(DECKEDIT_BUTTON_BACKGROUND);
    // The fan turns about its lower left end.
    UtilityForLayout::keepPositionAndChangeAnchorPoint(m_crews, {0, 11.0f / 36});
    // Hidden until the first toggleCrews, in step with m_areCrewsOpen, which starts as false.
    m_crews->setVisible(false);
    // Only the defence button is given a lock, so a locked player can still reach the attack
    // crews.
    for (RZMenuItemSprite* const item :
         {createItem(ATTACKDECKEDIT_BUTTON, Button::AttackCrews),
          createItem(DEFENSEDECKEDIT_BUTTON, Button::DefenceCrews,
                     &ZUROVEZERARO_TOP_BTN_FORMATION_DEFENSE_MASK)}) {
        m_crews->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST - 1));
    }
    addChild(m_crews, DEPTH_BUTTONS);

    // Made without createItem, since it opens the fan here and has no Button value to report. That
    // is why lessons need findCrewsOpener.
    m_crewsOpener = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(DECKEDIT_BUTTON);
    m_crewsOpener->enableTapAnimation();
    m_crewsOpener->setTapGuardTime(kFast);
    m_crewsOpener->setCallback([this] {
        SoundManager::playTapSE();
        toggleCrews();
    });
    addChild(SeasonLook::createGrowing(*m_crewsOpener), DEPTH_BUTTONS);
}

// The grade button belongs to the board, which is missing until addPlayer has run. The board's
// other buttons aren't in m_items, so asking for Rule, Ranking or Rewards gives null.
Node* ArenaHomeLayer::findButton(Button button) const {
    if (button == Button::Grades) {
        return m_board ? m_board->getGradeButton() : nullptr;
    }
    const auto found = m_items.find(button);
    return found == m_items.end() ? nullptr : found->second;
}

Node* ArenaHomeLayer::findCrewsOpener() const {
    return m_crewsOpener;
}

void ArenaHomeLayer::toggleCrews() {
    constexpr float kFolded = 30;
    // Flipped first, so the lines below read the new state: opening turns from 30 to 0 while
    // fading in, closing turns from 0 to 30 while fading out.
    m_areCrewsOpen = !m_areCrewsOpen;
    // A quick second tap may find the last turn still running; left alone, it would go on setting
    // the rotation against the new one.
    m_crews->stopAllActions();
    m_crews->setVisible(true);
    m_crews->setRotation(m_areCrewsOpen ? kFolded : 0);
    m_crews->runAction(engine::Sequence::create(
        {engine::RotateTo::create(kFast, m_areCrewsOpen ? 0 : kFolded),
         engine::Call::create([this] { m_crews->setVisible(m_areCrewsOpen); })}));
    m_areCrewsOpen ? UIAnimation::fadeInAll(m_crews, nullptr, kFast)
                   : UIAnimation::fadeOutAll(m_crews, nullptr, kFast);
}

RZMenuItemSprite* ArenaHomeLayer::addMatchButton(const rzlayout::Layout& picture,
                                                 const rzlayout::Layout& light,
                                                 const rzlayout::Layout& glow, Button button) {
    RZMenuItemSprite* const item = createItem(picture, button);
    addChild(SeasonLook::createMatchButton(*item, picture, light, glow), DEPTH_BUTTONS);
    return item;
}

void ArenaHomeLayer::addRivals() {
    using State = ArenaSeason::State;
    m_rivals = addMatchButton(ZUROVEZERARO_TOP_BTN_BATTLE, ZUROVEZERARO_TOP_BTN_BATTLE_LIGHT,
                              ZUROVEZERARO_TOP_BTN_BATTLE_EFFECT, Button::Rivals);
    // Needs m_rivals, to which it adds the marks.
    updateBattlesLeft();
    const State state = ArenaSeason::getInstance().getState();
    const auto cover = [this](const rzlayout::Layout& picture) {
        Sprite* const sprite = UtilityForLayout::safeCreateForCCSprite(picture.getFilename());
        sprite->setPosition(engine::Rect({}, m_rivals->getContentSize()).center());
        m_rivals->addChild(sprite, 1);
        return sprite;
    };
    // Counting has a picture of its own; any state other than Matches and Counting gets the one
    // for no season. During matches there is no such cover.
    if (state != State::Matches) {
        cover(state == State::Counting ? ZUROVEZERARO_TOP_BTN_BATTLE_RANKING
                                       : ZUROVEZERARO_TOP_BTN_BATTLE_NON_HOLDING);
    }
    m_rivals->setEnabled(!m_isLocked && state == State::Matches);
    // A player just let in still sees the lock, so that unlock can play it open. Outside the
    // matches this mask comes on top of the state's cover, and unlock removes the mask alone.
    if (m_isLocked || m_isJustUnlocked) {
        m_cover = cover(ZUROVEZERARO_TOP_BTN_BATTLE_MASK);
        m_lock = UtilityForLayout::createSSPlayerFromRZLayout(ZUROVEZERARO_TOP_ICON_LOCK);
        // Held still here and set to run once; for a player who stays locked it is never played.
        m_lock->setLoop(1);
        m_lock->stop();
        m_rivals->addChild(m_lock, 2);
    }
}

// Builds the row of marks anew from the player's current count. addRivals must have run before, as
// the row is a child of m_rivals. With 0 battles left the row is empty.
void ArenaHomeLayer::updateBattlesLeft() {
    constexpr float kGap = 3.8f;
    if (m_battlesLeft) {
        // The member is cleared before the old row goes, so it doesn't point at a removed node.
        std::exchange(m_battlesLeft, nullptr)->removeFromParent();
    }
    const int left = ArenaPlayer::getInstance().getBattlesLeft();
    m_battlesLeft = engine::make<Node>();
    for (int i = 0; i < left; ++i) {
        Sprite* const mark =
            UtilityForLayout::createSpriteFromRZLayout(PVP_BATTLE_REMAIN_CHALLENGE_COUNT);
        // Marks stand one width and the gap apart: at a width of 20 the step is 23.8, and three
        // marks are shifted by 0, 23.8 and 47.6 from the layout's place.
        const float step = mark->getContentSize().width + kGap;
        mark->setPosition(mark->getPosition() + Point{step * static_cast<float>(i), 0});
        m_battlesLeft->addChild(mark);
    }
    m_rivals->addChild(m_battlesLeft);
}

void ArenaHomeLayer::addComputers() {
    // Neither the lock nor the season's state is asked, so this button stays enabled throughout.
    addMatchButton(ZUROVEZERARO_TOP_BTN_BATTLE_SINGLE, ZUROVEZERARO_TOP_BTN_BATTLE_SINGLE_LIGHT,
                   ZUROVEZERARO_TOP_BTN_BATTLE_SINGLE_EFFECT, Button::Computers);
}

// ---- the end of the entrance ----

void ArenaHomeLayer::unlock() {
    // Both ways end in addBalloons, and so in ready: at once, or after the lock's film has ended.
    if (!m_isJustUnlocked) {
        addBalloons();
        return;
    }
    m_isJustUnlocked = false;
    m_lock->play();
    playToEnd(m_lock, [this](Node*) {
        // The cast gives both entries one type, without which the braced list wouldn't compile.
        for (Node* const gone : {static_cast<Node*>(m_lock), m_cover}) {
            gone->removeFromParent();
        }
        addBalloons();
    });
}

void ArenaHomeLayer::addBalloons() {
    const auto add = [this](const rzlayout::Layout& picture) {
        Sprite* const balloon = UtilityForLayout::createSpriteFromRZLayout(picture);
        UIAnimation::fadeInAll(balloon, nullptr, kUsual);
        addChild(balloon, DEPTH_BUTTONS);
    };
    // Goes by the server's time, not the device's clock.
    if (MstPiratesCpuModel::isLimitedTimeBoss(Login::getServerTime())) {
        add(ZUROVEZERARO_TOP_ICON_BOSS);
    }
    const ArenaPlayer::Standing& player = ArenaPlayer::getInstance().get();
    const int stageNum = ArenaSeason::getInstance().getStageNum();
    const auto season = ArenaSeason::getInstance().getSeason();
    // Stages from 1 up to, but not including, EXHIBITION can lead to the final, and the limit of
    // places is read from the season, so that must exist.
    if (stageNum >= 1 && stageNum < ArenaSeason::EXHIBITION && season) {
        // Being in the final goes before the ranking, so at most one of the two balloons appears.
        // With a limit of 100, place 100 gets the second balloon, while 101 and 0 get none.
        if (player.isInFinal) {
            add(ZUROVEZERARO_TOP_BALLOON_FINAL_ENTRY_1);
        } else if (player.ranking >= 1 && player.ranking <= season->conditionRankingToFinal) {
            add(ZUROVEZERARO_TOP_BALLOON_FINAL_ENTRY_2);
        }
    }
    // Must stay last: the listener may rely on all buttons being there.
    m_listener.ready();
}
