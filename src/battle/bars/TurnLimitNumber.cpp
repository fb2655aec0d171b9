/*
 * Shows how many turns are left and raises an alarm as they run out. The constructor builds the
 * parts and hides them; tick() then compares the turns left with the number shown last and calls
 * show() only for a change, which sets text and colour and lets pop() animate them. A quest with a
 * voyage mission level also gets a failure sign, which replaces plate and number once no turn is
 * left.
 */
#include "battle/bars/TurnLimitNumber.h"

#include <utility>

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/flow/QuestLogic.h"
#include "battle/rules/TurnLimit.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/animation/UIAnimation.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

using namespace rzlayout::quest_ui;

// Where the last turn loses the quest, only these are counted down.
constexpr int kLastTurns = 5;
constexpr engine::Color3 kAlarm{255, 80, 80};

}  // namespace

TurnLimitNumber::TurnLimitNumber(BattleRun& run) : BaseScreenElement(run) {
    auto* node = engine::Node::create();
    m_plate = UtilityForLayout::createSpriteFromRZLayout(QUEST_LIMIT);
    node->addChild(m_plate, 10);
    m_number = addNumber(*node, RZLabelAtlas::FONT_TYPE_QUEST_TURN_MISSION_20,
                         QUEST_LIMIT_TEXT.getCenterPoint(), 20);
    if (const int level = run.battle->quest.voyageQuestMissionLevel; level > 0) {
        m_failure = UtilityForLayout::createSpriteFromRZLayout(QUEST_VOYAGE_MISSION_FAILURE);
        m_failure->setPosition(QUEST_LIMIT.getCenterPoint());
        m_failure->setVisible(false);
        // The level takes its x from the layout but is centred on the height of the sign, whose
        // child it is.
        const float middle = m_failure->getContentSize().height / 2;
        if (auto* number =
                addNumber(*m_failure, RZLabelAtlas::FONT_TYPE_NUMBER_14_2,
                          {QUEST_VOYAGE_MISSION_FAILURE_LEVEL.getPoint().x, middle}, 20)) {
            number->setString(std::to_string(level));
        }
        node->addChild(m_failure, 30);
    }
    place(node, ScreenDepth::InformationBar);
    setVisible(false);
}

void TurnLimitNumber::tick() {
    // The title comes first.
    if (m_run.logic->state() <= DirectorState::WaitTitle) {
        return;
    }
    // A negative count changes nothing, and a plain 0 is shown only after a positive number was.
    // With a final limit and 7 turns left the element stays hidden; at 5 it appears.
    const int turns = turnsLeft(*m_run.battle);
    if (turns == 0 && m_failure) {
        setVisible(true);
        m_plate->setVisible(false);
        m_failure->setVisible(true);
        if (m_number) {
            m_number->setVisible(false);
        }
    } else if (turns != m_shown && (turns > 0 || (turns == 0 && m_shown > 0)) &&
               (turns <= kLastTurns || !isTurnLimitFinal(*m_run.battle))) {
        show(turns);
    }
}

void TurnLimitNumber::show(int turns) {
    // With a final limit the alarm belongs to the number 5; otherwise it comes when the turns
    // begin to run out.
    const bool isUrgent = isTurnLimitFinal(*m_run.battle) || areTurnsRunningOut(*m_run.battle);
    const bool wasUrgent = std::exchange(m_isUrgent, isUrgent);
    // m_shown starts at -1, so the first number does not count as a change.
    const bool wasShown = std::exchange(m_shown, turns) >= 0;
    setVisible(true);
    if (m_number) {
        m_number->setString(std::to_string(turns));
        m_number->setColor(m_isUrgent ? kAlarm : engine::kWhite);
    }
    // Without a change that anybody has seen there is no alarm.
    pop(isTurnLimitFinal(*m_run.battle) ? turns == kLastTurns
                                        : m_isUrgent && !wasUrgent && wasShown);
}

void TurnLimitNumber::pop(bool isAlert) {
    // The cast gives both entries of the list one type; a missing number is skipped.
    for (engine::Node* node : {m_plate, static_cast<engine::Node*>(m_number)}) {
        if (node) {
            isAlert ? UIAnimation::popInAttention(node, 0.5f) : UIAnimation::popIn(node, 0.3f);
        }
    }
    if (isAlert) {
        playBattleSE("se_btl_alert.ogg");
    }
}

}  // namespace Quest
