/*
 * Turns touches during a fight into calls to the listener and the view. The buttons sit in menus
 * of their own, while touches on films, chips and the captain arrive in ccTouchBegan. press marks
 * one fighter and opens his skill window, and letGo undoes both; m_pressed and m_finger describe
 * that single press between the two. update ends a press whose fighter has fallen, and keeps the
 * enemies button in step with the battle.
 */
#include "scenes/arenafight/FightControls.h"

#include <algorithm>
#include <utility>

#include "arenafight/rules/Skills.h"
#include "db/models/user/PlayerOptions.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "scenes/arenafight/CaptainGauge.h"
#include "scenes/arenafight/CharacterChip.h"
#include "scenes/arenafight/FightFilm.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/KindLook.h"
#include "sound/SoundManager.h"
#include "ui/elements/Parts.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace arenafight {
namespace {

constexpr const char* kMove = "se_move.ogg";

// At the lower edge, so that the fight stays in view.
engine::Node* createSkillWindow(const SkillWords& words, bool isSuper) {
    constexpr engine::Size kSize{312, 105};
    constexpr float kSides = 15;
    constexpr float kFoot = 4;
    constexpr engine::Point kText{8, 70};
    constexpr engine::Size kRoom{298, 56};
    constexpr float kBelowTop = 20;
    constexpr float kRowsPerWindow = 10;
    engine::Node* const window = RZPopupWindow::createDecorationPopup(kSize);
    window->setPosition({UtilityForKorvel::getWinSize().width / 2, kSize.height / 2});
    // The middle of the header: x is 312 / 2 = 156 and y is 105 - 20 = 85.
    const engine::Point head{kSize.width / 2, kSize.height - kBelowTop};
    engine::Sprite* const header = addPicture(*window, "common_list_header.png", head, 1);
    const float width = header->getContentSize().width;
    RZSlideText* const name =
        RZSlideText::create(words.name, {.width = static_cast<int>(width - 2 * kSides),
                                         .height = 20,
                                         .pattern = FontCodes::FONT_PATTERN_16_B});
    name->setAnchorPoint({0.5f, 0});
    name->setPosition({width / 2, kFoot});
    name->startInnerScheduler();
    header->addChild(name);
    if (isSuper) {
        engine::Sprite* const mark =
            addPicture(*window, "character_detail_pbattle_superskill_btn.png", head, 1);
        // Its own width is known only once it exists, so it is moved afterwards. With widths of
        // 200 and 40 it goes 120 to the left, where two pictures anchored in their middles just
        // touch.
        mark->setPosition({head.x - (width + mark->getContentSize().width) / 2, head.y});
    }
    RZVerticalSlideText* const text = RZVerticalSlideText::create(
        words.text, kRoom,
        {.pattern = FontCodes::FONT_PATTERN_13, .alignment = FontCodes::FONT_ALIGNMENT_LEFT});
    text->setAnchorPoint({0, 1});
    text->setPosition(kText);
    // Follows from the height of the room: 56 / 10 gives 5.6.
    text->setSlideSpeed(kRoom.height / kRowsPerWindow);
    text->startInnerScheduler();
    window->addChild(text, 1);
    return window;
}

// Null when the view has no gauge of the player's team, so callers test the result.
CaptainGauge* captainOf(const FightView& view) {
    for (CaptainGauge* const gauge : view.all<CaptainGauge>()) {
        if (gauge->team() == Team::Own) {
            return gauge;
        }
    }
    return nullptr;
}

}  // namespace

FightControls* FightControls::create(FightView& view, Listener listener, bool isLesson) {
    return engine::make<FightControls>(view, std::move(listener), isLesson);
}

bool FightControls::init(FightView& view, Listener listener, bool isLesson) {
    constexpr engine::Point kPause{30, 470};
    constexpr engine::Point kSpeed{288, 45};
    constexpr engine::Point kSkip{288, 64.5f};
    constexpr float kLower = 34.5f;
    if (!Layer::init()) {
        return false;
    }
    m_view = &view;
    // Must come before the buttons: addButton takes copies of pause and skip, and a listener
    // stored later wouldn't reach them.
    m_listener = std::move(listener);
    m_isLesson = isLesson;
    m_isFast = PlayerOptions::areFightsFast();
    const bool canSkip = view.fight().mode.game != GameMode::Ordinary;
    if (!isLesson) {
        addButton("quest_ui_menu_btn.png", kPause, m_listener.pause);
    }
    if (canSkip) {
        addButton("pbattle_btn_skip.png", kSkip, m_listener.skip);
    }
    // With a skip button the speed goes beneath it, at 64.5 - 34.5 = 30; without one it has the
    // corner to itself, at 45.
    addSpeed(canSkip ? kSkip - engine::Point{0, kLower} : kSpeed);
    // In the lesson both stay in view but can't be tapped, so the speed remains as the options had
    // it.
    for (RZMenuItemSprite* const item : {m_fast, m_slow}) {
        if (item) {
            item->setEnabled(!isLesson);
        }
    }
    addEnemies();
    setTouchMode(engine::TouchMode::OneByOne);
    // One step away from LIST, which the buttons' menus use, so that layer and menus don't share a
    // priority.
    setTouchPriority(TouchPriority::LIST + 1);
    setTouchEnabled(true);
    scheduleUpdate();
    return true;
}

RZMenuItemSprite* FightControls::addButton(const std::string& picture, const engine::Point& place,
                                           std::function<void()> tap) {
    RZMenuItemSprite* const item = RZMenuItemSprite::createWithFileName(picture);
    item->setPosition(place);
    item->setTapGuardEnabled(false);
    item->enableTapAnimation();
    item->setEndTapTarget(std::move(tap));
    RZMenu* const menu = RZMenu::createWithItem(item);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    addChild(menu, 2);
    return item;
}

void FightControls::addSpeed(const engine::Point& place) {
    // Two buttons lie at the same place and do the same; showSpeed lets just the one for the
    // current speed be seen.
    m_fast = addButton("pbattle_btn_speed_double_on.png", place, [this] { changeSpeed(); });
    m_slow = addButton("pbattle_btn_speed_double_off.png", place, [this] { changeSpeed(); });
    showSpeed();
}

void FightControls::changeSpeed() {
    SoundManager::playSE(kMove);
    m_isFast = !m_isFast;
    // init reads this option again for the next fight. The listener hears only of changes, since
    // init doesn't call setFast.
    PlayerOptions::areFightsFast.set(m_isFast);
    showSpeed();
    m_listener.setFast(m_isFast);
}

void FightControls::showSpeed() {
    for (const auto& [item, isShown] : {std::pair(m_fast, m_isFast), {m_slow, !m_isFast}}) {
        if (item) {
            item->setVisible(isShown);
        }
    }
}

// The button shows who the enemies are for as long as a finger rests on it.
void FightControls::addEnemies() {
    constexpr engine::Point kPlace{30, 45};
    m_enemies =
        addButton("pbattle_btn_enemy_info.png", kPlace, [this] { m_view->showEnemies(false); });
    if (m_enemies) {
        // Outside the lesson it starts disabled, and update enables it when the battle runs.
        m_enemies->setEnabled(m_isLesson);
        m_enemies->setBeginTapTarget([this] {
            SoundManager::playSE(kMove);
            m_view->showEnemies(true);
        });
    }
}

// ---- chips and captain ----

bool FightControls::ccTouchBegan(engine::Touch* touch) {
    const engine::Point place = touch->getLocation();
    // Films are asked first, even while no battle runs, because a portrait may cover everything
    // else. Such a touch is taken without pressing anybody.
    for (FightFilm* const film : m_view->all<FightFilm>()) {
        if (film->tap()) {
            return true;
        }
    }
    if (!m_view->isBattleRunning()) {
        return false;
    }
    // The captain goes before the chips, so he gets a touch where both contain it.
    if (const CaptainGauge* const gauge = captainOf(*m_view); gauge && gauge->contains(place)) {
        press(CAPTAINS[Team::Own], *touch);
        return true;
    }
    for (const CharacterChip* const chip : m_view->all<CharacterChip>()) {
        // The test for NOBODY has to stand before the look into the fight, which needs the id of a
        // real fighter.
        if (chip->team() == Team::Own && chip->isOnField() && chip->contains(place) &&
            chip->id() != NOBODY && !m_view->fight()[chip->id()].hasFallen()) {
            press(chip->id(), *touch);
            return true;
        }
    }
    return false;
}

// The captain is sent by a finger that leaves higher up.
void FightControls::ccTouchEnded(engine::Touch* touch) {
    constexpr float kSwipe = 50;
    // A second finger that is lifted mustn't close the skill which the first one holds open.
    if (touch->getId() != m_finger) {
        return;
    }
    // Worked out before letGo, which clears m_pressed. A finger that began at y = 60 sends him
    // from y = 110 on, but not at 109.
    const bool isSent = m_pressed == CAPTAINS[Team::Own] &&
                        touch->getLocation().y - touch->getStartLocation().y >= kSwipe;
    letGo();
    if (isSent) {
        m_listener.sendCaptain();
    }
}

// Unlike an ended touch, this never sends the captain, however far the finger has moved.
void FightControls::ccTouchCancelled(engine::Touch* touch) {
    if (touch->getId() == m_finger) {
        letGo();
    }
}

void FightControls::update(float) {
    // Before and after the battle the panel opens and closes by itself.
    const bool canAsk = m_isLesson || m_view->isBattleRunning();
    // Acts only on a change, so the panel is closed once when the battle stops, even under a
    // resting finger, and not again in each frame.
    if (m_enemies && m_enemies->isEnabled() != canAsk) {
        m_enemies->setEnabled(canAsk);
        if (!canAsk) {
            m_view->showEnemies(false);
        }
    }
    if (m_pressed != NOBODY && m_view->fight()[m_pressed].hasFallen()) {
        letGo();
    }
}

// The last finger wins: an earlier press is let go first, and as m_finger then holds the new id,
// lifting the earlier finger does nothing.
void FightControls::press(FighterId id, const engine::Touch& touch) {
    letGo();
    m_pressed = id;
    m_finger = touch.getId();
    // An id without a chip is taken for the captain's, whose gauge is marked instead. letGo makes
    // the same choice.
    if (CharacterChip* const chip = chipOf(*m_view, id)) {
        chip->setPressed(true);
    } else if (CaptainGauge* const gauge = captainOf(*m_view)) {
        gauge->setHeld(true);
    }
    showSkill(m_view->fight()[id]);
}

void FightControls::showSkill(const Fighter& fighter) {
    const FightState& fight = m_view->fight();
    // Without a description or a skill to use no window opens, but the press stands, so the
    // captain can still be swiped.
    if (const std::shared_ptr<const Skill> skill =
            fighter.description ? skillToUse(fight, fighter) : nullptr) {
        m_skill = createSkillWindow(skillWords(fight, fighter, *skill),
                                    skill == fighter.description->superSkill);
        addChild(m_skill, 3);
    }
}

void FightControls::letGo() {
    // Cleared while it is read, so a second call finds nobody to release. press and update rely on
    // this as well as the touches.
    if (const FighterId id = std::exchange(m_pressed, NOBODY); id != NOBODY) {
        if (CharacterChip* const chip = chipOf(*m_view, id)) {
            chip->setPressed(false);
        } else if (CaptainGauge* const gauge = captainOf(*m_view)) {
            gauge->setHeld(false);
        }
    }
    removePart(m_skill);
}

}  // namespace arenafight
