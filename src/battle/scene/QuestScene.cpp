/*
 * Drives a battle from the engine's scene: frame times go through the clock and become no, one or
 * several ticks of the run, while touches and the back key go to the screen elements at once,
 * between ticks. The scene owns the run, whose node hangs in it from initScene() on.
 */
#include "battle/scene/QuestScene.h"

#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "ui/scene/BackKeyExecuteStatus.h"

namespace Quest {

QuestScene::QuestScene() : m_run(std::make_unique<BattleRun>()) {}

QuestScene::~QuestScene() = default;

void QuestScene::initScene() {
    addChild(&m_run->elements->node());
    setTouchEnabled(true);
    m_isBackKeyEnabled = true;
    scheduleUpdate();
}

void QuestScene::update(float dt) {
    if (!m_isRunning) {
        return;
    }
    m_clock.addFrame(dt);
    while (m_clock.takeTick()) {
        m_run->tick();
        // Asked anew after each tick, since the tick itself may change the answer. Dropping the
        // ticks still owed makes the battle slower on a long frame instead of leaving out
        // pictures.
        if (m_run->elements->mustShowEveryFrame()) {
            m_clock.dropRest();
        }
    }
}

void QuestScene::ccTouchesBegan(const engine::TouchSet& touches) {
    handOn(Message::Kind::Began, touches);
}

void QuestScene::ccTouchesMoved(const engine::TouchSet& touches) {
    handOn(Message::Kind::Moved, touches);
}

void QuestScene::ccTouchesEnded(const engine::TouchSet& touches) {
    handOn(Message::Kind::Ended, touches);
}

void QuestScene::ccTouchesCancelled(const engine::TouchSet& touches) {
    handOn(Message::Kind::Cancelled, touches);
}

void QuestScene::handOn(Message::Kind kind, const engine::TouchSet& touches) {
    for (const engine::Touch* touch : touches) {
        m_run->elements->message({kind, touch->getLocation(), touch->getId()});
    }
}

void QuestScene::keyBackClickedForScene() {
    // Set whatever the elements make of the key.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    m_run->elements->message({Message::Kind::BackKey});
}

}  // namespace Quest
