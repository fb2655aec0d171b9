/*
 * Draws the bar with its two buttons and a caution animation, and opens a menu when a button is
 * released. tick() compares the state of the allies with what is shown and steps the animation.
 * message() remembers one pressed button and its finger until that finger is lifted or cancelled,
 * then hands the button to open(), which decides whether a menu may appear.
 */
#include "battle/menus/InformationBar.h"

#include <utility>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/PauseMenu.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/InForceMenu.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr const char* kAppear = "captain_action_condition_caution_anime_1.ssd";
constexpr const char* kStay = "captain_action_condition_caution_wait_anime_1.ssd";

// Either of two things is enough: a captain whose stock condition is satisfied, or an ally whose
// super cooperation is there, can be used and still asks for attention.
bool isNoticeable(const Actor& ally) {
    return (ally.hasCaptainMark() && ally.leaderSkill.stockValueConditionSatisfied) ||
           (ally.hasSuperCooperation && ally.status.canDemonstrateSuperCooperation &&
            ally.status.needSuperCooperationAttention);
}

// The bar is low; fingers may land a little above it.
engine::Rect touchArea(const engine::Node& button) {
    engine::Rect area = button.getBoundingBox();
    // The origin stays where it is, so the area grows upwards only: a button 20 high at y = 100
    // takes touches from 100 to 140.
    area.height *= 2;
    return area;
}

}  // namespace

InformationBar::InformationBar(BattleRun& run) : BaseScreenElement(run) {
    using namespace rzlayout::quest_ui;
    auto* node = engine::Node::create();
    m_menu = UtilityForLayout::createSpriteFromRZLayout(QUEST_MENU);
    m_effects = UtilityForLayout::createSpriteFromRZLayout(QUEST_ACTIVATION_EFFECT_DETAIL);
    m_attention = UtilityForLayout::safeCreateForSSPlayer(kAppear);
    m_attention->setPosition(m_effects->getPosition() + engine::Point{30, 8});
    m_attention->setVisible(false);
    // Stopped because tick() steps it by hand with next(). For the same reason each setAnimation()
    // below is followed by stop().
    m_attention->stop();
    m_menu->setVisible(!run.isLesson);
    m_effects->setVisible(!run.isLesson);
    node->addChild(m_menu);
    node->addChild(UtilityForLayout::createSpriteFromRZLayout(QUEST_ELEMENT));
    node->addChild(m_effects);
    node->addChild(m_attention);
    place(node, ScreenDepth::InformationBar);
}

bool InformationBar::needsAttention() const {
    return m_run.battle->field.allies.find(isNoticeable);
}

void InformationBar::tick() {
    // The appearing animation starts only when the state changes. While the state stays the same,
    // its end leads over to the waiting animation.
    if (const bool isShown = needsAttention(); isShown != m_isAttentionShown) {
        m_isAttentionShown = isShown;
        m_attention->setVisible(isShown);
        if (isShown) {
            m_attention->setAnimation(kAppear, 1);
            m_attention->stop();
        }
    } else if (isShown && m_attention->isEndOfAnimation()) {
        m_attention->setAnimation(kStay, 0);
        m_attention->stop();
    }
    if (m_isAttentionShown) {
        m_attention->next();
    }
}

// Where the two areas overlap, the menu button wins.
InformationBar::Button InformationBar::buttonAt(const engine::Point& position) const {
    return touchArea(*m_menu).contains(position)      ? Button::Menu
           : touchArea(*m_effects).contains(position) ? Button::Effects
                                                      : Button::None;
}

bool InformationBar::message(const Message& message) {
    switch (message.kind) {
    case Message::Kind::Began:
        // While a button is held, further fingers are ignored, so they can't replace the press.
        if (m_pressed == Button::None) {
            m_pressed = buttonAt(message.position);
            m_finger = message.finger;
        }
        break;
    case Message::Kind::Ended:
    case Message::Kind::Cancelled:
        if (m_pressed != Button::None && message.finger == m_finger) {
            // The press is cleared in either case, but only a lifted finger opens something. What
            // counts is the button where the touch began, not the place where it ended.
            const Button button = std::exchange(m_pressed, Button::None);
            if (message.kind == Message::Kind::Ended) {
                open(button);
            }
        }
        break;
    case Message::Kind::BackKey: open(Button::Menu); break;
    default: break;
    }
    return false;
}

void InformationBar::open(Button button) {
    // buttonAt() doesn't look at visibility, so the buttons hidden in a lesson can still be
    // pressed. This check keeps them, and the back key, from opening a menu.
    if (m_run.isLesson || !m_run.logic->mayOpenMenu()) {
        return;
    }
    SoundManager::playTapSE();
    if (button == Button::Effects) {
        m_run.elements->add<InForceMenu>();
    } else {
        m_run.elements->add<PauseMenu>();
    }
}

}  // namespace Quest
