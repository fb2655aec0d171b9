#include "scenes/home/IslandButton.h"

#include "data/island/MiningIslandDataManager.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "ui/layout/mypage.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZTapController.h"

using rzlayout::mypage::HOME_BTN_MININGISLAND;

namespace {

constexpr float kRest = 0.5F;
constexpr float kLift = 30;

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
    const engine::Size size = m_button->getContentSize();
    m_mark = UtilityForLayout::safeCreateForCCSprite("common_attention_exclamation.png");
    UtilityForKorvel::addChildAt(m_button, m_mark, {size.width - 8, size.height - 8});
    refresh();
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(TouchPriority::LIST);
    setTouchEnabled(true);
    scheduleUpdate();
    return true;
}

void IslandButton::refresh() {
    m_mark->setVisible(MiningIslandDataManager::getInstance().isAcceptableFacilityItem());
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

// It grows once it is held for long enough.
void IslandButton::update(float dt) {
    constexpr float kHeld = 1.15F;
    if (m_held >= 0) {
        m_held += dt;
    }
    m_button->setScale(m_held >= kRest && m_mark->isVisible() ? kHeld : 1);
}

void IslandButton::ccTouchEnded(engine::Touch* touch) {
    const bool isFlung =
        m_held >= kRest && m_mark->isVisible() && touch->getLocation().y - m_start.y >= kLift;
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
