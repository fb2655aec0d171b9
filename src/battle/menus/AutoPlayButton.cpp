/*
 * Draws the auto play button and the mask shown while the mode is on, and turns touches into
 * switching it. The mode itself is kept by autoTap; tick() merely copies its state into what is
 * visible. A press counts when the same finger begins and ends on the button, whereas a touch on
 * the chips ends the mode as soon as it begins.
 */
#include "battle/menus/AutoPlayButton.h"

#include "battle/actors/Battle.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserQuestModel.h"
#include "engine/Actions.h"
#include "framework/platform/WNToast.h"
#include "text/quest_global.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr engine::Point kPlace{30, 436};
const engine::Rect kChips{{0, 0}, {320, 210}};
constexpr int kMaskOpacity = 102;

engine::Sprite* createMask() {
    auto* mask = UtilityForLayout::safeCreateForCCSprite("quest_mask_auto.png");
    mask->setPosition(UtilityForKorvel::getGameWindowCenter());
    mask->setOpacity(kMaskOpacity);
    auto* text = UtilityForLayout::safeCreateForCCSprite("quest_ui_global_text_01.png");
    text->setPosition({180, 100});
    // Seen for 1.5 seconds, then out and in again in 0.4 each: a round of 2.3 seconds.
    text->runAction(engine::RepeatForever::create(
        engine::Sequence::create({engine::Delay::create(1.5f), engine::FadeOut::create(0.4f),
                                  engine::FadeIn::create(0.4f)})));
    mask->addChild(text);
    return mask;
}

// Whether a player of low rank has tried the quest in vain.
bool isHardForPlayer(const QuestData& quest) {
    constexpr int kExperiencedRank = 100;
    return UserDataManager::getInstance().createUserData().getRank() < kExperiencedRank &&
           UserQuestModel::isTriedAndNotCleared({quest.areaId, quest.questId});
}

}  // namespace

AutoPlayButton::AutoPlayButton(BattleRun& run)
    : BaseScreenElement(run),
      m_button(UtilityForLayout::safeCreateForCCSprite("quest_ui_global_autobutton.png")),
      m_mask(createMask()) {
    auto* node = engine::Node::create();
    m_button->setPosition(kPlace);
    node->addChild(m_button);
    node->addChild(m_mask);
    place(node, ScreenDepth::AutoPlayButton);
    // Settles what is visible before the element is first drawn.
    tick();
}

void AutoPlayButton::tick() {
    m_mask->setVisible(m_run.autoTap->isAutoPlay() && !m_run.waits->any({Wait::Story}));
    m_button->setVisible(m_run.autoTap->mayBeSwitched());
}

bool AutoPlayButton::message(const Message& message) {
    // Auto play's own taps come as messages, too; one on the chips would otherwise end the mode.
    if (message.finger == Message::AUTO_PLAY || m_run.logic->isBusy()) {
        return false;
    }
    const bool isOnButton =
        m_run.autoTap->mayBeSwitched() && m_button->getBoundingBox().contains(message.position);
    if (message.kind == Message::Kind::Began) {
        // Another finger coming down takes away the claim of the first, whose end then does
        // nothing.
        m_finger.reset();
        if (isOnButton) {
            m_finger = message.finger;
        } else if (m_run.autoTap->isAutoPlay() && kChips.contains(message.position)) {
            m_run.autoTap->setAutoPlay(false);
        }
    } else if (message.kind == Message::Kind::Ended && m_finger == message.finger) {
        m_finger.reset();
        if (isOnButton) {
            press();
        }
    }
    return false;
}

// Switches the mode off whenever it is on, but on only until the first attack has been requested.
// The warning for a hard quest doesn't hold it back.
void AutoPlayButton::press() {
    if (m_run.autoTap->isAutoPlay()) {
        m_run.autoTap->setAutoPlay(false);
    } else if (!m_run.battle->marks.firstAttackRequested) {
        if (isHardForPlayer(m_run.battle->quest)) {
            lussetApp::ui::WNToast::showMessage(rzresource::quest_global::AUTOMODE_DEPRECATE.get());
        }
        m_run.autoTap->setAutoPlay(true);
    }
}

}  // namespace Quest
