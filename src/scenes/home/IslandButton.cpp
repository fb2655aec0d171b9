/*
 * Turns one finger on the island button into a tap or an upward flick, and plays films that invite
 * to the flick. ccTouchBegan() starts a clock in m_held, update() runs it and enlarges the button
 * once the finger has rested long enough, and ccTouchEnded() picks the event. The mark's
 * visibility doubles as the state "there is something to collect": refresh() sets it, and both
 * resting and flinging depend on it. letGo() ends the touch, whether it was lifted, cancelled or
 * cut off by leaving the screen.
 */
#include "scenes/home/IslandButton.h"

#include <utility>

#include "data/island/MiningIslandDataManager.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/mypage.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZTapController.h"

using namespace rzlayout::mypage;

namespace {

constexpr float kRest = 0.5F;
constexpr float kLift = 30;
constexpr int kBriefly = 5;

}  // namespace

IslandButton* IslandButton::create(Events events) {
    return engine::make<IslandButton>(std::move(events));
}

bool IslandButton::init(Events events) {
    if (!Layer::init()) {
        return false;
    }
    m_events = std::move(events);
    m_button = UtilityForLayout::createSpriteFromRZLayout(HOME_BTN_MININGISLAND);
    addChild(m_button);
    if (RZSSPlayer* const film = RZSSPlayer::create(HOME_BTN_MINIGSISLAND_SSD.getFilename(), 0)) {
        film->setPosition(HOME_BTN_MINIGSISLAND_SSD.getCenterPoint());
        addChild(film);
        m_button->setVisible(false);
    }
    // The still sprite stays a child even when the film hides it, since its size and position
    // place the mark.
    const engine::Size size = m_button->getContentSize();
    m_mark = UtilityForLayout::safeCreateForCCSprite("common_attention_exclamation.png");
    m_mark->setPosition(m_button->getPosition() +
                        engine::Point{size.width / 2 - 8, size.height / 2 - 8});
    addChild(m_mark, 1);
    refresh();
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(TouchPriority::LIST);
    setTouchEnabled(true);
    scheduleUpdate();
    return true;
}

void IslandButton::refresh() {
    m_mark->setVisible(MiningIslandDataManager::getInstance().isAcceptableFacilityItem());
    m_mark->isVisible() ? invite(&HOME_BTN_MINIGSISLAND_ALL_ITEM_SSD, kBriefly)
                        : invite(nullptr, 0);
}

void IslandButton::invite(const rzlayout::Layout* film, int loops) {
    // The former film goes first, so at most one plays; a null film leaves none.
    if (m_invitation) {
        std::exchange(m_invitation, nullptr)->removeFromParent();
    }
    if (RZSSPlayer* const player =
            film ? RZSSPlayer::create(film->getFilename(), loops) : nullptr) {
        player->setPosition(HOME_BTN_MINIGSISLAND_SSD.getCenterPoint());
        addChild(player);
        m_invitation = player;
    }
}

bool IslandButton::ccTouchBegan(engine::Touch* touch) {
    if (!HOME_BTN_MININGISLAND.getRect().contains(touch->getLocation()) ||
        !RZTapController::isFree()) {
        return false;
    }
    RZTapController::take(this);
    m_start = touch->getLocation();
    m_held = 0;
    return true;
}

void IslandButton::update(float dt) {
    if (m_held >= 0) {
        m_held += dt;
    }
    const bool isResting = m_held >= kRest && m_mark->isVisible();
    // Acts on a change alone; otherwise the film would start anew each frame. After letGo() m_held
    // is -1, so the next update() puts size and film back.
    if (std::exchange(m_isResting, isResting) == isResting) {
        return;
    }
    constexpr float kHeld = 1.15F;
    m_button->setScale(isResting ? kHeld : 1);
    isResting ? invite(&HOME_BTN_MINIGSISLAND_ALL_ITEM_FLICK_SSD, 0) : refresh();
}

void IslandButton::ccTouchEnded(engine::Touch* touch) {
    // With a start at y 100, an end at 130 is a flick and 129 is not. A flick wins over a tap even
    // if the finger is still on the button.
    const bool isFlung = m_mark->isVisible() && touch->getLocation().y - m_start.y >= kLift;
    const bool isTap = HOME_BTN_MININGISLAND.getRect().contains(touch->getLocation());
    letGo();
    if (isFlung) {
        m_events.flung();
    } else if (isTap) {
        m_events.tapped();
    }
}

void IslandButton::onExit() {
    letGo();
    Layer::onExit();
}

void IslandButton::letGo() {
    m_held = -1;
    RZTapController::release(this);
}
